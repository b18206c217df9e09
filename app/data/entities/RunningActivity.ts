import { observable, runInAction } from 'mobx';
import { entityOf } from '../context/DomainEntity';
import type { runningActivityTable } from '../tables/activityTables';
import type { RowOf } from '../tables/DatabaseTable';
import type { Activity } from './Activity';

export interface RunSample {
  readonly power?: number | null;
}

export interface RunData {
  readonly intervalData: readonly unknown[] | null;
  readonly workoutData: readonly RunSample[] | null;
}

/** The figures that only a run has. */
export class RunningActivity extends entityOf<RowOf<typeof runningActivityTable>>() {
  declare activity?: Activity | null;

  readonly #data = observable.box<RunData | null>(null, { deep: false });

  /** Null until the run's data are loaded. */
  get intervals(): RunData['intervalData'] {
    return this.#data.get()?.intervalData ?? null;
  }

  /** Null until the run's data are loaded. */
  get workoutData(): RunData['workoutData'] {
    return this.#data.get()?.workoutData ?? null;
  }

  loadData(data: RunData): void {
    runInAction(() => this.#data.set(data));
  }
}
