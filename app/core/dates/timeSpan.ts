import { type Duration, durationOf } from './DateTime';

/** The form in which durations are sent to the web service: 36 hours are "01:12:00:00.000". */
export const ApiTimeSpanFormat = 'dd:hh:mm:ss[.]SSS';
export const TIME_OF_DAY_FORMAT = 'HH:mm:ss';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** Sign, days, hours, minutes, seconds. The web service puts a point after the days, the application a colon. */
const TIME_SPAN = /^([+-])?(?:(\d+)(?:\.|:(?=\d+:\d+:)))?(\d+):(\d+)(?::(\d+(?:\.\d+)?))?$/;

export function formatDuration(
  duration: Duration,
  format: typeof ApiTimeSpanFormat | typeof TIME_OF_DAY_FORMAT,
): string {
  const signed = Math.round(duration.asMilliseconds());
  const total = Math.abs(signed);
  const digits = (value: number, length = 2) => String(Math.floor(value)).padStart(length, '0');
  const time = [(total % DAY) / HOUR, (total % HOUR) / MINUTE, (total % MINUTE) / SECOND]
    .map((value) => digits(value))
    .join(':');
  if (format === TIME_OF_DAY_FORMAT) return time;
  return `${signed < 0 ? '-' : ''}${digits(total / DAY)}:${time}.${digits(total % SECOND, 3)}`;
}

/** Reads "[-][d.]hh:mm[:ss[.f]]" and `ApiTimeSpanFormat`. No text is a zero duration; any other text throws. */
export function parseTimeSpan(text: string | null | undefined): Duration {
  if (text === null || text === undefined || text === '') return durationOf(0);
  const match = TIME_SPAN.exec(text);
  if (!match) throw new Error(`"${text}" is not a time span`);
  const [, sign, days = 0, hours, minutes, seconds = 0] = match;
  const total = Number(days) * DAY + Number(hours) * HOUR + Number(minutes) * MINUTE + Number(seconds) * SECOND;
  return durationOf(Math.round(sign === '-' ? -total : total));
}
