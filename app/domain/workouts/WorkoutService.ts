/*
 * Turns stored rows into whole workouts and keeps them up to date. It passes itself to each
 * workout, which reaches the member, the translations and the ratings through the public fields
 * here instead of injecting them.
 */
import { inject } from '@app/core/container/inject';
import { WorkoutTranslationRepository } from '@app/data/repositories/plainRepositories';
import { WorkoutRepository } from '@app/data/repositories/WorkoutRepository';
import { DomainService } from '@app/data/services/DomainService';
import { rowOf } from '@app/data/tables/DatabaseTable';
import { reloadAfterRoleSync } from '../levels/reloadAfterRoleSync';
import { MemberService } from '../member/MemberService';
import { withStoredLevel } from './PartialWorkout';
import { IRidegradeServiceType } from './RidegradeEntityService';
import { type DbWorkout, Workout } from './Workout';

/** The whole workouts that have been asked for. The catalogue is shared by all riders on the device. */
export class WorkoutService extends DomainService<Workout, DbWorkout> {
  static readonly singleton = true;

  constructor(
    repository = inject(WorkoutRepository),
    readonly memberService = inject(MemberService),
    readonly translationRepository = inject(WorkoutTranslationRepository),
    readonly ridegradeService = inject(IRidegradeServiceType),
  ) {
    super(repository);
    // Comes after `super`, since `this` does not exist before that call.
    reloadAfterRoleSync(this);
  }

  createDomainEntity(row: DbWorkout): Workout {
    return new Workout(row, this);
  }

  override updateFromSync(cached: Workout, source: object): void {
    // `withStoredLevel` works on the row that `rowOf` makes, and the inherited update must receive
    // that result, not the raw source.
    super.updateFromSync(cached, withStoredLevel(rowOf(source)));
  }
}

export const IWorkoutServiceType = WorkoutService;
