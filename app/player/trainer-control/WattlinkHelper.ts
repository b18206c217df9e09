import { clamp, sum } from '@app/core/tools/numbers';

/** In percent of FTP. Trainer and meter differ by other amounts above it than below it, so each has its own offset. */
export const ACTIVE_INTERVAL_MINIMUM = 70;

/** A target that moves by more watts than this in a second is a step, which the trainer needs time to follow. */
const STEP = 5;
/** After a step or a correction, this many readings are left out while the trainer follows. */
const SETTLING_READINGS = 6;
const READINGS_PER_CORRECTION = 6;
/** Correcting only part of the error keeps a slow trainer from overshooting. */
const GAIN = 0.7;
const TOLERATED_WATTS = 1;
/**
 * Two working power sensors never differ by more than this share. Beyond it, the meter is stuck or the rider is not
 * holding the target, and a trainer that asked for more would stop the pedals.
 */
export const LARGEST_DIFFERENCE = 0.2;

/** The older kind of power matching: it averages how far the meter is from the target, and corrects now and then. */
export class WattlinkHelper {
  static readonly belongsToRider = true;

  private offsets = { work: 0, recovery: 0 };
  private errors: number[] = [];
  private settling = SETTLING_READINGS;
  private lastTarget: number | null = null;

  /** Called once a second. Gives the watts to add to the ERG target. */
  getOffset(meterWatts: number, targetWatts: number, targetPercent: number): number {
    const band = targetPercent >= ACTIVE_INTERVAL_MINIMUM ? 'work' : 'recovery';
    const limit = LARGEST_DIFFERENCE * targetWatts;
    const error = targetWatts - meterWatts;
    const isStep = Math.abs(targetWatts - (this.lastTarget ?? targetWatts)) > STEP;
    this.lastTarget = targetWatts;

    if (isStep || Math.abs(error) > limit) this.startOver();
    else if (this.settling > 0) this.settling--;
    else this.errors.push(error);

    if (this.errors.length === READINGS_PER_CORRECTION) {
      const mean = sum(this.errors) / READINGS_PER_CORRECTION;
      this.startOver();
      if (Math.abs(mean) > TOLERATED_WATTS) this.offsets[band] = clamp(this.offsets[band] + GAIN * mean, -limit, limit);
    }
    return Math.round(clamp(this.offsets[band], -limit, limit));
  }

  reset(): void {
    this.offsets = { work: 0, recovery: 0 };
    this.lastTarget = null;
    this.startOver();
  }

  private startOver(): void {
    this.errors = [];
    this.settling = SETTLING_READINGS;
  }
}
