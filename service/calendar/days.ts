import moment from 'moment-timezone';
import type { MemberModel } from '../accounts/MemberModel';
import { DAY } from '../server/input';
import type { ServiceRequest } from '../server/Resource';
import type { Owner } from '../store/Store';

/** A member whose time zone can be looked up. A request is one. */
export type Rider = Pick<ServiceRequest, 'data' | 'memberId' | 'accounts'>;

const zoneOf = ({ data, memberId }: Owner) => data.table<MemberModel>('Member').get(memberId)!.TzdbIdentifier || 'UTC';

/** The instant on the member's clock. */
export const localTime = (owner: Owner, instant: string): moment.Moment => moment.tz(instant, zoneOf(owner));

/** The instant at which a day of the calendar begins for the member. */
export const startOf = (owner: Owner, day: string): string => moment.tz(day.slice(0, 10), zoneOf(owner)).toISOString();

/** The day that the time shows, as the calendar keeps days: at midnight UTC. Such texts sort as the days do. */
export function dayOf(time: moment.Moment): string {
  return time.format('YYYY-MM-DD[T00:00:00.000Z]');
}

export const addDays = (day: string, days: number) =>
  new Date((Math.floor(Date.parse(day) / DAY) + days) * DAY).toISOString();

export const todayOf = (rider: Rider) => dayOf(localTime(rider, new Date().toISOString()));

export const daysBetween = (from: string, to: string) => Math.round((Date.parse(to) - Date.parse(from)) / DAY);

export const mondayOf = (day: string) => dayOf(moment.utc(day).startOf('isoWeek'));
