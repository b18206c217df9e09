import type { DateTime } from '@app/core/dates/DateTime';
import { getStartOfWeek, toStoredDay } from '@app/domain/calendar/calendarDays';

/** The days in whose weeks a plan starts and ends, as stored days. */
export interface PlanDates {
  readonly date: DateTime;
  readonly endDate: DateTime;
}

const mondayAfter = (day: DateTime, weeks: number) => getStartOfWeek(day.clone().add(weeks, 'weeks'));

/** The picked day stays as it is, and the other end becomes a Monday. */
export function startingOn(day: DateTime, weeks: number): PlanDates {
  const date = toStoredDay(day);
  return { date, endDate: mondayAfter(date, weeks - 1) };
}

export function endingOn(day: DateTime, weeks: number): PlanDates {
  const endDate = toStoredDay(day);
  return { date: mondayAfter(endDate, 1 - weeks), endDate };
}
