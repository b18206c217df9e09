/**
 * The palette, made for a dark room and a rider a metre away. The greys run from the darkest to the lightest:
 * surfaces up to `grey5`, frames and tracks in `grey6`, text from `grey7`. The plain `red`, `green`, `blue` and `error`
 * are faces that carry white text; their numbered shades are legible on the dark surfaces, the higher the lighter.
 * `red` is the one accent: it marks what to press next and what is chosen.
 */
export const colors = {
  grey1: '#070a0f',
  grey2: '#0e1217',
  grey3: '#161a1f',
  grey4: '#202429',
  grey5: '#2b2f35',
  grey6: '#60666e',
  grey7: '#9298a0',
  grey8: '#9ba1a9',
  grey9: '#a5abb4',
  grey10: '#b0b6bf',
  grey11: '#bbc2ca',
  grey12: '#cbd2da',
  grey13: '#d6dde6',
  grey14: '#e2e9f1',
  grey15: '#f1f5fa',
  white: '#ffffff',
  black: '#000000',
  red: '#d5351b',
  red2: '#fd6844',
  red3: '#ff9479',
  red4: '#ffbba8',
  green: '#18864e',
  green1: '#4ed589',
  green3: '#a5ebc0',
  yellow1: '#f0bf2b',
  yellow2: '#f7cd4d',
  yellow3: '#fbdc80',
  blue: '#2a73b6',
  blue4: '#5fb8f2',
  blue5: '#8fcdf7',
  blue6: '#bce2fb',
  error: '#c92a57',
  /** Stands out on purpose: marks what is not finished. */
  temp: '#a632bf',
  annotationTagDark2: '#ff5a60',
  annotationTagDark4: '#f4d255',
} as const;

export type ColorName = keyof typeof colors;

/** Relative luminance, as the contrast guidelines define it, of a colour written "#rrggbb". */
export function relativeLuminance(color: string): number {
  const channels = [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16) / 255);
  const [red, green, blue] = channels.map((c) => (c <= 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4)) as [
    number,
    number,
    number,
  ];
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** For a view whose background is a figure, as a bar's is. A rider's own colours would otherwise replace it. */
export const keepsColors = { forcedColorAdjust: 'none' } as object;

/** Fills a small light figure that keeps its colours, since white would vanish on a rider's white page. */
export const lightFigure = 'var(--light-figure)';
