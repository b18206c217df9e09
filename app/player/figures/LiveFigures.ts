import type { LoggerFactory } from '@app/core/logging/LoggerFactory';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import { makeAutoObservable, observable, reaction } from 'mobx';
import { IntervalTracker, type LiveIntervalSummary, PreviousIntervalSummaries } from './liveIntervals';
import { PowerSmoother } from './PowerSmoother';
import { positionOfTick, type RecordedTick } from './RecordedTick';
import { RampTestRollingFtpSuggestionCalculator } from './testFtp';
import { WorkoutSummary } from './WorkoutSummary';

interface MeasuredRide {
  readonly course: CourseReader | null;
  readonly tickToDisplay: number | null;
  readonly ftp: number;
  readonly logger: ITaggedLogger;
}

/** The seconds ridden so far, and the figures that the screen shows of them. Observable. */
export class LiveFigures {
  readonly recordedTicks = observable.array<RecordedTick>([], { deep: false });
  readonly workoutSummary: WorkoutSummary;
  /** Only a ramp test has this. */
  readonly rollingFtpSuggestionCalculator: RampTestRollingFtpSuggestionCalculator | null;
  /** The interval at the tick that is shown. */
  currentIntervalSummary: LiveIntervalSummary | null = null;

  private readonly previousIntervalSummaries = new PreviousIntervalSummaries();
  readonly intervalCompleted$ = this.previousIntervalSummaries.intervalCompleted$;
  private readonly powerSmoother = new PowerSmoother();
  private resetPowerSmoothing = false;

  constructor(
    private readonly ride: MeasuredRide,
    private readonly services: { readonly loggerFactory: LoggerFactory; readonly getNow: () => number },
    isRampTest: boolean,
  ) {
    this.workoutSummary = new WorkoutSummary(services.loggerFactory.makeTaggedLogger('WorkoutSummary'));
    this.rollingFtpSuggestionCalculator = isRampTest ? new RampTestRollingFtpSuggestionCalculator() : null;
    makeAutoObservable(this, {}, { deep: false });
  }

  /** A second that is ridden again replaces the old one and all after it. */
  record(second: RecordedTick): void {
    const { recordedTicks, ride } = this;
    this.deleteTicksAfter(second.ticks - 1);
    recordedTicks.push(second);
    this.workoutSummary.onTick(recordedTicks, ride.ftp);
    this.rollingFtpSuggestionCalculator?.onTick(recordedTicks);
    this.previousIntervalSummaries.onTickRecorded(ride.course, second.ticks, recordedTicks);
  }

  /** Takes over the earlier seconds of a resumed ride. */
  restore(seconds: RecordedTick[]): void {
    this.recordedTicks.replace(seconds);
    this.recalculate();
  }

  deleteTicksAfter(tick: number): void {
    const { recordedTicks } = this;
    if ((recordedTicks.at(-1)?.ticks ?? tick) <= tick) return;
    recordedTicks.splice(positionOfTick(recordedTicks, tick + 1));
    this.recalculate();
  }

  /** The period is in seconds. Smoothing starts afresh in each interval, so that a step shows at once. */
  smooth(power: number | null, period: number): number | null {
    const smoothed = this.powerSmoother.updatePower(power, period, this.services.getNow(), this.resetPowerSmoothing);
    this.resetPowerSmoothing = false;
    return smoothed;
  }

  /** Keeps `currentIntervalSummary` up to date until the returned function is called. */
  followCurrentInterval(onUpdate: (summary: LiveIntervalSummary) => void): () => void {
    return reaction(
      () => (this.ride.tickToDisplay === null ? undefined : this.intervalTracker?.summaryAt(this.ride.tickToDisplay)),
      (summary) => {
        if (!summary) return;
        const before = this.currentIntervalSummary;
        if (before?.startTick !== summary.startTick || before.endTick !== summary.endTick)
          this.resetPowerSmoothing = true;
        this.currentIntervalSummary = summary;
        onUpdate(summary);
      },
      { onError: (failure) => this.ride.logger.logWithIndexing(failure) },
    );
  }

  private get intervalTracker(): IntervalTracker | null {
    return this.ride.course && new IntervalTracker(this.ride.course, this.recordedTicks);
  }

  private recalculate(): void {
    this.workoutSummary.onTicksAltered(this.recordedTicks, this.ride.ftp);
    this.rollingFtpSuggestionCalculator?.onTicksAltered(this.recordedTicks);
  }
}
