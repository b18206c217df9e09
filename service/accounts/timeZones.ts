/*
 * Offers the time zones a rider can choose from, ordered from the furthest behind UTC to the
 * furthest ahead, and looks up the zone of a member.
 */
import type { Resource } from '../server/Resource';
import type { Owner } from '../store/Store';
import type { MemberModel } from './MemberModel';

interface TimeZone {
  readonly DisplayName: string;
  readonly TzdbIdentifier: string;
}

/** As "UTC+05:30". */
function offsetOf(timeZone: string): string {
  // Formats the present moment, so a zone with summer time changes its offset, and its place in
  // the list, during the year.
  const parts = new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' }).formatToParts();
  const name = parts.find(({ type }) => type === 'timeZoneName')!.value.replace('GMT', 'UTC');
  return name === 'UTC' ? 'UTC+00:00' : name;
}

const minutesOf = ({ DisplayName }: TimeZone) => {
  // "UTC-03:30" gives -1 * (3 * 60 + 30) = -210.
  const [, sign, hours, minutes] = /UTC([+-])(\d+):(\d+)/.exec(DisplayName)!;
  return Number(`${sign}1`) * (Number(hours) * 60 + Number(minutes));
};

function listTimeZones(): TimeZone[] {
  // The set keeps UTC single where the runtime lists it too.
  const names = new Set(['UTC', ...Intl.supportedValuesOf('timeZone')]);
  return [...names]
    .map((name) => ({ DisplayName: `(${offsetOf(name)}) ${name.replaceAll('_', ' ')}`, TzdbIdentifier: name }))
    .sort((a, b) => minutesOf(a) - minutesOf(b));
}

export const timeZones: Resource = { path: 'v1/timezones', get: () => ({ body: listTimeZones() }) };

export const zoneOf = ({ data, memberId }: Owner): string =>
  data.table<MemberModel>('Member').get(memberId)!.TzdbIdentifier || 'UTC';
