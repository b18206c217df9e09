import { tStr } from '@app/core/translation/tStr';

/** "1 hour 5 minutes 7 seconds". It names the units that the clock shows, so seven seconds are "0 minutes 7 seconds". */
export function toAccessibilityDuration(duration: number): string {
  const total = Math.floor(duration);
  const [hours, minutes, seconds] = [Math.floor(total / 3600), Math.floor(total / 60) % 60, total % 60];
  return [
    ...(hours > 0 ? [hours, hours === 1 ? tStr('hour') : tStr('hours')] : []),
    minutes,
    minutes === 1 ? tStr('minute') : tStr('minutes'),
    seconds,
    seconds === 1 ? tStr('second') : tStr('seconds'),
  ].join(' ');
}
