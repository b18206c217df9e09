import { inject } from '@app/core/container/inject';
import { logFailure } from '@app/core/logging/failures';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import { type Grouping, QueryMap } from '@app/data/context/QueryMap';
import { RidegradeRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { ridegradeTable } from '@app/data/tables/levelTables';
import { observable, runInAction } from 'mobx';
import { observableRow } from '../entities/observableRow';

type Row = RowOf<typeof ridegradeTable>;

/** In milliseconds. A list that renders asks for many workouts at once; they are read with one query. */
const DEBOUNCE = 50;

/** A workout's level in one zone. */
export class Ridegrade extends observableRow(ridegradeTable) {}

/** The ratings of the workouts that are being read. The table is large, so it is never loaded as a whole. */
export class RidegradeEntityService extends DomainService<Ridegrade, Row> {
  static readonly singleton = true;

  private readonly allLoads = new BatchedLoads((workoutId) => this.fetchEntities({ filter: { workoutId } }));
  private readonly primaryLoads = new BatchedLoads((workoutId) =>
    this.fetchEntities({ filter: { workoutId, isPrimary: true } }),
  );
  private readonly byWorkout = new QueryMap<Ridegrade, number>(({ workoutId }) => workoutId);
  private readonly primaryByWorkout = new QueryMap<Ridegrade, number>(
    ({ workoutId }) => workoutId,
    ({ isPrimary }) => isPrimary,
  );

  constructor(repository = inject(RidegradeRepository)) {
    super(repository);
  }

  /** A workout's list is complete once `hasLoadedWorkoutId` says so. */
  get workoutIdMap(): Grouping<Ridegrade, number> {
    return this.byWorkout.map;
  }

  get primaryWorkoutIdMap(): Grouping<Ridegrade, number> {
    return this.primaryByWorkout.map;
  }

  hasLoadedWorkoutId(workoutId: number): boolean {
    return this.allLoads.loaded.has(workoutId);
  }

  hasLoadedPrimaryWorkoutId(workoutId: number): boolean {
    return this.primaryLoads.loaded.has(workoutId);
  }

  enqueueRidegradesToLoad(workoutId: number): void {
    this.allLoads.enqueue(workoutId);
  }

  enqueuePrimaryRidegradesToLoad(workoutId: number): void {
    this.primaryLoads.enqueue(workoutId);
  }

  /** Resolves when the workout's primary rating has been read. */
  loadPrimary(workoutId: number): Promise<void> {
    return this.primaryLoads.read(workoutId);
  }

  override async reload(): Promise<void> {}

  createDomainEntity(row: Row): Ridegrade {
    return new Ridegrade(row);
  }

  override setEntity(rating: Ridegrade): Ridegrade {
    const cached = super.setEntity(rating);
    this.file(cached);
    return cached;
  }

  override updateFromSync(cached: Ridegrade, source: object): void {
    super.updateFromSync(cached, source);
    this.file(cached);
  }

  override unsetEntity(id: EntityKey): Ridegrade | null {
    const removed = super.unsetEntity(id);
    if (removed) runInAction(() => this.groupings.forEach((grouping) => grouping.remove(removed)));
    return removed;
  }

  override unloadService(): void {
    super.unloadService();
    runInAction(() =>
      [this.allLoads.loaded, this.primaryLoads.loaded, ...this.groupings].forEach((map) => map.clear()),
    );
  }

  private get groupings() {
    return [this.byWorkout, this.primaryByWorkout];
  }

  private file(rating: Ridegrade): void {
    runInAction(() => this.groupings.forEach((grouping) => grouping.file(rating)));
  }
}

/** Loads the ratings of many workouts together. */
class BatchedLoads {
  /** A map, because readers of an observable map depend on single keys. */
  readonly loaded = observable.map<number, true>();
  private readonly queued = new Set<number>();
  private readonly running = new Set<number>();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly awaited = new Set<number>();
  private nextRead: Promise<void> | null = null;

  constructor(private readonly load: (workoutIds: number[]) => Promise<unknown>) {}

  /** For readers that do not wait: collects ids until none has come for a moment. */
  enqueue(workoutId: number): void {
    if (this.running.has(workoutId)) return;
    this.queued.add(workoutId);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.loadQueued(), DEBOUNCE);
  }

  /** For callers that wait. Those of one turn of the event loop share a query. */
  async read(workoutId: number): Promise<void> {
    if (this.loaded.has(workoutId)) return;
    this.awaited.add(workoutId);
    await (this.nextRead ??= Promise.resolve().then(() => {
      const ids = [...this.awaited];
      this.awaited.clear();
      this.nextRead = null;
      return this.loadAll(ids);
    }));
  }

  private async loadAll(ids: number[]): Promise<void> {
    await this.load(ids);
    runInAction(() => ids.forEach((id) => this.loaded.set(id, true)));
  }

  /** After a failure the ids are neither queued nor loaded, so the next read asks for them again. */
  private async loadQueued(): Promise<void> {
    const ids = [...this.queued];
    this.queued.clear();
    for (const id of ids) this.running.add(id);
    try {
      await this.loadAll(ids);
    } catch (failure) {
      logFailure('Loading the ratings of workouts failed', failure);
    }
    for (const id of ids) this.running.delete(id);
  }
}

export const IRidegradeServiceType = RidegradeEntityService;
