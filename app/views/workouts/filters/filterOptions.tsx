/*
 * Turns the values of filters and sorts into labelled options for the controls. Duration and
 * difficulty take their values from the query module, zones come from the caller, and the
 * remaining kinds are listed or counted up here. The values keep the types that the query expects,
 * so an option can be put into the filters as it is. Labels are made inside functions, so tStr
 * runs when a control asks for them and not when the module loads.
 */
import type { ProgressionId } from '@app/core/enumerations';
import { HIGHEST_RUNGMARK } from '@app/core/training/levels';
import { TEST_WORKOUT_TYPE_ID, WARMUP_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { tStr } from '@app/core/translation/tStr';
import { DifficultyIcon, getDifficultyNameFromRating } from '@app/widgets/levels/DifficultyLevel';
import { ZoneMark } from '@app/widgets/levels/ProgressionInfo';
import { getProgressionNameFromId } from '@app/widgets/levels/zones';
import type { ReactNode } from 'react';
import {
  difficultyFilterOptions,
  durationFilterOptions,
  type FilterKind,
  type FilterValues,
  type SortOption,
} from '../query/workoutFilters';

/**
 * Kind fixes the type of the value, so the options of one filter cannot be passed to the control
 * of another by mistake.
 */
export interface FilterOption<Kind extends FilterKind> {
  readonly value: FilterValues[Kind];
  readonly label: string;
  /**
   * Set where the visible label would be read out badly, as with durations. The other builders
   * leave it out.
   */
  readonly spokenLabel?: string;
  /** The symbol that stands for the value on the cards. */
  readonly mark?: ReactNode;
}

/**
 * The Record type demands a label for each SortOption, so a new sort does not compile until it has
 * one here.
 */
const SORT_LABELS: Record<SortOption, () => string> = {
  'progression-asc': () => tStr('Lowest Ridegrade'),
  'progression-desc': () => tStr('Highest Ridegrade'),
  'name-asc': () => tStr('Name A–Z'),
  'name-desc': () => tStr('Name Z–A'),
  'duration-asc': () => tStr('Shortest Duration'),
  'duration-desc': () => tStr('Longest Duration'),
  'intensity-asc': () => tStr('Lowest Intensity'),
  'intensity-desc': () => tStr('Highest Intensity'),
  'tss-asc': () => tStr('Lowest TSS'),
  'tss-desc': () => tStr('Highest TSS'),
};

export function getSortOptionLabel(option: SortOption): string {
  return SORT_LABELS[option]();
}

/**
 * The two open-ended keys must be handled first, because the last line reads a key by position:
 * one hour digit at index 1, then the minutes. 'T045' gives "0:45" and 'T230' gives "2:30", but
 * 'TL045' would give "L:045".
 */
function getDurationFilterOptionLabel(key: FilterValues['selectedDurationFilterOptions']): string {
  if (key === 'TL045') return tStr('less than 0:45');
  if (key === 'TG230') return tStr('more than 2:30');
  return `${key[1]}:${key.slice(2)}`;
}

/** A screen reader would read "1:15" as a time of day. */
function spokenDuration(label: string): string {
  // "1:15" becomes "1 hour 15 minutes", and "less than 0:45" becomes "less than 0 hours 45
  // minutes". The words around the time stay, and a label without such a time comes back
  // unchanged.
  return label.replace(
    /(\d):(\d\d)/,
    (_, hours: string, minutes: string) =>
      `${hours} ${hours === '1' ? tStr('hour') : tStr('hours')} ${minutes} ${tStr('minutes')}`,
  );
}

export function durationOptions(): FilterOption<'selectedDurationFilterOptions'>[] {
  return durationFilterOptions.map((value) => {
    const label = getDurationFilterOptionLabel(value);
    return { value, label, spokenLabel: spokenDuration(label) };
  });
}

export function zoneOptions(zones: readonly ProgressionId[]): FilterOption<'selectedProgressionFilterOptions'>[] {
  // A zone without a name still gets its row, with an empty label beside its mark.
  return zones.map((value) => ({
    value,
    label: getProgressionNameFromId(value) ?? '',
    mark: <ZoneMark progressionId={value} />,
  }));
}

export function difficultyOptions(): FilterOption<'selectedDifficultyFilterOptions'>[] {
  return difficultyFilterOptions.map((value) => ({
    value,
    label: getDifficultyNameFromRating(value),
    mark: <DifficultyIcon level={value} size={16} />,
  }));
}

export function rungmarkFilterOptions(): FilterOption<'selectedRungmarkFilterOptions'>[] {
  // The index starts at 0, so adding 1 gives the levels from 1 up to and including
  // HIGHEST_RUNGMARK.
  return Array.from({ length: HIGHEST_RUNGMARK }, (_, index) => ({
    value: index + 1,
    label: tStr({ id: 'Level {0,number}', values: { 0: index + 1 } }),
  }));
}

export function workoutTypeFilterOptions(): FilterOption<'selectedWorkoutTypeFilterOptions'>[] {
  return [
    { value: TEST_WORKOUT_TYPE_ID, label: tStr('Test') },
    { value: WARMUP_WORKOUT_TYPE_ID, label: tStr('Warmup') },
  ];
}

/** No control offers this kind of filter or the next one, but the library's query supports both. */
export function intensityFactorOptions(): FilterOption<'selectedIntensityFactorFilterOptions'>[] {
  return [
    { value: 'recovery', label: tStr('Recovery') },
    { value: 'moderate', label: tStr('Moderate') },
    { value: 'hard', label: tStr('Hard') },
    { value: 'intense', label: 'Intense' },
    { value: 'insane', label: 'Insane' },
  ];
}

export function intervalOptions(): FilterOption<'selectedIntervalFilterOptions'>[] {
  return [
    { value: 'burst', label: 'Burst' },
    { value: 'short', label: 'Short' },
    { value: 'medium', label: tStr('Medium') },
    { value: 'long', label: 'Long' },
  ];
}

export function customOptions(): FilterOption<'selectedCustomFilterOptions'>[] {
  return [
    { value: 'custom', label: tStr('Yes') },
    { value: 'noncustom', label: tStr('No') },
  ];
}
