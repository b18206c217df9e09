import type { Size } from '@platform/device/dimensions';
import type { StatBox } from './Stat';

export type PanelPiece =
  | 'power'
  | 'target'
  | 'intervalTime'
  | 'powerBar'
  | 'heartRate'
  | 'cadence'
  | 'totalTime'
  | 'endTime';

export interface Place extends StatBox {
  readonly left: number;
  readonly top: number;
}

/** In percent of the panel. */
type Box = readonly [left: number, top: number, width: number, height: number, widest?: string, inline?: 'inline'];

const READING = '000';
const MINUTES = '00:00';
const HOURS = '0:00:00';

// In every shape, power stands beside its target with the bar beneath them, and the time left is as large as can be.
// The widths of a row follow its texts, so that its figures come out at one size.

/** A phone held upright. */
const STACKED: Record<PanelPiece, Box> = {
  power: [0, 1, 50, 41, READING],
  target: [50, 1, 50, 41, READING],
  powerBar: [4, 42, 92, 8],
  heartRate: [2, 58, 25, 24, READING],
  intervalTime: [24, 53, 52, 33, MINUTES],
  cadence: [73, 58, 25, 24, READING],
  totalTime: [0, 87, 50, 11, HOURS, 'inline'],
  endTime: [50, 87, 50, 11, HOURS, 'inline'],
};

/** A tablet. */
const WIDE: Record<PanelPiece, Box> = {
  power: [1, 4, 28.1, 50, READING],
  target: [29.2, 4, 28.1, 50, READING],
  intervalTime: [57.4, 4, 41.6, 50, MINUTES],
  powerBar: [3, 56, 94, 8],
  heartRate: [1, 69, 24.5, 26, HOURS],
  cadence: [25.5, 69, 24.5, 26, HOURS],
  totalTime: [50, 69, 24.5, 26, HOURS],
  endTime: [74.5, 69, 24.5, 26, HOURS],
};

/** A phone on its side. */
const STRIP: Record<PanelPiece, Box> = {
  power: [0.5, 4, 20.2, 74, READING],
  target: [20.7, 4, 20.2, 74, READING],
  intervalTime: [40.9, 4, 29.9, 74, MINUTES],
  powerBar: [2, 80, 67, 14],
  heartRate: [72, 6, 13.5, 42, READING],
  cadence: [85.5, 6, 13.5, 42, READING],
  totalTime: [72, 56, 13.5, 36, HOURS],
  endTime: [85.5, 56, 13.5, 36, HOURS],
};

/** Every piece has a fixed place, so no figure moves another. */
export function placeOf(piece: PanelPiece, panel: Size): Place {
  const aspect = panel.width / panel.height;
  const boxes = aspect < 2.1 ? STACKED : aspect < 4.4 ? WIDE : STRIP;
  const [left, top, width, height, widest = '', inline] = boxes[piece];
  const across = (percent: number) => Math.round((percent * panel.width) / 100);
  const down = (percent: number) => Math.round((percent * panel.height) / 100);
  const isInline = inline !== undefined;
  return { left: across(left), top: down(top), width: across(width), height: down(height), widest, isInline };
}
