import { inject } from '@app/core/container/inject';
import type { ProgressionId } from '@app/core/enumerations';
import { CyclingRungmarksHistoryRepository } from '@app/data/repositories/plainRepositories';
import { lazyEntity } from '@app/data/services/lazyEntity';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { cyclingRungmarksHistoryTable } from '@app/data/tables/levelTables';
import { computed, makeObservable } from 'mobx';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { observableRow } from '../entities/observableRow';
import type { Member } from '../member/Member';
import { MemberService } from '../member/MemberService';
import { IWorkoutRecordServiceType } from '../rides/WorkoutRecordService';
import { IWorkoutServiceType } from '../workouts/WorkoutService';
import { IProgressionServiceType, type Progression } from './ProgressionService';
import { reloadAfterRoleSync } from './reloadAfterRoleSync';

type Row = RowOf<typeof cyclingRungmarksHistoryTable>;

/** What a ride did to the level of one zone. */
export interface RungmarkChange {
  readonly progressionId: ProgressionId;
  readonly fromRungmark: number | null;
  readonly toRungmark: number | null;
}

/** One level that the web service recorded for a zone. If `keepScore` is false, the previous level still applies. */
export class CyclingRungmarksHistory extends observableRow(cyclingRungmarksHistoryTable) {
  declare readonly service: CyclingRungmarksHistoryService;

  constructor(row: Row, service: CyclingRungmarksHistoryService) {
    super(row, {}, service);
  }

  get lazyMember(): Member | null {
    return lazyEntity(this.service.memberService, this.memberId);
  }

  get lazyProgression(): Progression | null {
    return lazyEntity(this.service.progressionService, this.progressionId);
  }
}

/** The history of the member's fitness levels, and the changes that single rides made to them. */
export class CyclingRungmarksHistoryService extends MemberOwnedService<CyclingRungmarksHistory, Row> {
  constructor(
    repository = inject(CyclingRungmarksHistoryRepository),
    readonly memberService = inject(MemberService),
    readonly progressionService = inject(IProgressionServiceType),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly workouts = inject(IWorkoutServiceType),
  ) {
    super(repository);
    makeObservable(this, { revision: computed });
    reloadAfterRoleSync(this);
  }

  /** Another one after every change. The web service writes a ride's levels anew when its survey's answer changes. */
  get revision(): string {
    return `${this.entities.size} ${this.entityList.reduce((last, { updated }) => Math.max(last, updated.valueOf()), 0)}`;
  }

  /** The zone of the ride's workout, else of the workout that was planned for it. Tests have none. */
  async getProgressionIdForWorkoutRecord(workoutRecordId: string): Promise<ProgressionId | null> {
    const ride = await this.rides.get(workoutRecordId);
    if (!ride) return null;
    const workoutId = ride.workoutId || (await ride.loadMatchedActivity())?.workoutId;
    const workout = workoutId ? await this.workouts.get(workoutId) : null;
    return (await workout?.loadLevel())?.progressionId ?? null;
  }

  /** Reads the database, and does not cache what it finds. */
  async findHistoryItem(
    workoutRecordId: string,
    progressionId?: ProgressionId,
  ): Promise<CyclingRungmarksHistory | null> {
    const [item] = await this.fetchDomain({ filter: { workoutRecordId, ...(progressionId && { progressionId }) } });
    return item ?? null;
  }

  /** The last level that was kept in the event's zone before it, leaving out the event's own ride. */
  getPreviousProgression({ date, progressionId, workoutRecordId }: LevelEvent): Promise<Row | null> {
    return this.lastKeptBefore(
      { date, progressionId },
      (row) => !workoutRecordId || row.workoutRecordId !== workoutRecordId,
    );
  }

  /** Like `getPreviousProgression`, but only among the levels that no ride caused. */
  getPreviousProjectedProgression(event: Omit<LevelEvent, 'workoutRecordId'>): Promise<Row | null> {
    return this.lastKeptBefore(event, (row) => row.workoutRecordId === null);
  }

  /** The change in the ride's own zone. */
  async getProgressionChange(workoutRecordId: string): Promise<RungmarkChange | null> {
    const event = await this.findPrimaryEvent(workoutRecordId);
    return event && this.changeOf(event);
  }

  /** The changes that were recorded for other zones at the same time. They need not name the ride. */
  async getSecondaryProgressionChanges(workoutRecordId: string): Promise<RungmarkChange[] | null> {
    const event = await this.findPrimaryEvent(workoutRecordId);
    if (!event) return null;
    await this.load();
    const others = this.entityList.filter((row) => row.progressionId !== event.progressionId && coincide(row, event));
    return others.length > 0 ? Promise.all(others.map((row) => this.changeOf(row))) : null;
  }

  /** A ramp test records each zone's level, and the new FTP then records it once more. */
  async getRampTestProgressionChanges(workoutRecordId: string): Promise<RungmarkChange[] | null> {
    await this.load();
    const history = this.entityList;
    const events = history.filter((row) => row.workoutRecordId === workoutRecordId);
    if (events.length === 0) return null;
    const earlier = await Promise.all(events.map((event) => this.getPreviousProgression(event)));
    return events.map(({ progressionId, rungmark }) => {
      const isOfZone = (row: Row | null) => row?.progressionId === progressionId;
      const first = events.find(isOfZone)!;
      const later = history.find((row) => row !== first && isOfZone(row) && coincide(row, first));
      return {
        progressionId,
        fromRungmark: earlier.find(isOfZone)?.rungmark ?? rungmark,
        toRungmark: later?.rungmark ?? rungmark,
      };
    });
  }

  createDomainEntity(row: Row): CyclingRungmarksHistory {
    return new CyclingRungmarksHistory(row, this);
  }

  /** With an earlier copy of its data, the web service has older levels, and those count. */
  protected override isNewer(): boolean {
    return false;
  }

  private async findPrimaryEvent(workoutRecordId: string): Promise<CyclingRungmarksHistory | null> {
    const zone = await this.getProgressionIdForWorkoutRecord(workoutRecordId);
    return zone === null ? null : this.findHistoryItem(workoutRecordId, zone);
  }

  private async changeOf(event: Row): Promise<RungmarkChange> {
    const fromRungmark = (await this.getPreviousProgression(event))?.rungmark ?? null;
    return {
      progressionId: event.progressionId,
      fromRungmark,
      toRungmark: event.keepScore ? event.rungmark : fromRungmark,
    };
  }

  private async lastKeptBefore(
    { date, progressionId }: Omit<LevelEvent, 'workoutRecordId'>,
    counts: (row: Row) => boolean,
  ): Promise<Row | null> {
    const kept = await this.getAll({ progressionId, keepScore: true });
    const earlier = kept.filter((row) => row.date.isBefore(date) && counts(row));
    return earlier.sort((one, other) => one.date.diff(other.date)).at(-1) ?? null;
  }
}

type LevelEvent = Pick<Row, 'date' | 'progressionId' | 'workoutRecordId'>;

/** The web service writes the levels that one ride changes within two minutes of each other. */
function coincide(one: Row, other: Row): boolean {
  return Math.abs(one.date.diff(other.date, 'minutes')) <= 1;
}

export const ICyclingRungmarksHistoryServiceType = CyclingRungmarksHistoryService;
