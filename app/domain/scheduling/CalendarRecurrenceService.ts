import { inject } from '@app/core/container/inject';
import { idsOfSeriesFrom } from '@app/core/dates/recurrence';
import { parseDay } from '@app/core/dates/StoredDay';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import { dateTimeToTicks } from '@app/data/converters/dateTimeToTicks';
import { CalendarRecurrenceRepository } from '@app/data/repositories/plainRepositories';
import type { DbCalendarRecurrence } from '@app/data/tables/calendarTables';
import { runInAction } from 'mobx';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { CalendarRecurrence } from './CalendarRecurrence';
import { CalendarRecurrenceExpanderService } from './CalendarRecurrenceExpanderService';

/** The calendar holds no repeating activity outside of these days. */
const FIRST_DATE = parseDay('1971-11-03');
const MAX_DATE = parseDay('2200-01-01');
/** The same two days as the database holds them. */
export const FIRST_DATE_IN_UNIX = /* @__PURE__ */ dateTimeToTicks.from(FIRST_DATE);
export const MAX_DATE_IN_UNIX = /* @__PURE__ */ dateTimeToTicks.from(MAX_DATE);

/** The member's repeating activities. Every cached one has its occurrences in the expander. */
export class CalendarRecurrenceService extends MemberOwnedService<CalendarRecurrence, DbCalendarRecurrence> {
  constructor(
    repository = inject(CalendarRecurrenceRepository),
    private readonly expander = inject(CalendarRecurrenceExpanderService),
  ) {
    super(repository);
  }

  createDomainEntity(row: Partial<DbCalendarRecurrence>): CalendarRecurrence {
    return new CalendarRecurrence(row);
  }

  /** The series of an occurrence as it is now. A form may have held the occurrence through a synchronisation. */
  seriesOf({ calendarRecurrence }: PlannedActivity): CalendarRecurrence | null {
    return calendarRecurrence && (this.entities.get(calendarRecurrence.id) ?? calendarRecurrence);
  }

  /** The series that a single activity begins and stays beside, because it is done or belongs to a plan. */
  begunBy({ id, calendarRecurrence }: PlannedActivity): CalendarRecurrence | null {
    const series = calendarRecurrence ? null : this.latestFrom(id);
    return series && !series.endDate?.isBefore(series.startDate) ? series : null;
  }

  /**
   * The id of the next series that an activity begins:
   *
   * | The activity | The series gets |
   * |---|---|
   * | is still an occurrence, or has begun none | the first id. A second attempt at one change then makes no second series |
   * | has begun one | the id of that one, which it replaces |
   * | has begun one that occurrences have left | an id of its own: with the same one, it would lack them |
   */
  idOfNextFrom({ id, isRecurring }: Pick<PlannedActivity, 'id' | 'isRecurring'>): string {
    const latest = isRecurring ? null : this.latestFrom(id);
    if (!latest) return idsOfSeriesFrom(id)[0];
    return latest.excludedIndices.some((index) => index > 0) ? idsOfSeriesFrom(latest.id)[0] : latest.id;
  }

  private latestFrom(activityId: string): CalendarRecurrence | null {
    const [id, olderId] = idsOfSeriesFrom(activityId);
    const next = this.entities.get(id) ?? this.entities.get(olderId);
    return next ? (this.latestFrom(next.id) ?? next) : null;
  }

  override setEntity(recurrence: CalendarRecurrence): CalendarRecurrence {
    return runInAction(() => {
      const stored = super.setEntity(recurrence);
      // If the recurrence was merged into a cached object, the merge has expanded that already.
      if (stored === recurrence && this.entities.has(stored.id)) this.expand(stored);
      return stored;
    });
  }

  override updateFromSync(cached: CalendarRecurrence, source: object): void {
    runInAction(() => {
      super.updateFromSync(cached, source);
      this.expand(cached);
    });
  }

  override unsetEntity(id: EntityKey): CalendarRecurrence | null {
    return runInAction(() => {
      this.expander.remove(String(id));
      return super.unsetEntity(id);
    });
  }

  override unloadService(): void {
    runInAction(() => {
      super.unloadService();
      this.expander.clear();
    });
  }

  private expand(recurrence: CalendarRecurrence): void {
    if (isAcceptable(recurrence)) this.expander.expand(recurrence);
    else this.unsetEntity(recurrence.id);
  }
}

function isAcceptable({ isValid, startDate, endDate }: CalendarRecurrence): boolean {
  return isValid && startDate.isBetween(FIRST_DATE, MAX_DATE, undefined, '[]') && !endDate?.isAfter(MAX_DATE);
}

export const ICalendarRecurrenceServiceType = CalendarRecurrenceService;
