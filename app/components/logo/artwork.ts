/**
 * Holds the logo's two drawings as SVG path data, each with the size of the box its coordinates
 * fill. `Logo` takes the proportions from that size and draws the path, so a changed outline needs
 * a matching width and height.
 */
export interface Artwork {
  readonly width: number;
  readonly height: number;
  /**
   * Every contour starts with an absolute M, so the pieces can be joined without a separator. The
   * wordmark's ring has two contours running the same way, and its hole appears only under the
   * even-odd fill rule.
   */
  readonly path: string;
}

/** The product's name. Its A is the V of the emblem turned over. */
const wordmark = [
  'M0 0L12.98 0L28.57 33.89L44.16 0L57.14 0L35.06 48L22.08 48Z',
  'M67.81 0L104.81 0L104.81 10L78.81 10L78.81 19L100.81 19L100.81 29L78.81 29L78.81 38L104.81 38L104.81 48L67.81 48Z',
  'M118.49 0L129.49 0L129.49 38L152.49 38L152.49 48L118.49 48Z',
  'M159.16 48L172.14 48L187.73 14.11L203.32 48L216.3 48L194.22 0L181.24 0Z',
  'M226.98 0L239.48 0L260.98 30L260.98 0L271.98 0L271.98 48L259.48 48L237.98 18L237.98 48L226.98 48Z',
  'M285.65 0L326.65 0L326.65 10L311.65 10L311.65 48L300.65 48L300.65 10L285.65 10Z',
  'M362.33 0H368.33A24 24 0 0 1 368.33 48H362.33A24 24 0 0 1 362.33 0Z',
  'M362.33 10.5H368.33A13.5 13.5 0 0 1 368.33 37.5H362.33A13.5 13.5 0 0 1 362.33 10.5Z',
  'M406 0H431.5A15.75 15.75 0 0 1 436.5 30.7L448 48H435L424.5 31.5H417V48H406Z',
  'M417 10V21.5H431A5.75 5.75 0 0 0 431 10Z',
].join('');

/** A V, and two riders in its slipstream. */
const emblem = [
  'M0 0L13 0L27 29.37L41 0L54 0L33.5 43L20.5 43ZM58.5 0L65.5 0L52.15 28L45.15 28Z',
  'M70 0L76 0L69.33 14L63.33 14Z',
].join('');

/**
 * `satisfies` checks each entry but keeps the exact keys, from which `Logo` derives its `type`.
 */
export const artwork = {
  wordmark: { width: 448, height: 48, path: wordmark },
  icon: { width: 76, height: 43, path: emblem },
} as const satisfies Record<string, Artwork>;
