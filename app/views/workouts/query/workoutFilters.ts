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
  zones: ProgressionId;
  difficulties: (typeof difficultyFilterOptions)[number];
  rungmarks: number;
  durations: (typeof durationFilterOptions)[number];
  intensityFactors: 'recovery' | 'moderate' | 'hard' | 'intense' | 'insane';
  intervals: 'burst' | 'short' | 'medium' | 'long';
  workoutTypes: number;
  custom: 'custom' | 'noncustom';
  teams: number;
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
  readonly profiles: readonly ZoneProfile[];
  readonly instructionsOnly: boolean;
  readonly sort: SortOption;
}

export const NO_FILTERS: WorkoutFilters = {
  zones: [],
  profiles: [],
  difficulties: [],
  rungmarks: [],
  durations: [],
  intensityFactors: [],
  intervals: [],
  workoutTypes: [],
  custom: [],
  teams: [],
  instructionsOnly: false,
  sort: defaultSortOption,
};

export function countSelected({ sort: _sort, instructionsOnly, ...lists }: WorkoutFilters): number {
  return Object.values(lists).reduce((sum, { length }) => sum + length, instructionsOnly ? 1 : 0);
}
