import { inject } from '@app/core/container/inject';
import { ACTIVE_RECOVERY_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { PartialWorkoutRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import { rowOf } from '@app/data/tables/DatabaseTable';
import { computed, makeObservable } from 'mobx';
import { emptyAtSignOut } from '../session/MemberCache';
import { type DbPartialWorkout, PartialWorkout, withStoredLevel } from './PartialWorkout';
import { IWorkoutServiceType } from './WorkoutService';

/** The summaries of the workouts on this device. */
export class PartialWorkoutService extends DomainService<PartialWorkout, DbPartialWorkout> {
  static readonly singleton = true;

  constructor(
    repository = inject(PartialWorkoutRepository),
    private readonly workoutService = inject(IWorkoutServiceType),
  ) {
    super(repository);
    makeObservable(this, { recoveryWorkouts: computed });
    emptyAtSignOut(this);
  }

  /** With `queryBuilder`, for callers that read summaries with a query of their own for `insertEntitiesFromDB`. */
  get valueConverter() {
    return this.repository.valueConverter;
  }

  get queryBuilder() {
    return this.repository.queryBuilder;
  }

  get recoveryWorkouts(): PartialWorkout[] {
    return this.entityList.filter(({ isRecovery }) => isRecovery);
  }

  /** All that this device has, also those that no screen has loaded yet. */
  readRecoveryWorkouts(): Promise<PartialWorkout[]> {
    return this.fetchEntities({ filter: { type: ACTIVE_RECOVERY_WORKOUT_TYPE_ID } });
  }

  createDomainEntity(row: DbPartialWorkout): PartialWorkout {
    return new PartialWorkout(row, this.workoutService);
  }

  override updateFromSync(cached: PartialWorkout, source: object): void {
    super.updateFromSync(cached, withStoredLevel(rowOf(source)));
  }
}

export const IPartialWorkoutServiceType = PartialWorkoutService;
