/**
 * Builds SVG text by joining strings. `picture` wraps finished shapes in a root whose view box
 * equals its pixel size, so shapes are placed in pixels, and puts the background first so that it
 * lies beneath them.
 */
export interface PictureSize {
  readonly width: number;
  readonly height: number;
}

export const PICTURE_BACKGROUND = '#151515';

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
  // Matches the exact text that `element` writes, with its space and double quotes. The shapes
  // themselves stay, but `paintDrawing` paints nothing for one that has neither fill nor stroke.
  return svg.replaceAll(` fill="${PICTURE_BACKGROUND}"`, '');
}
