export interface PictureSize {
  readonly width: number;
  readonly height: number;
}

export const PICTURE_BACKGROUND = '#151515';

const CLOSING_TAG = /<\/svg>/i;

/** Values are written unescaped: they are numbers and our own constants. */
export function element(name: string, attributes: Readonly<Record<string, string | number>>, content = ''): string {
  const written = Object.entries(attributes).map(([attribute, value]) => ` ${attribute}="${value}"`);
  return `<${name}${written.join('')}>${content}</${name}>`;
}

export function picture(
  { width, height }: PictureSize,
  preserveAspectRatio: string,
  shapes: readonly string[],
): string {
  const root = {
    width: `${width}px`,
    height: `${height}px`,
    preserveAspectRatio,
    viewBox: `0 0 ${width} ${height}`,
    xmlns: 'http://www.w3.org/2000/svg',
    'xmlns:xlink': 'http://www.w3.org/1999/xlink',
  };
  const background = [
    element('rect', { fill: PICTURE_BACKGROUND, x: 0, y: 0, width, height }),
    element('polygon', { fill: PICTURE_BACKGROUND, points: `0 0 ${width} 0 ${width} ${height} 0 ${height}` }),
  ];
  return element('svg', root, [...background, ...shapes].join(''));
}

export function removeBackground(svg: string): string {
  return svg.replaceAll(` fill="${PICTURE_BACKGROUND}"`, '');
}

/**
 * A picture that was written over a longer one may still be followed by the end of that one. Returns null if the text
 * is broken in another way.
 */
export function repairSvg(svg: string, isWellFormed: (text: string) => boolean): string | null {
  if (isWellFormed(svg)) return svg;
  const [first, ...rest] = svg.split(CLOSING_TAG);
  const cut = `${first}</svg>`;
  return rest.length > 1 && isWellFormed(cut) ? cut : null;
}

/**
 * A browser ignores the stored spelling of the stroke width, and paints a shape without a fill black. Only charts take
 * the caller's `preserveAspectRatio`: a track is never stretched.
 */
export function toDisplayableSvg(svg: string, preserveAspectRatio = 'none'): string {
  return svg
    .replace('<svg ', '<svg fill="none" ')
    .replace('preserveAspectRatio="none"', `preserveAspectRatio="${preserveAspectRatio}"`)
    .replaceAll(' strokeWidth=', ' stroke-width=');
}
