import { Token } from '@app/core/container/Token';

/** What the header of the workout library needs of the library. Observable. */
export interface IWorkoutSearch {
  readonly query: string;
  readonly totalSelectedFilterOptions: number;
  readonly totalAvailableRecords: number;
  setQuery(text: string): void;
  openFilters(): void;
}

export const IWorkoutSearchType = Token.for<IWorkoutSearch>('WorkoutSearch');
