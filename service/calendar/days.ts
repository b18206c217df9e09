import moment from 'moment-timezone';
import { zoneOf } from '../accounts/timeZones';
import { calendarTime, DAY, type Reader } from '../server/input';
import type { ServiceRequest } from '../server/Resource';
import type { Owner } from '../store/Store';

/** An owner of rows, with the accounts of the web service. A request is one. */
export type Rider = Pick<ServiceRequest, 'data' | 'memberId' | 'accounts'>;

/** The instant on the member's clock. */
export const localTime = (owner: Owner, instant: string): moment.Moment => moment.tz(instant, zoneOf(owner));

/** The day that the time shows, as the calendar keeps days: at midnight UTC. Such texts sort as the days do. */
export function dayOf(time: moment.Moment): string {
  return time.format('YYYY-MM-DD[T00:00:00.000Z]');
}

export const addDays = (day: string, days: number) =>
  new Date((Math.floor(Date.parse(day) / DAY) + days) * DAY).toISOString();

export const todayOf = (rider: Rider) => dayOf(localTime(rider, new Date().toISOString()));

export const daysBetween = (from: string, to: string) => Math.round((Date.parse(to) - Date.parse(from)) / DAY);

export const mondayOf = (day: string) => dayOf(moment.utc(day).startOf('isoWeek'));

/** The day that a time shows as it is written, whatever its zone, at midnight UTC. */
export const writtenDay: Reader<string> = (value, name) => {
  calendarTime(value, name);
  return calendarTime(String(value).slice(0, 10), name);
};

/** The day that a parameter of the request's query names. */
export const dayIn = ({ query }: ServiceRequest, name: string) => writtenDay(query.get(name), name);
