// An open ride is planned without a workout: with a group, or alone.

import { OpenType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { formatClock } from '@app/core/units/clockTexts';
import { ActivityDifficultyRating } from './ActivityDifficultyRating';

/**
 * The value stays in minutes, while the label is made from milliseconds: 90 minutes are passed on
 * as 5,400,000.
 */
export const asDurationOption = (minutes: number) => ({
  value: minutes,
  label: formatClock(minutes * 60_000, 'hh:mm:ss'),
});

/** The lengths that a plan offers for an open ride, in minutes. */
export const durationOptions = [30, 45, 60, 75, 90, 105, 120].map(asDurationOption);
/** An easy ride or an endurance ride may also be this long. */
export const extraDurationOptions = [150, 180, 210, 240, 270, 300].map(asDurationOption);

/**
 * The texts are functions, so a translation is looked up when a goal is asked for and not while
 * the module loads.
 */
const HARD_GOALS = {
  group: () => tStr('Go hard during today’s group ride. Take pulls, keep up on the climbs, and throw in some attacks.'),
  solo: () => tStr('Go hard during today’s ride. Keep your pace high, push up the climbs, get a sweat going.'),
};

/**
 * Partial, because a difficulty may have no goals. The lookup below has to allow for a missing
 * entry.
 */
const GOALS: Partial<Record<ActivityDifficultyRating, typeof HARD_GOALS>> = {
  [ActivityDifficultyRating.EasyRide]: {
    group: () =>
      tStr(
        'Today’s an easy day in your training plan. Keep the power as low as possible and don’t be afraid to let the group go.',
      ),
    solo: () =>
      tStr('Today’s an easy day in your training plan. Stick to an easy route and keep the power as low as possible.'),
  },
  [ActivityDifficultyRating.Endurance]: {
    group: () => tStr('Keep it mellow during today’s group ride. Avoid long pulls and don’t chase down attacks.'),
    solo: () => tStr('Today’s ride is all about endurance. Find a comfortable pace and keep turning the pedals over.'),
  },
  [ActivityDifficultyRating.HardRide]: HARD_GOALS,
  [ActivityDifficultyRating.HardIntervals]: HARD_GOALS,
};

/**
 * Gives an empty string for a ride that is not open and for a difficulty without an entry. An open
 * type other than a group ride gets the solo text, so a new type would too.
 */
export function getOpenRideGoals(openType: OpenType, difficulty: ActivityDifficultyRating): string {
  const goals = GOALS[difficulty];
  if (!goals || openType === OpenType.None) return '';
  return openType === OpenType.GroupRide ? goals.group() : goals.solo();
}

export function getOpenRideTargetTssText(tss: number): string {
  // The number goes in as a named value, so a translation can put it where its own sentence needs
  // it.
  return tStr({ id: 'To keep your training on track, aim for {tss} TSS.', values: { tss } });
}
