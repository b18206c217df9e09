import type { Size } from '@platform/device/dimensions';

export type PanelPiece =
  | 'power'
  | 'target'
  | 'intervalTime'
  | 'powerBar'
  | 'heartRate'
  | 'cadence'
  | 'totalTime'
  | 'endTime';

export interface Place extends Size {
  readonly left: number;
  readonly top: number;
  readonly isInline: boolean;
}

/** In percent of the panel. */
type Box = readonly [left: number, top: number, width: number, height: number, inline?: 'inline'];

// In every shape, power stands beside its target with the bar beneath them, and the time left is as large as can be.

/** A phone held upright. */
const STACKED: Record<PanelPiece, Box> = {
  power: [0, 2, 50, 41],
  target: [50, 2, 50, 41],
  powerBar: [4, 43, 92, 8],
  heartRate: [1, 59, 24, 23],
  intervalTime: [24, 54, 52, 33],
  cadence: [75, 59, 24, 23],
  totalTime: [0, 87, 50, 12, 'inline'],
  endTime: [50, 87, 50, 12, 'inline'],
};

/** A tablet. */
const WIDE: Record<PanelPiece, Box> = {
  power: [1, 4, 30, 50],
  target: [31, 4, 30, 50],
  intervalTime: [61, 4, 38, 50],
  powerBar: [3, 56, 94, 8],
  heartRate: [1, 69, 24.5, 26],
  cadence: [25.5, 69, 24.5, 26],
  totalTime: [50, 69, 24.5, 26],
  endTime: [74.5, 69, 24.5, 26],
};

/** A phone on its side. */
const STRIP: Record<PanelPiece, Box> = {
  power: [1, 4, 21, 74],
  target: [22, 4, 21, 74],
  intervalTime: [43, 4, 28, 74],
  powerBar: [2, 80, 67, 14],
  heartRate: [72, 6, 13.5, 42],
  cadence: [85.5, 6, 13.5, 42],
  totalTime: [72, 56, 13.5, 36],
  endTime: [85.5, 56, 13.5, 36],
};

/** Every piece has a fixed place, so no figure moves another. */
export function placeOf(piece: PanelPiece, panel: Size): Place {
  const aspect = panel.width / panel.height;
  const [left, top, width, height, inline] = (aspect < 2.1 ? STACKED : aspect < 4.4 ? WIDE : STRIP)[piece];
  const across = (percent: number) => Math.round((percent * panel.width) / 100);
  const down = (percent: number) => Math.round((percent * panel.height) / 100);
  return { left: across(left), top: down(top), width: across(width), height: down(height), isInline: Boolean(inline) };
}
