/*
 * Turns recurrence rules into activity objects and indexes the same objects twice: by day for
 * readers, by recurrence for removal. `expand` first drops what the id had before, then generates,
 * then appends to the list of each day concerned; `remove` walks the recurrence's own list to find
 * the days to touch. Both indexes must hold the same instances, because removal matches by
 * identity. The generating methods store nothing, so calling them alone leaves both indexes as
 * they are.
 */
import { inject } from '@app/core/container/inject';
import { type Occurrence, occurrenceId, occurrencesOf } from '@app/core/dates/recurrence';
import { dayIdOf } from '@app/core/dates/StoredDay';
import { action, computed, makeObservable, observable } from 'mobx';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import type { CalendarRecurrence } from './CalendarRecurrence';
import { readTemplate } from './recurrenceTemplate';

/**
 * The occurrences of the repeating activities: planned activities that exist only in memory. Only
 * `CalendarRecurrenceService` changes them, so there are none until it has loaded.
 */
export class CalendarRecurrenceExpanderService {
  static readonly singleton = true;

  /** By day id, as "2024-06-07". Observable. */
  readonly recurringPlannedActivitiesByDay = observable.map<string, readonly PlannedActivity[]>({}, { deep: false });
  /** By the id of the recurrence, in the order of their dates. */
  readonly recurringPlannedActivitiesById = new Map<string, readonly PlannedActivity[]>();

  constructor(private readonly plannedActivityService = inject.lazy(IPlannedActivityServiceType)) {
    makeObservable(this, { plannedActivities: computed, expand: action, remove: action, clear: action });
  }

  /**
   * Days come in the order in which they first got an occurrence, not by date. A day emptied by
   * `remove` keeps its key, and so its place, until `clear`.
   */
  get plannedActivities(): PlannedActivity[] {
    return [...this.recurringPlannedActivitiesByDay.values()].flat();
  }

  getPlannedActivitiesForDay(dayId: string): readonly PlannedActivity[] {
    return this.recurringPlannedActivitiesByDay.get(dayId) ?? [];
  }

  generatePlannedActivitiesFromRecurringActivity(recurrence: CalendarRecurrence): PlannedActivity[] {
    // A form that holds an occurrence must go on seeing the rule that the occurrence came from.
    const calendarRecurrence = recurrence.clone();
    const template = readTemplate(recurrence.dataTemplate);
    // The template is spread between the owner's fields and the identity fields, so its values win
    // over `memberId` and `creatorId` but cannot replace the id, the date or the link to the
    // series.
    const createNewActivity = ({ date, index }: Occurrence) =>
      this.plannedActivityService().createDomainEntity({
        memberId: recurrence.memberId,
        creatorId: recurrence.creatorId,
        ...template,
        id: occurrenceId(recurrence.id, index),
        date,
        calendarRecurrence,
        recurrenceId: recurrence.id,
        recurrenceIndex: index,
      });
    return occurrencesOf(recurrence).map(createNewActivity);
  }

  generatePlannedActivitiesFromRecurringList(recurrences: readonly CalendarRecurrence[]): PlannedActivity[] {
    return recurrences.flatMap((recurrence) => this.generatePlannedActivitiesFromRecurringActivity(recurrence));
  }

  /** Replaces the occurrences of the recurrence. */
  expand(recurrence: CalendarRecurrence): void {
    this.remove(recurrence.id);
    const occurrences = this.generatePlannedActivitiesFromRecurringActivity(recurrence);
    this.recurringPlannedActivitiesById.set(recurrence.id, occurrences);
    for (const occurrence of occurrences) {
      const dayId = dayIdOf(occurrence.date);
      // The map is not deep, so a push into the stored array would notify no observer; setting a
      // new array does.
      this.recurringPlannedActivitiesByDay.set(dayId, [...this.getPlannedActivitiesForDay(dayId), occurrence]);
    }
  }

  remove(recurrenceId: string): void {
    for (const occurrence of this.recurringPlannedActivitiesById.get(recurrenceId) ?? []) {
      const dayId = dayIdOf(occurrence.date);
      // Other series may share the day, so just this very object leaves its list.
      const others = this.getPlannedActivitiesForDay(dayId).filter((listed) => listed !== occurrence);
      this.recurringPlannedActivitiesByDay.set(dayId, others);
    }
    this.recurringPlannedActivitiesById.delete(recurrenceId);
  }

  clear(): void {
    this.recurringPlannedActivitiesByDay.clear();
    this.recurringPlannedActivitiesById.clear();
  }
}
