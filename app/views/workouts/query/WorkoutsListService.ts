/*
 * Pages through the current member's workouts in the local database and keeps the list, the total,
 * the teams and the loading state observable for MobX. getInitialData empties the list and reads
 * its first page, getWorkoutsBatch appends the next one, and refresh replaces the pages listed so
 * far. All three go through read, which passes its rows to handleWorkoutResults. The query is held
 * from the first page until reset, so a changed filter makes isStale true but leaves the list
 * alone.
 */
import { inject } from '@app/core/container/inject';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { IDbConnectionType, type SqlRow } from '@app/data/connection/IDbConnection';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import type { Team } from '@app/domain/teams/Team';
import { ITeamMemberServiceType } from '@app/domain/teams/teamServices';
import { IMemberWorkoutServiceType, type MemberWorkout } from '@app/domain/workouts/MemberWorkoutService';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';
import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { compareStructural, makeAutoObservable, runInAction } from 'mobx';
import { type LibraryQuery, workoutsCountSql, workoutSql } from './libraryStatements';
import { WorkoutsFilterService } from './WorkoutsFilterService';

const batchLimit = 100;

/** Reads the rider's library from the local database, a page at a time. No call rejects. */
export class WorkoutsListService {
  static readonly belongsToRider = true;

  pagedMemberWorkouts: readonly MemberWorkout[] = [];
  totalAvailableRecords = 0;
  teams: readonly Team[] = [];
  isLoading = false;
  isCurrentQueryFullyLoaded = false;
  /** Why the last read failed. */
  failure: unknown = null;

  /** The first page fixes the query, so that a later page continues the same list whatever was typed meanwhile. */
  private pagedQuery: LibraryQuery | null = null;
  private offset = 0;
  private readonly listedIds = new Set<number>();
  private readonly reads = new LatestOnly();
  private readonly columns: string;

  constructor(
    private readonly database = inject(IDbConnectionType),
    private readonly members = inject(MemberService),
    private readonly memberWorkouts = inject(IMemberWorkoutServiceType),
    private readonly summaries = inject(IPartialWorkoutServiceType),
    private readonly memberships = inject(ITeamMemberServiceType),
    private readonly filterState = inject(WorkoutsFilterService),
    private readonly navigationState = inject(WorkoutsNavigationStateService),
    private readonly logger = inject(TaggedLogger, 'WorkoutsListService'),
  ) {
    this.columns = summaries.queryBuilder.getColumns('workout');
    // With `deep: false`, MobX tracks the fields by reference. A list must therefore be replaced
    // by a new array, since a push into the old one would notify nobody.
    makeAutoObservable(this, {}, { deep: false });
  }

  /** The list was read for another search or another filter than the current one. */
  get isStale(): boolean {
    // wantedQuery builds a new object when it is evaluated, so the two are compared by content.
    // Without a member and before any read both are null, which is not stale.
    return !compareStructural(this.pagedQuery, this.wantedQuery);
  }

  reset(): void {
    // Goes with the isWanted check in read: an answer still under way must not refill the list
    // that is emptied here.
    this.reads.drop();
    this.pagedQuery = null;
    this.offset = 0;
    this.pagedMemberWorkouts = [];
    this.isLoading = false;
    this.isCurrentQueryFullyLoaded = false;
    this.failure = null;
  }

  async getInitialData(): Promise<void> {
    runInAction(() => (this.teams = []));
    this.reset();
    await Promise.all([this.getTeams(), this.getWorkoutsBatch()]);
  }

  async getWorkoutsBatch(): Promise<void> {
    if (!this.isCurrentQueryFullyLoaded) await this.read(this.offset, batchLimit);
  }

  /** Reads the teams and the pages so far again. The list stays as it is until the answer replaces it. */
  async refresh(): Promise<void> {
    runInAction(() => (this.failure = null));
    // After three pages the offset is 300, so one read of 300 rows from 0 replaces them all and
    // leaves the offset at 300. If the first page failed, the offset is still 0 and the limit
    // falls back to 100. Before any read there is no query, and the teams alone are read.
    await Promise.all([this.getTeams(), this.pagedQuery && this.read(0, Math.max(batchLimit, this.offset))]);
  }

  private get wantedQuery(): LibraryQuery | null {
    const member = this.members.current;
    if (!member) return null;
    return {
      memberId: member.id,
      shouldUseRidegradesV2: member.hasRole(Roles.RidegradesV2EarlyAccess),
      category: this.navigationState.selectedWorkoutCategory,
      teamId: this.navigationState.team?.id ?? null,
      text: this.filterState.query,
      filters: this.filterState.filters,
    };
  }

  private async read(offset: number, limit: number): Promise<void> {
    const query = this.pagedQuery ?? this.wantedQuery;
    if (!query) return;
    // Begun before the first await, and asked again before an answer or a failure touches the
    // state.
    const isWanted = this.reads.begin();
    runInAction(() => {
      this.pagedQuery = query;
      this.isLoading = true;
      this.failure = null;
    });
    try {
      const statements = [workoutsCountSql(query), workoutSql(query, this.columns, limit, offset)];
      // One transaction serves both statements, so that the total and the page describe the same
      // state of the library.
      const [count, page] = await this.database.readTransaction((transaction) =>
        Promise.all(statements.map(({ text, params }) => transaction.readStatement(text, params))),
      );
      if (!isWanted()) return;
      this.handleWorkoutResults(Number(count!.item(0)!.WorkoutCount), [...page!], offset, limit);
    } catch (failure) {
      if (isWanted()) this.fail(failure);
    }
  }

  private handleWorkoutResults(total: number, rows: readonly SqlRow[], offset: number, limit: number): void {
    this.summaries.insertEntitiesFromDB(rows);
    const earlier = offset > 0 ? this.pagedMemberWorkouts : [];
    if (offset === 0) this.listedIds.clear();
    // A workout that synchronisation stores between two pages pushes one that is already listed into the next.
    const unlisted = rows.filter((row) => !this.listedIds.has(Number(row.memberWorkoutId)));
    for (const row of unlisted) this.listedIds.add(Number(row.memberWorkoutId));
    this.pagedMemberWorkouts = [...earlier, ...this.memberWorkouts.insertEntitiesFromDB(unlisted)];
    this.totalAvailableRecords = total;
    // Advances by the limit and not by the rows kept, because OFFSET counts database rows. If one
    // of rows 100 to 199 was already listed, 99 are appended and the next page still starts at
    // 200.
    this.offset = offset + limit;
    // Counts the rows before repeats are dropped, or a single repeat would end the list early.
    // When exactly 100 workouts match, the first page is full, and a second, empty one sets the
    // flag.
    this.isCurrentQueryFullyLoaded = rows.length < limit;
    this.isLoading = false;
  }

  private async getTeams(): Promise<void> {
    try {
      const memberships = await this.memberships.getAll();
      const teams = await this.memberships.teamService.batchGetByIds(memberships.map(({ teamId }) => teamId));
      runInAction(() => (this.teams = teams.toSorted((one, other) => one.id - other.id)));
    } catch (failure) {
      this.fail(failure);
    }
  }

  private fail(failure: unknown): void {
    this.logger.log('Promise rejection in WorkoutsListService query: ', failure);
    // The list, the offset and the query stay, so after a rejected read the next getWorkoutsBatch
    // asks for the same page again.
    this.failure = failure;
    this.isLoading = false;
  }
}
