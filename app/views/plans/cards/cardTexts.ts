import type { Duration } from '@app/core/dates/DateTime';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { numberFormat } from '@app/core/translation/numberFormat';
import { tStr } from '@app/core/translation/tStr';
import type { DurationRange } from '@app/domain/plans/custom/SchedulingBlock';

function hoursAndMinutes(duration: Duration): string {
  const [hours, minutes] = [duration.hours(), duration.minutes()];
  const parts = [hours > 0 && `${hours} ${hours === 1 ? 'hr' : 'hrs'}`, minutes > 0 && `${minutes} min`];
  return parts.filter(Boolean).join(' ') || '0 min';
}

/** "1 hr 30 min". Days and seconds are not shown. */
export function formatDurationDisplay(duration: Duration): string {
  return tStr({ id: '{formattedDuration}', values: { formattedDuration: hoursAndMinutes(duration) } });
}

/** "45 min - 1 hr 30 min", or one figure where both ends read the same. */
export function formatDurationRangeDisplay({ min, max }: DurationRange): string {
  const formattedMinDuration = hoursAndMinutes(min);
  const formattedMaxDuration = hoursAndMinutes(max);
  const from = tStr({ id: '{formattedMinDuration}', values: { formattedMinDuration } });
  if (formattedMinDuration === formattedMaxDuration) return from;
  return `${from} - ${tStr({ id: '{formattedMaxDuration}', values: { formattedMaxDuration } })}`;
}

interface DistanceTexts {
  readonly min: string;
  readonly max: string;
  readonly uom: 'm' | 'km';
}

/** A range of metres: "800m" or "0.8-1.5km". It is empty without a minimum. */
export function formatDistances(min: number, max: number, asText?: true, uom?: DistanceTexts['uom']): string;
/** Its two ends and their unit. An end of 0 has no text. */
export function formatDistances(min: number, max: number, asText: false, uom?: DistanceTexts['uom']): DistanceTexts;
export function formatDistances(
  min: number,
  max: number,
  asText = true,
  uom = Math.max(min, max) >= 1000 ? 'km' : 'm',
) {
  const kilometres = numberFormat(activeLanguage().locale, { minimumFractionDigits: 1, maximumFractionDigits: 2 });
  const format = (metres: number) => (uom === 'm' ? String(metres) : kilometres.format(metres / 1000));
  const [from, to] = [min, max].map((metres) => (metres > 0 ? format(metres) : ''));
  if (!asText) return { min: from, max: to, uom };
  return from && `${min !== max && to ? `${from}-${to}` : from}${uom}`;
}
