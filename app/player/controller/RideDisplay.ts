/*
 * Derives what the screen shows from the course, the shown tick and the summary of the current
 * interval, and stores no results of its own. Two divisions of the course are in play: its
 * intervals, which give the time left and the check for the last one, and the finer preview
 * intervals, which give the current and the next segment. Without a course there are no targets
 * and no previews, and a missing tick counts as 0.
 */
import type { CourseReader, TargetPowerSample } from '@app/formats/workout-file/CourseReader';
import { makeAutoObservable } from 'mobx';
import { toRedIvePrecision } from '../course/courseRules';
import { type LiveIntervalSummary, primaryInterval } from '../figures/liveIntervals';
import {
  makePreviewIntervals,
  type PreviewInterval,
  previewIntervalIndexAtTick,
  previewIntervalIsCurrentByTick,
} from './previewIntervals';

const NO_TARGET: TargetPowerSample = { leftWatts: null, rightWatts: null, leftPercent: null, rightPercent: null };

interface DisplayedRide {
  readonly course: CourseReader | null;
  readonly tickToDisplay: number | null;
  readonly currentIntervalSummary: LiveIntervalSummary | null;
}

/** What the course says at the tick that is shown: the target, the time left and what comes next. Observable. */
export class RideDisplay {
  constructor(private readonly ride: DisplayedRide) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get targetPowerSameAsRedIve(): TargetPowerSample {
    const { course } = this.ride;
    return course ? toRedIvePrecision(course.targetPowerAtTickUnrounded(this.tick)) : NO_TARGET;
  }

  get displayedTicksLeftInInterval(): number | null {
    const { course } = this.ride;
    // The flag is true only at the last tick of the course. There the final interval has 0 seconds
    // left, as at tick 240 of 240.
    const interval = course && primaryInterval(course, this.tick, this.tick === course.lastTick);
    return interval && interval.end - this.tick;
  }

  /** Null in a ramp test until its cool-down exists. */
  get remainingTicks(): number | null {
    const lastTick = this.ride.course?.lastTick;
    return lastTick ? lastTick - this.tick : null;
  }

  get isNextIntervalIncrease(): boolean {
    const { course, currentIntervalSummary: summary } = this.ride;
    if (!course || !summary) return true;
    // At a step the course has two points at one second, and find takes the first, the target
    // before the step. It is compared with the first point of a later second: for 120:110, 120:40
    // and 150:40 that is 110 against 40, no increase. Equal targets and a missing point count as
    // an increase.
    const atEnd = course.sparsePoints.find(({ seconds }) => seconds === summary.endTick);
    const afterEnd = course.sparsePoints.find(({ seconds }) => seconds > summary.endTick);
    return !atEnd || !afterEnd || afterEnd.ftpPercent >= atEnd.ftpPercent;
  }

  get isOnLastInterval(): boolean {
    const { course, currentIntervalSummary: summary } = this.ride;
    return summary !== null && summary.endTick === course?.intervals.at(-1)?.end;
  }

  get previewIntervals(): readonly PreviewInterval[] {
    return this.ride.course ? makePreviewIntervals(this.ride.course) : [];
  }

  get currentPreviewIntervalIndex(): number {
    return previewIntervalIndexAtTick(this.previewIntervals, this.tick);
  }

  get currentPreviewInterval(): PreviewInterval | null {
    return this.previewIntervalAtTick(this.tick);
  }

  get nextPreviewInterval(): PreviewInterval | null {
    // A preview that starts at the shown tick is the current one, hence the strict comparison.
    // Taking the first match relies on the list being in order of start.
    return this.previewIntervals.find(({ start }) => start > this.tick) ?? null;
  }

  /** The seconds until the next preview interval, which may come long before the interval ends. Null in the last one. */
  get ticksUntilNextPreview(): number | null {
    const next = this.nextPreviewInterval;
    return next && next.start - this.tick;
  }

  /** The target at the start of the next preview interval. */
  get nextTargetPower(): number | null {
    const [{ course }, next] = [this.ride, this.nextPreviewInterval];
    // At a step the left value still belongs to the segment that ends, so the right one is the
    // target to come.
    return course && next && toRedIvePrecision(course.targetPowerAtTickUnrounded(next.start)).rightWatts;
  }

  previewIntervalAtTick(tick: number): PreviewInterval | null {
    const { previewIntervals } = this;
    // An index outside the list reads as undefined and becomes null.
    return previewIntervals[previewIntervalIndexAtTick(previewIntervals, tick)] ?? null;
  }

  futurePreviewIntervals(count = 0): PreviewInterval[] {
    const next = this.currentPreviewIntervalIndex + 1;
    return this.previewIntervals.slice(next, next + count);
  }

  previewIntervalIsCurrent(preview: PreviewInterval): boolean {
    return previewIntervalIsCurrentByTick(this.tick, preview);
  }

  previewIntervalIsExpired(preview: PreviewInterval): boolean {
    return this.previewIntervalIsExpiredByTick(this.tick, preview);
  }

  previewIntervalIsExpiredByTick(tick: number, preview: PreviewInterval): boolean {
    const current = this.previewIntervalAtTick(tick);
    // Measured against the start of the current preview, not against the tick. Where no preview is
    // current, none counts as expired.
    return current !== null && preview.end <= current.start;
  }

  private get tick(): number {
    return this.ride.tickToDisplay ?? 0;
  }
}
