import { sumBy } from '@app/core/tools/numbers';
import type { WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';
import type { PlayedTick } from '../messages';

/** One second of the ride as the screen sees it. A list of these is strictly increasing by `ticks`. */
export interface RecordedTick {
  readonly ticks: number;
  readonly cadence: number | null;
  readonly heartRate: number | null;
  /** Not smoothed. */
  readonly power: number | null;
  readonly speed: number | null;
  /** The target in watts just before this tick, and from it on. */
  readonly leftTargetPower: number | null;
  readonly rightTargetPower: number | null;
}

export function fromPlayedTick({ tick, deviceState, targetWatts }: PlayedTick): RecordedTick {
  const { cadence, heartRate, instantaneousPower: power, speed } = deviceState;
  const { leftWatts: leftTargetPower, rightWatts: rightTargetPower } = targetWatts;
  return { ticks: tick, cadence, heartRate, power, speed, leftTargetPower, rightTargetPower };
}

export function fromDataPoint(point: WorkoutDataPoint): RecordedTick {
  const { ticks, cadence, heartRate, power, speed } = point;
  const { startTargetPower: leftTargetPower, targetPower: rightTargetPower } = point;
  return { ticks, cadence, heartRate, power, speed, leftTargetPower, rightTargetPower };
}

/**
 * A ride that comes from the web service no longer knows the target just before each second, which is that of the second
 * before it.
 */
export function fixLeftTargetPowerTicks(recorded: readonly RecordedTick[]): RecordedTick[] {
  return recorded.map((second, index) => {
    const { rightTargetPower } = second;
    const before = recorded[index - 1]?.rightTargetPower ?? rightTargetPower;
    return { ...second, leftTargetPower: rightTargetPower === null ? null : before };
  });
}

/** The position of the first entry at or after the tick; the list's length when there is none. */
export function positionOfTick(recorded: readonly RecordedTick[], tick: number): number {
  let [low, high] = [0, recorded.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (recorded[middle]!.ticks < tick) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** The entries from the first tick to the last, both included. */
export function ticksBetween(recorded: readonly RecordedTick[], first: number, last: number): RecordedTick[] {
  return recorded.slice(positionOfTick(recorded, first), positionOfTick(recorded, last + 1));
}

/** In watt-seconds. A second without a reading adds nothing. */
export function totalPower(recorded: readonly RecordedTick[]): number {
  return sumBy(recorded, ({ power }) => power ?? 0);
}
