/*
 * Estimates how many watts the trainer reads above the power meter and returns an offset that
 * brings the metered power onto the ERG target. Each pair of readings gives a difference, which is
 * bounded, smoothed by the filter for the current target band and set as the controller's goal.
 * The controller then moves the previous offset towards it, and a long gap or very low power
 * returns the offset to zero.
 */
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { clamp, mean } from '@app/core/tools/numbers';
import { type Clock, DateClock } from '@app/devices/model/Clock';
import { KalmanFilter, WattlinkPIDController } from './filters';
import { ACTIVE_INTERVAL_MINIMUM, LARGEST_DIFFERENCE } from './WattlinkHelper';

/** Below this mean power the rider has stopped, and the two readings say nothing about each other. */
export const MinimumWatts = 25;
export const SmoothingPeriod = 5;
const LONGEST_GAP_IN_SECONDS = 10;

/** Power matching that follows the filtered difference between the trainer's reading and the meter's. */
export class WattlinkV2Helper {
  static readonly belongsToRider = true;

  private readonly highTargetFilter = new KalmanFilter(0.5, 20);
  private readonly lowTargetFilter = new KalmanFilter(0.5, 20);
  private filter = this.lowTargetFilter;
  /**
   * The derivative gain of 0 switches that part off. Once the offset has reached its goal, the
   * integral alone holds it there, so clearing the integral drops the offset.
   */
  private readonly controller = new WattlinkPIDController(0.1, 0.3, 0, -10_000, 10_000);
  private filteredDifference = 0;
  private previousPowerValues: number[] = [];
  private lastStandardOffset = 0;
  private lastUpdate: number;

  constructor(
    private readonly clock: Clock = inject(DateClock),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'WattlinkV2Helper'),
  ) {
    this.lastUpdate = clock.now();
  }

  /** Called once a second. Gives the whole watts to add to the ERG target. */
  getOffset(meterWatts: number, trainerWatts: number, targetPercent: number): number {
    this.setActiveFilter(targetPercent);
    // The two readings arrive at different moments, so a step in power looks like a sudden, large difference.
    const { filteredDifference: known, filter } = this;
    const difference = clamp(
      trainerWatts - meterWatts,
      known - filter.measurementNoise,
      known + filter.measurementNoise,
    );
    const limit = LARGEST_DIFFERENCE * Math.min(meterWatts, trainerWatts);
    // Example after a fresh start: with 200 W from the trainer and 150 W from the meter, the
    // difference of 50 is cut to 20, within the limit of 30. The controller then gives 0.1 * 20 +
    // 0.3 * 20 = 8 W. The outer clamp matters when power falls, because the filter's older
    // estimate may exceed the new, smaller limit.
    this.filteredDifference = clamp(filter.filter(clamp(difference, -limit, limit)), -limit, limit);
    this.controller.target = this.filteredDifference;

    this.previousPowerValues = [...this.previousPowerValues, meterWatts].slice(-SmoothingPeriod);
    const smoothedPower = mean(this.previousPowerValues);
    const now = this.clock.now();
    const gap = (now - this.lastUpdate) / 1000;
    // Stored before the early returns, or one long gap would be measured again on every later call
    // and keep the offset at zero.
    this.lastUpdate = now;

    if (gap > LONGEST_GAP_IN_SECONDS) return this.startOver(`Reset due to time gap ${gap}`);
    if (smoothedPower < MinimumWatts) return this.startOver('Reset and zero offset due to low smoothed power.');
    return (this.lastStandardOffset = Math.round(this.controller.update(this.lastStandardOffset)));
  }

  updateConfiguration(responsiveness: number): void {
    this.logger.logWithoutIndexing(`Updating configuration: {responsiveness: ${responsiveness}}`);
    this.highTargetFilter.processNoise = responsiveness;
    this.lowTargetFilter.processNoise = responsiveness;
  }

  setActiveFilter(targetPercent: number): void {
    const isHigh = targetPercent >= ACTIVE_INTERVAL_MINIMUM;
    const filter = isHigh ? this.highTargetFilter : this.lowTargetFilter;
    if (filter === this.filter) return;
    this.logger.logWithoutIndexing(`Switching to ${isHigh ? 'high' : 'low'} target filter. Target ${targetPercent}`);
    // Both filters keep their estimates across a switch, so each band resumes from its own last
    // difference.
    this.filter = filter;
  }

  reset(): void {
    this.controller.reset();
    this.filter.restart();
  }

  private startOver(reason: string): number {
    this.logger.logWithoutIndexing(reason);
    this.reset();
    return (this.lastStandardOffset = 0);
  }
}
