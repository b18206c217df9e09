import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { dayIdOf, parseDay } from '@app/core/dates/StoredDay';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { MemberService } from '@app/domain/member/MemberService';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { CalendarRecurrenceExpanderService } from '@app/domain/scheduling/CalendarRecurrenceExpanderService';

/** An illness matters for so many days after its end: `EASY_DAYS` in `service/workouts/suggestions.ts`. */
const DAYS_BACK = 3;

/** What the web service makes its suggestions from, as far as this device knows it, but for the answers to surveys. */
export class SuggestionBasis {
  constructor(
    private readonly levels = inject(CyclingRungmarkService),
    private readonly annotations = inject(IAnnotationServiceType),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly planned = inject(IPlannedActivityServiceType),
    private readonly expander = inject(CalendarRecurrenceExpanderService),
    private readonly members = inject(MemberService),
  ) {}

  async load(): Promise<void> {
    const between = { low: utcNow().subtract(DAYS_BACK + 1, 'days'), high: utcNow() };
    await Promise.all([
      this.levels.load(),
      this.annotations.load(),
      this.rides.fetchWorkoutRecords({ filter: { dateTime: { between } } }),
    ]);
  }

  /**
   * Changes with the levels, time off, what is planned for today, and rides that have reached the web service or are
   * marked as done.
   */
  get summary(): string {
    const today = parseDay(this.members.todayId);
    const days = Array.from({ length: DAYS_BACK + 1 }, (_, back) => dayIdOf(today.clone().subtract(back, 'days')));
    const timeOff = (day: string) => this.annotations.getAnnotationsForDay(day).filter(({ isHiatus }) => isHiatus);
    // The web service knows a deleted ride until the deletion has reached it.
    const rides = (day: string) =>
      (this.rides.workoutRecordDaysMap.get(day) ?? []).filter((ride) => ride.isSynchronized !== ride.isDeleted);
    const marked = (day: string) =>
      this.planned.getPlannedActivitiesForDay(day).filter((each) => each.isManualComplete);
    const planned = [this.planned, this.expander].flatMap((each) => each.getPlannedActivitiesForDay(dayIdOf(today)));
    return [
      ...this.levels.entityList.map(({ id, rungmark }) => `${id}: ${rungmark}`).toSorted(),
      ...days.flatMap((day) => timeOff(day).map(({ typeId }) => `${day}: ${typeId}`)),
      ...planned.map(({ id, workoutId }) => `${id}: ${workoutId}`).toSorted(),
      ...days.flatMap((day) => [...rides(day), ...marked(day)].map(({ id }) => id)),
    ].join();
  }
}
