import type { DateTime } from '@app/core/dates/DateTime';
import { toStoredDay } from '@app/domain/calendar/calendarDays';

/** The days in whose weeks a plan starts and ends, as stored days. */
export interface PlanDates {
  readonly date: DateTime;
  readonly endDate: DateTime;
}

/** The Monday of the ISO week, whatever day the language begins its weeks with. */
export const adjustToWeekStart = (day: DateTime): DateTime => day.clone().startOf('isoWeek');

const mondayAfter = (day: DateTime, weeks: number) => adjustToWeekStart(day.clone().add(weeks, 'weeks'));

/** The picked day stays as it is, and the other end becomes a Monday. */
export function startingOn(day: DateTime, weeks: number): PlanDates {
  const date = toStoredDay(day);
  return { date, endDate: mondayAfter(date, weeks - 1) };
}

export function endingOn(day: DateTime, weeks: number): PlanDates {
  const endDate = toStoredDay(day);
  return { date: mondayAfter(endDate, 1 - weeks), endDate };
}
