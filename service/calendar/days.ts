import moment from 'moment-timezone';
import { DAY } from '../server/input';
import type { ServiceRequest } from '../server/Resource';

/** A member whose time zone can be looked up. A request is one. */
export type Rider = Pick<ServiceRequest, 'data' | 'memberId' | 'accounts'>;

/** The instant on the member's clock. */
export function localTime({ accounts, memberId }: Rider, instant: string): moment.Moment {
  return moment.tz(instant, accounts.members.get(memberId)!.TzdbIdentifier || 'UTC');
}

/** The day that the time shows, as the calendar keeps days: at midnight UTC. Such texts sort as the days do. */
export function dayOf(time: moment.Moment): string {
  return time.format('YYYY-MM-DD[T00:00:00.000Z]');
}

export const addDays = (day: string, days: number) =>
  new Date((Math.floor(Date.parse(day) / DAY) + days) * DAY).toISOString();

export const todayOf = (rider: Rider) => dayOf(localTime(rider, new Date().toISOString()));

export const daysBetween = (from: string, to: string) => Math.round((Date.parse(to) - Date.parse(from)) / DAY);

export const mondayOf = (day: string) => dayOf(moment.utc(day).startOf('isoWeek'));
