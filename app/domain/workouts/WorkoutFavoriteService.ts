import { inject } from '@app/core/container/inject';
import { fromMilliseconds, utcNow } from '@app/core/dates/DateTime';
import { WorkoutFavoriteRepository } from '@app/data/repositories/plainRepositories';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { workoutFavoriteTable } from '@app/data/tables/workoutTables';
import { LatestChoices, stampAfter } from '../entities/LatestChoices';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { observableRow } from '../entities/observableRow';

type Row = RowOf<typeof workoutFavoriteTable>;

/** Whether the member has marked a workout as a favourite. `id` is the workout's. */
export class WorkoutFavorite extends observableRow(workoutFavoriteTable) {}

export class WorkoutFavoriteService extends MemberOwnedService<WorkoutFavorite, Row> {
  protected override readonly isStampedHere = true;
  private readonly latest = new LatestChoices<boolean>();

  constructor(repository = inject(WorkoutFavoriteRepository)) {
    super(repository);
  }

  /**
   * A row that is created here is no choice of the rider's. It is stamped 1970, so synchronisation does not send it and
   * a choice made on another device replaces it.
   */
  async getOrCreate(workoutId: number): Promise<WorkoutFavorite | null> {
    const { memberId } = this;
    if (memberId === null) return null;
    const unchosen = { value: false, isSynchronized: false, updated: fromMilliseconds(0) };
    await this.repository.findOrCreate({ id: workoutId, memberId }, unchosen, this._identifier);
    return this.get(workoutId);
  }

  /** Answers from the cache alone. */
  async isFavorite(workoutId: number): Promise<boolean> {
    return this.isChosen(workoutId);
  }

  /** The same for screens. Observable. */
  isChosen(workoutId: number): boolean {
    return (this.latest.find(this.memberId, workoutId) ?? this.entities.get(workoutId))?.value ?? false;
  }

  async updateWorkoutFavorite(workoutId: number, value: boolean): Promise<void> {
    const { memberId } = this;
    if (memberId === null) return;
    const time = utcNow();
    await this.latest.store(memberId, workoutId, value, async () => {
      const updated = stampAfter(await this.get(workoutId), time);
      const choice = { id: workoutId, memberId, value, isSynchronized: false, updated };
      await this.addOrUpdateEntity(new WorkoutFavorite(choice));
    });
  }

  createDomainEntity(row: Row): WorkoutFavorite {
    return new WorkoutFavorite(row);
  }
}
