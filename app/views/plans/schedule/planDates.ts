import { type StoredDay, getStartOfWeek } from '@app/core/dates/StoredDay';

/** The days in whose weeks a plan starts and ends. */
export interface PlanDates {
  readonly date: StoredDay;
  readonly endDate: StoredDay;
}

const mondayAfter = (day: StoredDay, weeks: number) => getStartOfWeek(day.clone().add(weeks, 'weeks'));

/** The picked day stays as it is, and the other end becomes a Monday. */
export function startingOn(date: StoredDay, weeks: number): PlanDates {
  return { date, endDate: mondayAfter(date, weeks - 1) };
}

export function endingOn(endDate: StoredDay, weeks: number): PlanDates {
  return { date: mondayAfter(endDate, 1 - weeks), endDate };
}
