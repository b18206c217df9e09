import { type ProgressionId, WorkoutDifficultyRating } from '@app/core/enumerations';

export const sortOptions = [
  'progression-asc',
  'progression-desc',
  'name-asc',
  'name-desc',
  'duration-asc',
  'duration-desc',
  'intensity-asc',
  'intensity-desc',
  'tss-asc',
  'tss-desc',
] as const;
export type SortOption = (typeof sortOptions)[number];
export const defaultSortOption: SortOption = 'progression-asc';

const { Recovery, Achievable, Productive, Stretch, Breakthrough } = WorkoutDifficultyRating;
export const difficultyFilterOptions = [Recovery, Achievable, Productive, Stretch, Breakthrough] as const;

/** "T115" is an hour and a quarter; "TL" stands for less than and "TG" for greater than. */
export const durationFilterOptions = [
  'TL045',
  'T045',
  'T100',
  'T115',
  'T130',
  'T145',
  'T200',
  'T215',
  'T230',
  'TG230',
] as const;

/** The kinds of filter that take several values, each with the type of its values. */
export interface FilterValues {
  selectedProgressionFilterOptions: ProgressionId;
  selectedDifficultyFilterOptions: (typeof difficultyFilterOptions)[number];
  selectedRungmarkFilterOptions: number;
  selectedDurationFilterOptions: (typeof durationFilterOptions)[number];
  selectedIntensityFactorFilterOptions: 'recovery' | 'moderate' | 'hard' | 'intense' | 'insane';
  selectedIntervalFilterOptions: 'burst' | 'short' | 'medium' | 'long';
  selectedWorkoutTypeFilterOptions: number;
  selectedCustomFilterOptions: 'custom' | 'noncustom';
  selectedTeamFilterOptions: number;
}

export type FilterKind = keyof FilterValues;
export type FilterLists = { readonly [Kind in FilterKind]: readonly FilterValues[Kind][] };

/** A workout profile narrows only the zone under which it was ticked. */
export interface ZoneProfile {
  readonly zone: ProgressionId;
  readonly profileId: number;
}

/** One selection of filters. It is never changed: an edit makes a new one. */
export interface WorkoutFilters extends FilterLists {
  readonly selectedProfileFilterOptions: readonly ZoneProfile[];
  readonly selectedInstructionFilterOption: boolean;
  readonly selectedSortOption: SortOption;
}

export const NO_FILTERS: WorkoutFilters = {
  selectedProgressionFilterOptions: [],
  selectedProfileFilterOptions: [],
  selectedDifficultyFilterOptions: [],
  selectedRungmarkFilterOptions: [],
  selectedDurationFilterOptions: [],
  selectedIntensityFactorFilterOptions: [],
  selectedIntervalFilterOptions: [],
  selectedWorkoutTypeFilterOptions: [],
  selectedCustomFilterOptions: [],
  selectedTeamFilterOptions: [],
  selectedInstructionFilterOption: false,
  selectedSortOption: defaultSortOption,
};

export function countSelected({
  selectedSortOption: _sort,
  selectedInstructionFilterOption,
  ...lists
}: WorkoutFilters): number {
  return Object.values(lists).reduce((sum, { length }) => sum + length, selectedInstructionFilterOption ? 1 : 0);
}
