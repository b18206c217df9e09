import { makeAutoObservable } from 'mobx';
import { countSelected, NO_FILTERS, type WorkoutFilters } from './workoutFilters';

/** What the rider has asked of the library. The header, the filter controls and the list share it. */
export class WorkoutsFilterService {
  static readonly belongsToRider = true;

  query = '';
  filters = NO_FILTERS;

  constructor() {
    makeAutoObservable(this, {}, { deep: false });
  }

  /** The search text and the sort do not count. */
  get totalSelectedFilterOptions(): number {
    return countSelected(this.filters);
  }

  setQuery(text: string): void {
    this.query = text;
  }

  setFilters(filters: WorkoutFilters): void {
    this.filters = filters;
  }

  reset(): void {
    this.query = '';
    this.filters = NO_FILTERS;
  }
}
