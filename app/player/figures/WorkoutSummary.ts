import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { calculateTss } from '@app/core/training/trainingStress';
import { action, makeObservable, observableRef } from 'mobx';
import { type RecordedTick, ticksBetween, totalPower } from './RecordedTick';

const WINDOW_SECONDS = 30;

export interface RunningFigures {
  readonly tss: number;
  readonly totalKJ: number;
  readonly normalizedPower: number;
  readonly avgPower: number;
  /** The seconds with more than 0 W. */
  readonly powerPointCount: number;
  /** The seconds with any reading or target above 0. */
  readonly effectivePointCount: number;
  /** In watt-seconds: of the whole ride, and of its last thirty seconds. */
  readonly accumulatedPower: number;
  readonly accumulatedPowerThirty: number;
  readonly accumulatedPowerThirtyRollingAverageToFourth: number;
}

const NOTHING_RIDDEN: RunningFigures = {
  tss: 0,
  totalKJ: 0,
  normalizedPower: 0,
  avgPower: 0,
  powerPointCount: 0,
  effectivePointCount: 0,
  accumulatedPower: 0,
  accumulatedPowerThirty: 0,
  accumulatedPowerThirtyRollingAverageToFourth: 0,
};

/** The figures of the ride so far, for the screen. The saved record gets its own from the ride file. Observable. */
export class WorkoutSummary {
  summary = NOTHING_RIDDEN;

  constructor(private readonly logger: ITaggedLogger) {
    makeObservable(this, { summary: observableRef, onTick: action, onTicksAltered: action });
  }

  /** Adds the list's last entry. The work is the same however long the ride has lasted. */
  onTick(recorded: readonly RecordedTick[], ftp: number): void {
    if (recorded.length > 0) this.summary = withNewestSecond(this.summary, recorded.slice(-WINDOW_SECONDS), ftp);
    else
      this.logger.logWithIndexing(
        'onTick was called with an empty ticks array. This probably indicates a bug in seek.',
      );
  }

  /** Starts again from the first second. */
  onTicksAltered(recorded: readonly RecordedTick[], ftp: number): void {
    let figures = NOTHING_RIDDEN;
    for (let end = 1; end <= recorded.length; end++) {
      figures = withNewestSecond(figures, recorded.slice(Math.max(0, end - WINDOW_SECONDS), end), ftp);
    }
    this.summary = figures;
  }
}

function withNewestSecond(before: RunningFigures, latest: readonly RecordedTick[], ftp: number): RunningFigures {
  const { ticks, power, leftTargetPower, rightTargetPower, speed, cadence, heartRate } = latest.at(-1)!;
  if (ticks <= (latest.at(-2)?.ticks ?? -Infinity)) throw new Error('ticks array must be strictly increasing');

  const lastThirty = ticksBetween(latest, ticks - WINDOW_SECONDS + 1, ticks);
  const isEffective = [power, leftTargetPower, rightTargetPower, speed, cadence, heartRate].some(Boolean);
  const effectivePointCount = before.effectivePointCount + (isEffective ? 1 : 0);
  const powerPointCount = before.powerPointCount + (power ? 1 : 0);
  const accumulatedPower = before.accumulatedPower + (power ?? 0);
  const accumulatedPowerThirty = totalPower(lastThirty);
  const fourthPowers =
    before.accumulatedPowerThirtyRollingAverageToFourth +
    (power ? (accumulatedPowerThirty / lastThirty.length) ** 4 : 0);

  const normalizedPower = fourthPowers > 0.01 ? Math.round((fourthPowers / powerPointCount) ** 0.25) : 0;
  const intensityFactor = ftp > 0 ? normalizedPower / ftp : 0;
  return {
    tss: Math.round(calculateTss(intensityFactor, powerPointCount)),
    totalKJ: Math.round(accumulatedPower / 1000),
    normalizedPower,
    avgPower: effectivePointCount > 0 ? Math.round(accumulatedPower / effectivePointCount) : 0,
    powerPointCount,
    effectivePointCount,
    accumulatedPower,
    accumulatedPowerThirty,
    accumulatedPowerThirtyRollingAverageToFourth: fourthPowers,
  };
}
