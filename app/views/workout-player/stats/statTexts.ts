/*
 * Turns readings into the texts that figures show. A missing number becomes two dashes, while a
 * missing time counts as zero.
 */
import { secondsAsHours, secondsAsMinutes } from '@app/core/units/clockTexts';

type Stat = number | null | undefined;

const NO_VALUE = '--';
const HOUR = 3600;

/** "4:10" below an hour, "1:02:05" from there on. */
export function formatDuration(seconds: Stat, withHours = false): string {
  // Fractions are dropped before the form is chosen, so 3599.9 seconds still count as less than an
  // hour.
  const whole = Math.floor(seconds ?? 0);
  return withHours || whole >= HOUR ? secondsAsHours(whole) : secondsAsMinutes(whole);
}

export function getIntegerStat(value: Stat): string {
  // NaN and the infinities get the dashes too.
  return typeof value === 'number' && Number.isFinite(value) ? String(Math.round(value)) : NO_VALUE;
}

export function getIntervalDurationStat(seconds: Stat): string {
  return formatDuration(seconds);
}

/** "248 / 250" */
export function getRatioStat(averagePower: Stat, averageTargetPower: Stat): string {
  return `${getIntegerStat(averagePower)} / ${getIntegerStat(averageTargetPower)}`;
}
