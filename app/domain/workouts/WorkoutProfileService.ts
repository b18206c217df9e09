/*
 * Caches the workout profiles and groups them by zone for the workouts at hand. The grouping joins
 * two caches, the profiles here and the summaries in the partial workout service, and is
 * recomputed when either changes under an observer.
 */
import { inject } from '@app/core/container/inject';
import type { ProgressionId } from '@app/core/enumerations';
import { WorkoutProfileRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { workoutProfileTable } from '@app/data/tables/workoutTables';
import { computed, makeObservable } from 'mobx';
import { observableRow } from '../entities/observableRow';
import { IPartialWorkoutServiceType } from './PartialWorkoutService';

type Row = RowOf<typeof workoutProfileTable>;

/** A named shape of workout, such as over-unders. */
export class WorkoutProfile extends observableRow(workoutProfileTable) {}

export class WorkoutProfileService extends DomainService<WorkoutProfile, Row> {
  static readonly singleton = true;

  constructor(
    repository = inject(WorkoutProfileRepository),
    private readonly partialWorkoutService = inject(IPartialWorkoutServiceType),
  ) {
    super(repository);
    makeObservable(this, { workoutProfilesByProgression: computed });
  }

  /** For each zone, the profiles that its cached inside workouts use. */
  get workoutProfilesByProgression(): ReadonlyMap<ProgressionId, readonly WorkoutProfile[]> {
    const byZone = new Map<ProgressionId, WorkoutProfile[]>();
    for (const workout of this.partialWorkoutService.entityList) {
      // Gives false or undefined when the workout is not inside, has no profile, or names one that
      // is not in the cache. Such workouts are skipped, as are those without a zone.
      const profile = workout.isInside && workout.profileId !== null && this.entities.get(workout.profileId);
      if (!profile || workout.progressionId === null) continue;
      const profiles = byZone.get(workout.progressionId) ?? [];
      // Two Tempo workouts with profile 1 add it once. Profiles stand in the order in which the
      // workouts first name them.
      if (!profiles.includes(profile)) byZone.set(workout.progressionId, [...profiles, profile]);
    }
    return byZone;
  }

  createDomainEntity(row: Row): WorkoutProfile {
    return new WorkoutProfile(row);
  }
}

export const IWorkoutProfileServiceType = WorkoutProfileService;
