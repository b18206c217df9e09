/*
 * Passes the player's messages to one tagged logger, and formats a recorded data point as a single
 * line of text.
 */
import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { formatClock } from '@app/core/units/clockTexts';
import type { WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';

export class WorkoutPlayerLogger {
  static readonly singleton = true;

  constructor(private readonly logger = inject(ITaggedLoggerType, 'WorkoutPlayer')) {}

  log(...values: unknown[]): void {
    this.logger.log(...values);
  }

  logWithIndexing(...values: unknown[]): void {
    this.logger.logWithIndexing(...values);
  }

  logWithoutIndexing(...values: unknown[]): void {
    this.logger.logWithoutIndexing(...values);
  }

  logTickData({ ticks, cadence, heartRate, power, speed, targetPower }: WorkoutDataPoint, text: string): void {
    // Rounds down, so 89.9 is logged as 89. A missing reading stays null and appears as that word,
    // which keeps it distinct from a measured 0.
    const whole = (reading: number | null) => (reading === null ? null : Math.floor(reading));
    const fields = [
      `Player[${asMinutesAndSeconds(ticks)}]`,
      `Cadence: ${whole(cadence)}`,
      `HR: ${whole(heartRate)}`,
      `Power: ${whole(power)}`,
      `Speed: ${whole(speed)}`,
      `Target Power: ${targetPower}`,
      text,
    ];
    // Tabs separate the fields, and their order is fixed.
    this.log(fields.join('\t'));
  }
}

/**
 * Takes a tick as one second, so tick 75 is formatted from 75 000 ms.
 */
export function asMinutesAndSeconds(tick: number): string {
  return formatClock(tick * 1000, 'mm:ss');
}
