/*
 * Puts intervals into words, as plain power figures and as sentences for a screen reader. The
 * length of the current interval decides both how many intervals are named and which of three
 * sentence forms is used. Watts are derived from fractions of the FTP in one place, so the power
 * text and the spoken phrase give the same figures.
 */
import { tStr } from '@app/core/translation/tStr';
import type { PreviewInterval } from '@app/player/controller/previewIntervals';
import { toAccessibilityDuration } from '../stats/spokenDuration';

// The shorter an interval is, the less is said, so that the words end before it does. In seconds.
const ONLY_ITSELF_UP_TO = 5;
/**
 * Each limit still belongs to its own form: 10 seconds gets the shortest form, 11 the short one,
 * 20 still the short one and 21 the full one.
 */
const SHORTEST_FORM_UP_TO = 10;
const SHORT_FORM_UP_TO = 20;

export const lengthOf = ({ start, end }: PreviewInterval): number => end - start;

/** One figure for a steady target, two for a ramp. */
function wattsOf({ ftpRange: [from, to] }: PreviewInterval, ftp: number): [from: number, to?: number] {
  // Rounds to whole watts: 0.75 of an FTP of 250 is 187.5 and becomes 188.
  const watts = (fraction: number) => Math.round(fraction * ftp);
  return from === to ? [watts(from)] : [watts(from), watts(to)];
}

/** "188W", or "150W to 210W". */
export function intervalPowerText(interval: PreviewInterval, ftp: number, unit: 'W' | ' watts'): string {
  return wattsOf(interval, ftp)
    .map((watts) => watts + unit)
    .join(' to ');
}

/** What is said of the interval at the index and of those after it. Empty where the index names none. */
export function currentAndFutureIntervalAnnouncements(
  intervals: readonly PreviewInterval[],
  index: number,
  ftp: number,
): string[] {
  // An index of -1 or one past the end gives undefined here, which leads to the empty list.
  const current = intervals[index];
  if (!current) return [];
  // Near the end of the course `slice` returns fewer intervals than asked for, so the last one is
  // announced alone.
  const ahead = (count: number) => intervals.slice(index, index + count);
  const length = lengthOf(current);
  // `map` also passes the position. The slice begins at the current interval, so position 0 is the
  // current one.
  if (length <= ONLY_ITSELF_UP_TO) return ahead(1).map(intervalToShortestAnnouncement);
  if (length <= SHORTEST_FORM_UP_TO) return ahead(2).map(intervalToShortestAnnouncement);
  if (length <= SHORT_FORM_UP_TO) return ahead(2).map(intervalToShortAnnouncement);
  return ahead(3).map((interval, position) => intervalToAnnouncement(interval, position, ftp));
}

function intervalToAnnouncement(interval: PreviewInterval, position: number, ftp: number): string {
  return tStr({
    id: '{prefix}: {0}: {1} for {accessibilityDuration}',
    values: {
      prefix: prefixOf(position),
      0: interval.name,
      1: intervalPowerPhrase(interval, ftp),
      accessibilityDuration: toAccessibilityDuration(lengthOf(interval)),
    },
  });
}

/**
 * Seconds are not converted, so a following rest of five minutes is read as "300 seconds".
 */
function intervalToShortAnnouncement(interval: PreviewInterval, position: number): string {
  return tStr({
    id: '{prefix}: {0} for {accessibilityDuration}',
    values: { prefix: prefixOf(position), 0: interval.name, accessibilityDuration: `${lengthOf(interval)} seconds` },
  });
}

function intervalToShortestAnnouncement(interval: PreviewInterval, position: number): string {
  const prefix = position === 0 ? tStr('current') : tStr('next');
  return tStr({
    id: '{prefix} {0} for {accessibilityDuration}',
    values: { prefix, 0: interval.name, accessibilityDuration: `${lengthOf(interval)} seconds` },
  });
}

/**
 * The assertion holds because callers ask for at most three intervals, so the position stays
 * between 0 and 2.
 */
function prefixOf(position: number): string {
  return [tStr('current interval'), tStr('next interval'), tStr('subsequent interval')][position]!;
}

function intervalPowerPhrase(interval: PreviewInterval, ftp: number): string {
  const [from, to] = wattsOf(interval, ftp);
  // Compared with undefined because 0 is a valid end of a ramp: 100 watts down to 0 must still
  // name both figures.
  if (to === undefined) return tStr({ id: '{0} watts', values: { 0: from } });
  return tStr({ id: 'from {0} watts to {1} watts', values: { 0: from, 1: to } });
}
