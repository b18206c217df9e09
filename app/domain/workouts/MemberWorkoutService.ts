/*
 * Keeps the links between members and the workouts in their libraries, and finds them by workout.
 * Each link resolves its member, summary and full workout through the services that
 * `MemberWorkoutService` holds. Lookups by property read the cached links, while the fetching
 * methods ask the base class for them.
 */
import { inject } from '@app/core/container/inject';
import { mapify } from '@app/core/tools/collections';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import type { SqlRow } from '@app/data/connection/IDbConnection';
import { MemberWorkoutRepository } from '@app/data/repositories/plainRepositories';
import { lazyEntity } from '@app/data/services/lazyEntity';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { memberWorkoutTable } from '@app/data/tables/workoutTables';
import { computed, makeObservable } from 'mobx';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { observableRow } from '../entities/observableRow';
import type { Member } from '../member/Member';
import { MemberService } from '../member/MemberService';
import type { PartialWorkout } from './PartialWorkout';
import { IPartialWorkoutServiceType } from './PartialWorkoutService';
import type { Workout } from './Workout';
import { IWorkoutServiceType } from './WorkoutService';

type Row = RowOf<typeof memberWorkoutTable>;

/** The link that puts a workout into one member's library. */
export class MemberWorkout extends observableRow(memberWorkoutTable) {
  /**
   * `declare` narrows the type without creating a field, which could overwrite what the base
   * constructor has set.
   */
  declare readonly service: MemberWorkoutService;

  constructor(row: Row, service: MemberWorkoutService) {
    super(row, {}, service);
  }

  get member(): Member | null {
    // Looks only among the cached members and loads nothing, so null can also mean that the member
    // is not cached.
    return this.service.memberService.entities.get(this.memberId) ?? null;
  }

  get lazyPartialWorkout(): PartialWorkout | null {
    return lazyEntity(this.service.partialWorkoutService, this.workoutId);
  }

  get lazyWorkout(): Workout | null {
    return lazyEntity(this.service.workoutService, this.workoutId);
  }
}

export class MemberWorkoutService extends MemberOwnedService<MemberWorkout, Row> {
  constructor(
    repository = inject(MemberWorkoutRepository),
    readonly memberService = inject(MemberService),
    readonly workoutService = inject(IWorkoutServiceType),
    readonly partialWorkoutService = inject(IPartialWorkoutServiceType),
  ) {
    super(repository);
    // As MobX computed values, the map and the list are kept while something observes them, and
    // are worked out again when the links they read change.
    makeObservable(this, { workoutMap: computed, workoutList: computed });
  }

  /** The cached links by workout id. */
  get workoutMap(): ReadonlyMap<number, MemberWorkout> {
    return mapify(this.entityList, ({ workoutId }) => workoutId);
  }

  /** The cached links to inside workouts. A link joins the list when its workout's summary has loaded. */
  get workoutList(): MemberWorkout[] {
    // A summary that is still missing gives undefined, which the filter treats as false.
    return this.entityList.filter(({ lazyPartialWorkout }) => lazyPartialWorkout?.isInside);
  }

  get partialWorkoutList(): MemberWorkout[] {
    return this.workoutList;
  }

  /** Null until `getRampTest` has found it. */
  get rampTest(): MemberWorkout | null {
    return this.findWorkoutById(RAMP_TEST_ID);
  }

  async getRampTest(): Promise<MemberWorkout | null> {
    // The cache is asked first. An empty result becomes null and is not remembered, so the next
    // call fetches again.
    return this.rampTest ?? (await this.fetchMemberWorkouts(RAMP_TEST_ID))[0] ?? null;
  }

  fetchMemberWorkouts(workoutId: number): Promise<MemberWorkout[]> {
    return this.fetchEntities({ filter: { workoutId } });
  }

  findWorkoutById(workoutId: number): MemberWorkout | null {
    // With several links to one workout, the first in the list is returned.
    return this.entityList.find((link) => link.workoutId === workoutId) ?? null;
  }

  /** Also takes rows that are joined with their workout, in which `id` and `memberId` are the workout's. */
  override insertEntitiesFromDB(rows: Iterable<SqlRow>): MemberWorkout[] {
    // The two keys follow the spread so that they replace the row's own. A joined row with `id` 7
    // and `memberWorkoutId` 31 becomes link 31; a plain row has no `memberWorkoutId` and keeps its
    // `id`. The member is chosen the same way.
    return super.insertEntitiesFromDB(
      Array.from(rows, (row) => ({
        ...row,
        id: row.memberWorkoutId ?? row.id ?? null,
        memberId: row.memberWorkoutMemberId ?? row.memberId ?? null,
      })),
    );
  }

  createDomainEntity(row: Row): MemberWorkout {
    // Passes this service along, since the link's getters reach the other services through it.
    return new MemberWorkout(row, this);
  }
}

/**
 * A second name for the class itself, so injecting by either name asks for the same thing.
 */
export const IMemberWorkoutServiceType = MemberWorkoutService;
