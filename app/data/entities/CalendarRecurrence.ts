/*
 * A calendar recurrence's stored fields as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { DbCalendarRecurrence } from '../tables/calendarRecurrenceTable';

export class CalendarRecurrence extends entityOf<DbCalendarRecurrence>() {}
