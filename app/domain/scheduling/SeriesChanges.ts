import { inject } from '@app/core/container/inject';
import { sameValues } from '@app/core/tools/sameValues';
import { PlannedActivityEndpoint } from '../calendar/calendarEndpoints';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { ISyncServiceType } from '../sync/ISyncService';
import type { CalendarRecurrence } from './CalendarRecurrence';
import { CalendarRecurrenceEndpoint } from './CalendarRecurrenceEndpoint';
import { ICalendarRecurrenceServiceType } from './CalendarRecurrenceService';
import { UpdateSelection } from './UpdateSelection';

/**
 * Another device may have changed a series since this one last synchronised. A change that would then plan a day twice,
 * bring one back or lose one is refused, and the device synchronises.
 */
export class SeriesChanges {
  static readonly singleton = true;

  /** The ids of new series whose creation has begun and was not confirmed. */
  private readonly unconfirmed = new Set<string>();

  constructor(
    private readonly recurrences = inject(ICalendarRecurrenceServiceType),
    private readonly endpoint = inject(CalendarRecurrenceEndpoint),
    private readonly activityEndpoint = inject(PlannedActivityEndpoint),
    private readonly sync = inject.lazy(ISyncServiceType),
  ) {}

  /**
   * Brings the series of an occurrence up to date before an edit takes the occurrence out of it, and with `ThisAndFuture`
   * all that follow it.
   *
   * | These days | The edit |
   * |---|---|
   * | are as this device knows them | may go on |
   * | have left the series by an earlier attempt at this edit: the single activity, or the series `successorId`, exists | may go on |
   * | have the series `successorId` from another device, and are the same | may go on |
   * | are others, or gone | is refused |
   */
  async refresh(occurrence: PlannedActivity, selection: UpdateSelection, successorId?: string): Promise<void> {
    const { isAsKnown, known } = await this.compare(occurrence, selection);
    if (isAsKnown) return;
    if (successorId) {
      const successor = await this.endpoint.find(successorId);
      if (successor && (this.unconfirmed.has(successorId) || sameValues(successor.days, known))) return;
    } else if (await this.activityEndpoint.getLatest(occurrence.id)) return;
    this.refuse();
  }

  /**
   * The series of an occurrence as it is now, before the occurrence is deleted, and with `ThisAndFuture` all that follow it.
   * Rejects if another device has planned one of these days anew. Days that it has deleted are no obstacle.
   */
  async beforeDeletion(occurrence: PlannedActivity, selection: UpdateSelection): Promise<CalendarRecurrence> {
    const { series, successor, isAsKnown, known } = await this.compare(occurrence, selection);
    const isDeleted = !successor && series.nextIdBefore(known.at(-1) ?? occurrence.date);
    return isAsKnown || isDeleted ? series : this.refuse();
  }

  /** Runs a change that begins the series. */
  async begin<Answer>({ id }: CalendarRecurrence, change: () => Promise<Answer>): Promise<Answer> {
    this.unconfirmed.add(id);
    const answer = await change();
    this.unconfirmed.delete(id);
    return answer;
  }

  /** Fetches the series of an occurrence, and compares the days from there on with those that this device knows. */
  private async compare(occurrence: PlannedActivity, selection: UpdateSelection) {
    const { date, recurrenceIndex } = occurrence;
    const old = this.recurrences.seriesOf(occurrence);
    if (!old || recurrenceIndex === null) throw new Error('Planned activity is not a recurrent activity');
    const daysOf = (series: CalendarRecurrence) =>
      series.days.slice(recurrenceIndex, selection === UpdateSelection.ThisOnly ? recurrenceIndex + 1 : undefined);
    const known = daysOf(old);
    const series = await this.endpoint.find(old.id);
    // Without it, the days that another device has given to a new series would seem deleted here.
    const nextId = series?.nextIdBefore(known.length > 0 ? old.days.at(-1)! : date);
    const successor = nextId ? await this.endpoint.findFrom(nextId) : undefined;
    await this.recurrences.save(...[series, successor].filter((each) => each !== undefined));
    const isAsKnown = !!series && !!known[0]?.isSame(date) && sameValues(daysOf(series), known);
    return { series: series ?? old, successor, isAsKnown, known };
  }

  private refuse(): never {
    void this.sync().syncFull();
    throw new Error('Another device has changed the days of the series');
  }
}
