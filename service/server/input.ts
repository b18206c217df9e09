import { parseTimeSpan } from '@app/core/dates/timeSpan';
import type { Table } from '../store/Table';
import { capitalise } from './keyCase';
import { Refusal, type ServiceRequest } from './Resource';

/** Gives the value in the form in which it is kept, or refuses the request with 400. `name` is for the message. */
export type Reader<Value> = (value: unknown, name?: string) => Value;

export const DAY = 86_400_000;

export function refuse(name: string | undefined, expected: string): never {
  throw new Refusal(400, `${name ?? 'The body'} must be ${expected}`);
}

export const flag: Reader<boolean> = (value, name) =>
  typeof value === 'boolean' ? value : refuse(name, 'true or false');

export function number(least: number, most: number): Reader<number> {
  return (value, name) =>
    typeof value === 'number' && value >= least && value <= most
      ? value
      : refuse(name, `a number from ${least} to ${most}`);
}

export function integer(least = 0, most = 2 ** 31 - 1): Reader<number> {
  const inRange = number(least, most);
  return (value, name) => (Number.isInteger(value) ? inRange(value, name) : refuse(name, 'a whole number'));
}

/** For paths and queries, where every value is a text. */
export const integerText: Reader<number> = (value, name) =>
  typeof value === 'string' && /^\d{1,9}$/.test(value) ? Number(value) : refuse(name, 'a whole number');

export function text(longest = 200): Reader<string> {
  return (value, name) =>
    typeof value === 'string' && value.length <= longest
      ? value
      : refuse(name, `a text of at most ${longest} characters`);
}

export function matching(pattern: RegExp, expected: string): Reader<string> {
  return (value, name) => (typeof value === 'string' && pattern.test(value) ? value : refuse(name, expected));
}

/** Devices make file names of ids, and lists of them with commas. */
export const textId = matching(/^[a-z\d-]{1,64}$/i, 'an id of letters, digits and hyphens');

const TIME = /^\d{4}-\d\d-\d\d(T\d\d:\d\d(:\d\d(\.\d+)?)?(?<zone>Z|[+-]\d\d:\d\d)?)?$/;
const EARLIEST = Date.UTC(1890, 0, 1);

/** In milliseconds. A time without a zone is UTC. */
export const instant: Reader<number> = (value, name) => {
  const [whole, clock, , , zone] = (typeof value === 'string' && TIME.exec(value)) || [];
  const milliseconds = whole ? Date.parse(clock && !zone ? `${whole}Z` : whole) : NaN;
  return milliseconds >= EARLIEST ? milliseconds : refuse(name, 'a plausible date and time');
};

/** A time that lies at most `daysAhead` in the future. */
export function time(daysAhead: number): Reader<string> {
  return (value, name) => {
    const milliseconds = instant(value, name);
    if (milliseconds <= Date.now() + daysAhead * DAY) return new Date(milliseconds).toISOString();
    return refuse(name, 'a plausible date and time');
  };
}

/** When something was done. A time in the future comes from a device whose clock is ahead, and counts as now. */
export const stamp: Reader<string> = (value, name) =>
  new Date(Math.min(instant(value, name), Date.now())).toISOString();
export const calendarTime = time(20 * 365);

/** A duration in either of its written forms, as whole seconds. A device's mark for "none" is just below zero. */
export function seconds(longestInDays: number): Reader<number> {
  return (value, name) => {
    let length = NaN;
    try {
      if (typeof value === 'string') length = Math.round(parseTimeSpan(value).asSeconds()) + 0;
    } catch {
      // The text is refused below.
    }
    return length >= 0 && length * 1000 <= longestInDays * DAY ? length : refuse(name, 'a plausible duration');
  };
}

/** Whatever JSON holds, where the web service only keeps it for the devices. */
export function anyValue(longest: number): Reader<unknown> {
  return (value = null, name) =>
    JSON.stringify(value).length <= longest ? value : refuse(name, `shorter than ${longest} characters`);
}

/** The same where devices read fields of the value. */
export function anyObject(longest: number): Reader<unknown> {
  return (value, name) => (isObject(value) ? anyValue(longest)(value, name) : refuse(name, 'a JSON object'));
}

/** A missing or null value gives the fallback. */
export function or<Value, const Fallback>(read: Reader<Value>, fallback: Fallback): Reader<Value | Fallback> {
  return (value, name) => (value === undefined || value === null ? fallback : read(value, name));
}

export const orNull = <Value>(read: Reader<Value>) => or(read, null);

export function list<Value>(read: Reader<Value>, longest: number): Reader<Value[]> {
  return (value, name) =>
    Array.isArray(value) && value.length <= longest
      ? value.map((element) => read(element, name))
      : refuse(name, `a list of at most ${longest} values`);
}

type Fields = Readonly<Record<string, Reader<unknown>>>;
export type Read<Shape extends Fields> = { -readonly [Key in keyof Shape]: ReturnType<Shape[Key]> };

type Stamped = 'creatorId' | 'isSynchronized' | 'memberId' | 'updated';

/** A reader for each column that devices send of a row. Its owner and stamp are for the web service to tell. */
export type ReadersOf<Row> = Readonly<Record<Exclude<keyof Row, Stamped>, Reader<unknown>>>;

/** An object with the given fields, whose names may also begin with a capital. Other fields are left out. */
export function record<Shape extends Fields>(shape: Shape): Reader<Read<Shape>> {
  return readFields(shape, true) as Reader<Read<Shape>>;
}

/** As `record`, but a field that is missing stays missing. */
export function changesOf<Shape extends Fields>(shape: Shape): Reader<Partial<Read<Shape>>> {
  return readFields(shape, false) as Reader<Partial<Read<Shape>>>;
}

function readFields(shape: Fields, readsMissing: boolean): Reader<Record<string, unknown>> {
  const fields = Object.entries(shape).map(([key, read]) => ({ key, capitalised: capitalise(key), read }));
  return (value, name) => {
    if (!isObject(value)) return refuse(name, 'a JSON object');
    const result: Record<string, unknown> = {};
    for (const { key, capitalised, read } of fields) {
      const given = key in value ? value[key] : value[capitalised];
      if (given !== undefined || readsMissing) result[key] = read(given, key);
    }
    return result;
  };
}

const readOwner = record({ memberId: orNull(integer()) });

/** The body of a request that stores a row. It is refused when it names another member as the row's owner. */
export function readOwnRow<Fields>({ body, memberId }: ServiceRequest, read: Reader<Fields>): Fields {
  const owner = readOwner(body).memberId;
  if (owner && owner !== memberId) throw new Refusal(403, 'The row belongs to another member');
  return read(body);
}

export const isObject = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const readNames = record({ changedFields: orNull(list(text(), 100)) });

/**
 * The row that a request stores. A device sends it whole, as it knew it. Where it names the fields that its rider has
 * changed, the others stay as they are stored: another device may have changed those since.
 */
export function readEditedRow<Fields extends { readonly id: string }>(
  request: ServiceRequest,
  read: Reader<Fields>,
  rows: Pick<Table<Fields>, 'get'>,
): Fields {
  const sent = readOwnRow(request, read);
  const { changedFields } = readNames(request.body);
  const stored = changedFields && rows.get(sent.id);
  if (!stored) return sent;
  const isChanged = ([field]: [string, unknown]) =>
    changedFields.some((name) => capitalise(name) === capitalise(field));
  return { ...stored, ...Object.fromEntries(Object.entries(sent).filter(isChanged)) };
}
