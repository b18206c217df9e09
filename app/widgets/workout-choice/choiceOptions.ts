/*
 * Builds the options for choosing a workout's duration and difficulty, and decides which durations
 * an option covers. The duration values come from the keys of one label table, with ALL_DURATIONS
 * standing for no limit. Finding the option of a given length uses the same matching rule as
 * filtering by an option, so the two agree. The difficulty options are computed from the member's
 * level and the shared bands.
 */
import type { PickerOption } from '@app/components/picker/PickerField';
import { WorkoutDifficultyRating } from '@app/core/enumerations';
import { DIFFICULTY_BANDS } from '@app/core/training/levels';
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';
import { getDifficultyNameFromRating } from '../levels/DifficultyLevel';

export interface DurationOptionType extends PickerOption<number> {
  readonly subLabel?: string;
}

export const ALL_DURATIONS = -1;

const SHORTEST = 30;
const LONGEST = 150;
/**
 * The labels are functions, so they are translated when asked for and not once at import.
 * Object.keys lists whole-number keys in ascending order, so the options run from 30 to 150.
 */
const EXACT_LABELS: Partial<Record<number, () => string>> = {
  30: () => tStr('30 minutes'),
  45: () => tStr('45 minutes'),
  60: () => tStr('60 minutes'),
  75: () => tStr('75 minutes'),
  90: () => tStr('90 minutes'),
  105: () => tStr('105 minutes'),
  120: () => tStr('120 minutes'),
  135: () => tStr('135 minutes'),
  150: () => tStr('150 minutes'),
};
/** In minutes. */
const DURATIONS = Object.keys(EXACT_LABELS).map(Number);
const TOLERANCE = 5;

interface DurationSettings {
  /** Names the first and the last option "30 minutes" and "150 minutes", without "or less" and "+". */
  readonly useExactTimes?: boolean;
}

/**
 * Only exact keys have a label of their own. Any other value, such as -1 or 50, gives "All
 * Durations".
 */
export function getDurationLabelFromValue(value: number, { useExactTimes = false }: DurationSettings = {}): string {
  if (value === SHORTEST && !useExactTimes) return tStr('30 minutes or less');
  if (value === LONGEST && !useExactTimes) return tStr('150+ minutes');
  return EXACT_LABELS[value]?.() ?? tStr('All Durations');
}

export function getDurationOptions(settings?: DurationSettings): DurationOptionType[] {
  return [ALL_DURATIONS, ...DURATIONS].map((value) => ({ value, label: getDurationLabelFromValue(value, settings) }));
}

/**
 * The two end options are open-ended, and those between reach 5 minutes to either side. Option 60
 * takes 55 to 65, while a workout of 52 minutes matches neither 45 nor 60.
 */
export function matchesDuration(minutes: number, option: number): boolean {
  if (option === ALL_DURATIONS) return true;
  if (option === SHORTEST) return minutes <= SHORTEST;
  return option === LONGEST ? minutes >= LONGEST : Math.abs(minutes - option) <= TOLERANCE;
}

/**
 * Gives 60 for 62 minutes, 30 for 20, and ALL_DURATIONS for 52. The check for more than 0 is
 * needed because a length of 0 would otherwise match the shortest option.
 */
export function durationOptionOf(minutes: number): number {
  return (minutes > 0 && DURATIONS.find((option) => matchesDuration(minutes, option))) || ALL_DURATIONS;
}

/** The workout levels that each difficulty means for a member of the given level. */
export function getDifficultyRanges(memberLevel: number) {
  // Each band starts 0.1 above the end of the one before it, and the first starts at level 1, so
  // the bands must be sorted by upTo. If two neighbours had upTo values of 1 and 2, a member at
  // level 4 would get 5.1 to 6 for the second.
  return DIFFICULTY_BANDS.map(({ rating, upTo }, index) => {
    const easier = DIFFICULTY_BANDS[index - 1];
    return { rating, lower: easier ? memberLevel + easier.upTo + 0.1 : 1, upper: memberLevel + upTo };
  });
}

export function getDifficultyOptions(memberLevel: number | null): DurationOptionType[] {
  const option = (value: WorkoutDifficultyRating, subLabel: string) => ({
    value,
    label: getDifficultyNameFromRating(value),
    subLabel: memberLevel === null ? undefined : subLabel,
  });
  const rated = getDifficultyRanges(memberLevel ?? 1).map(({ rating, lower, upper }) => {
    // The written texts are compared, not the numbers, so bounds that differ only by a
    // floating-point remainder still collapse into a single "Level".
    const [from, to] = [writeNumber(lower, 1), writeNumber(upper, 1)];
    return option(rating, from === to ? `Level ${from}` : `Levels ${from} - ${to}`);
  });
  return [option(WorkoutDifficultyRating.Recovery, ' '), ...rated];
}
