import type { Size } from '@platform/device/dimensions';
import type { StatBox } from './Stat';

export type PanelPiece =
  | 'power'
  | 'target'
  | 'intervalTime'
  | 'timeToNext'
  | 'nextTarget'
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
type Box = readonly [left: number, top: number, width: number, height: number, widest?: string];

const READING = '000';
/** A longer time makes this one figure smaller. */
const SHORT_TIME = '0:00';
const MINUTES = '00:00';
const HOURS = '0:00:00';

// In every shape, power stands beside its target with the bar beneath them, and what comes next beside the time left.
// The widths of a row follow its texts, so that its figures come out at one size.

/** A phone held upright. */
const STACKED: Record<PanelPiece, Box> = {
  power: [0, 0.5, 50, 39, READING],
  target: [50, 0.5, 50, 39, READING],
  powerBar: [4, 40, 92, 7],
  intervalTime: [0, 48, 41, 27, MINUTES],
  timeToNext: [41, 48, 32, 27, SHORT_TIME],
  nextTarget: [73, 48, 27, 27, READING],
  heartRate: [0, 75, 25, 24, READING],
  cadence: [25, 75, 21, 24, READING],
  totalTime: [46, 75, 27, 24, HOURS],
  endTime: [73, 75, 27, 24, HOURS],
};

/** A tablet. */
const WIDE: Record<PanelPiece, Box> = {
  power: [1, 4, 28.1, 50, READING],
  target: [29.2, 4, 28.1, 50, READING],
  intervalTime: [57.4, 4, 41.6, 50, MINUTES],
  powerBar: [3, 56, 94, 8],
  heartRate: [1, 67, 13, 30, READING],
  cadence: [14, 67, 13, 30, READING],
  totalTime: [27, 67, 15.5, 30, HOURS],
  endTime: [42.5, 67, 15.5, 30, HOURS],
  timeToNext: [58, 67, 22, 30, SHORT_TIME],
  nextTarget: [80, 67, 19, 30, READING],
};

/** A phone on its side. */
const STRIP: Record<PanelPiece, Box> = {
  power: [0.5, 4, 18.5, 74, READING],
  target: [19, 4, 18.5, 74, READING],
  intervalTime: [37.5, 4, 24, 74, MINUTES],
  powerBar: [2, 80, 59, 14],
  timeToNext: [62, 4, 13, 46, SHORT_TIME],
  nextTarget: [62, 52, 13, 46, READING],
  heartRate: [75, 4, 12, 46, READING],
  cadence: [87, 4, 12, 46, READING],
  totalTime: [75, 52, 12, 46, HOURS],
  endTime: [87, 52, 12, 46, HOURS],
};

/** Every piece has a fixed place, so no figure moves another. */
export function placeOf(piece: PanelPiece, panel: Size): Place {
  const aspect = panel.width / panel.height;
  // With large text, a small phone has little height left for the panel.
  const isNarrow = panel.width < 480 || aspect < 2.1;
  const boxes = isNarrow ? STACKED : aspect < 4.4 ? WIDE : STRIP;
  const [left, top, width, height, widest = ''] = boxes[piece];
  const across = (percent: number) => Math.round((percent * panel.width) / 100);
  const down = (percent: number) => Math.round((percent * panel.height) / 100);
  return { left: across(left), top: down(top), width: across(width), height: down(height), widest };
}
