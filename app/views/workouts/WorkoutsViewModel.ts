import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { BannerService } from '@app/components/banners/BannerService';
import { inject } from '@app/core/container/inject';
import { tStr } from '@app/core/translation/tStr';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { workoutFavoriteTable } from '@app/data/tables/workoutTables';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import type { Team } from '@app/domain/teams/Team';
import type { MemberWorkout } from '@app/domain/workouts/MemberWorkoutService';
import { type WorkoutCategory, WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';
import { makeAutoObservable, reaction, runInAction, when } from 'mobx';
import { NO_FILTERS } from './query/workoutFilters';
import { WorkoutsFilterService } from './query/WorkoutsFilterService';
import { WorkoutsListService } from './query/WorkoutsListService';

/** The list reloads this long after the last keystroke or tick. */
export const RELOAD_DELAY = 382;

const defaultFilterView: WorkoutCategory = 'all';

/** Decides what a library screen shows, and when its list is read again. */
export class WorkoutsViewModel {
  isRefreshing = false;

  /** Until the first load ends, the shared list may still hold what another screen or rider left in it. */
  private isReady = false;
  private reloadTimer: ReturnType<typeof setTimeout> | undefined;
  private watchers: (() => void)[] = [];

  constructor(
    private readonly list = inject(WorkoutsListService),
    private readonly filterState = inject(WorkoutsFilterService),
    private readonly navigationState = inject(WorkoutsNavigationStateService),
    private readonly sync = inject(ISyncServiceType),
    private readonly online = inject(MobileOnlineService),
    private readonly changes = inject(EntityChangeManager),
    private readonly banners = inject(BannerService),
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  /** There is nothing to show yet, but there may be soon. A list that has rows keeps them while it reads more. */
  get isLoading(): boolean {
    if (!this.isReady) return true;
    if (this.isChoosingTeam || this.workouts.length > 0) return false;
    const isAwaitingCatalogue = this.selectedWorkoutCategory === 'all' && !this.userDidFilter && this.isSyncing;
    return this.list.isLoading || this.list.isStale || isAwaitingCatalogue;
  }

  get failure(): unknown {
    return this.list.failure;
  }

  get totalAvailableRecords(): number {
    return this.list.totalAvailableRecords;
  }

  /** A workout without a course cannot be ridden. */
  get workouts(): readonly MemberWorkout[] {
    if (!this.isReady) return [];
    return this.list.pagedMemberWorkouts.filter(({ lazyPartialWorkout: workout }) => workout?.coursePoints);
  }

  get teams(): readonly Team[] {
    return this.isReady ? this.list.teams : [];
  }

  get selectedWorkoutCategory(): WorkoutCategory {
    return this.navigationState.selectedWorkoutCategory;
  }

  get selectedTeam(): Team | null {
    return this.navigationState.team;
  }

  get isChoosingTeam(): boolean {
    return this.navigationState.isChoosingTeam;
  }

  get isAllWorkoutsLoaded(): boolean {
    return this.list.isCurrentQueryFullyLoaded || this.isChoosingTeam;
  }

  get isSearchApplied(): boolean {
    return this.filterState.query !== '';
  }

  get areFiltersApplied(): boolean {
    return this.filterState.totalSelectedFilterOptions > 0;
  }

  get userDidFilter(): boolean {
    return this.isSearchApplied || this.areFiltersApplied;
  }

  async init(): Promise<void> {
    const { filterState, navigationState, list } = this;
    // The search text stays: the header loads first, so the rider may have typed it already.
    filterState.setFilters(NO_FILTERS);
    this.watchers = [
      reaction(
        () => [filterState.query, filterState.filters, list.isStale],
        () => this.getWorkoutsDebounced(),
      ),
      reaction(
        () => [navigationState.selectedWorkoutCategory, navigationState.team],
        () => this.getWorkouts(),
      ),
      reaction(
        () => this.sync.isCalendarSyncing,
        (isSyncing) => void (isSyncing || list.refresh()),
      ),
      this.changes.addEntitiesSavedListener(workoutFavoriteTable.tableName, () => {
        if (this.selectedWorkoutCategory === 'favorites') void list.refresh();
      }),
    ];
    await list.getInitialData();
    runInAction(() => (this.isReady = true));
  }

  dispose(): void {
    for (const stop of this.watchers) stop();
    clearTimeout(this.reloadTimer);
    this.setSelectedWorkoutCategory(defaultFilterView);
  }

  getWorkouts(): void {
    this.list.reset();
    if (!this.isChoosingTeam) void this.list.getWorkoutsBatch();
  }

  /** The list calls it at every step near its end. After a failure it reads again only when the rider asks. */
  getNextSetOfWorkouts(): void {
    const { isLoading, isStale, failure } = this.list;
    if (!this.isAllWorkoutsLoaded && !isLoading && !isStale && !failure) void this.list.getWorkoutsBatch();
  }

  retry(): void {
    void this.list.refresh();
  }

  setSelectedWorkoutCategory(category: WorkoutCategory): void {
    this.navigationState.setSelectedWorkoutCategory(category);
    this.navigationState.setSelectedTeam(null);
    this.filterState.setQuery('');
  }

  setSelectedTeam(team: Team): void {
    this.navigationState.setSelectedTeam(team);
  }

  openAllWorkouts(): void {
    this.setSelectedWorkoutCategory('all');
    if (this.areFiltersApplied) this.filterState.reset();
    this.getWorkouts();
  }

  clearFilters(): void {
    this.filterState.reset();
    this.getWorkouts();
  }

  /** Synchronisation waits for a lost connection to come back. The spinner does not: the offline banner says why. */
  async refresh(): Promise<void> {
    runInAction(() => (this.isRefreshing = true));
    const lost = when(() => !this.online.isOnline);
    try {
      const isUpToDate = await Promise.race([this.sync.syncWorkouts(), lost]);
      if (!isUpToDate && this.online.isOnline) {
        this.banners.calendar.show(tStr('Workouts could not be updated. Please try again.'), true);
      }
      await this.list.refresh();
    } finally {
      lost.cancel();
      runInAction(() => (this.isRefreshing = false));
    }
  }

  private get isSyncing(): boolean {
    return this.online.isOnline && this.sync.isFullSyncInProgress;
  }

  private getWorkoutsDebounced(): void {
    clearTimeout(this.reloadTimer);
    if (this.list.isStale) this.reloadTimer = setTimeout(() => this.getWorkouts(), RELOAD_DELAY);
  }
}
