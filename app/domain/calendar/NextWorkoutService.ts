/*
 * Loads the planned activities and the recurrences, then derives the next workout from stored
 * activities and expanded occurrences together. The choice goes in two steps: find the earliest
 * day, from today on, that has an open activity, then take the most demanding activity of that
 * day. As `nextWorkout` is computed, it follows its sources without being asked again.
 */
import { inject } from '@app/core/container/inject';
import { dayIdOf, parseDay } from '@app/core/dates/StoredDay';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { MemberService } from '../member/MemberService';
import { CalendarRecurrenceExpanderService } from '../scheduling/CalendarRecurrenceExpanderService';
import { ICalendarRecurrenceServiceType } from '../scheduling/CalendarRecurrenceService';
import { IPlannedActivityServiceType } from './IPlannedActivityService';
import type { PlannedActivity } from './PlannedActivity';

/** Chooses the member's next workout, and chooses again whenever a planned activity changes or a new day begins. */
export class NextWorkoutService {
  static readonly singleton = true;

  loading = false;

  constructor(
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly recurrences = inject(ICalendarRecurrenceServiceType),
    private readonly expander = inject(CalendarRecurrenceExpanderService),
    private readonly members = inject(MemberService),
  ) {
    makeObservable(this, { loading: observableRef, nextWorkout: computed });
  }

  async init(): Promise<void> {
    runInAction(() => (this.loading = true));
    // `finally` clears the flag after a failed load as well, and the error still reaches the
    // caller. The write needs its own action, since it happens after the one above has ended.
    await Promise.all([this.plannedActivities.load(), this.recurrences.load()]).finally(() =>
      runInAction(() => (this.loading = false)),
    );
  }

  get nextWorkout(): PlannedActivity | null {
    return this.getNextWorkout(this.plannedActivities.entityList, this.expander.plannedActivities);
  }

  get isNextWorkoutToday(): boolean {
    const { nextWorkout } = this;
    return !!nextWorkout && dayIdOf(nextWorkout.date) === this.members.todayId;
  }

  /** On a tie, a stored activity comes before an occurrence of a repeating one. */
  getNextWorkout(stored: readonly PlannedActivity[], occurrences: readonly PlannedActivity[]): PlannedActivity | null {
    const today = parseDay(this.members.todayId).valueOf();
    // Stored activities go first in the list, and both `reduce` calls replace their pick only for
    // a strictly better one. That is what decides a tie.
    const open = [...stored, ...occurrences].filter(
      (each) => each.date.valueOf() >= today && !each.isManualComplete && !each.workoutRecordId,
    );
    // The `reduce` calls have no initial value and would throw on an empty list.
    if (open.length === 0) return null;
    const { date } = open.reduce((one, other) => (other.date.valueOf() < one.date.valueOf() ? other : one));
    const endOfDay = date.clone().utc().endOf('day').valueOf();
    return getActivityWithHighestTss(open.filter((each) => each.date.valueOf() <= endOfDay));
  }
}

/** The ramp test comes before everything else. */
function getActivityWithHighestTss(activities: readonly PlannedActivity[]): PlannedActivity {
  // With several ramp tests on the day the last in the list is taken. Otherwise values of 50, 80
  // and 80 give the first 80.
  return (
    activities.findLast(({ workoutId }) => workoutId === RAMP_TEST_ID) ??
    activities.reduce((best, next) => (next.stressEstimateValue > best.stressEstimateValue ? next : best))
  );
}
