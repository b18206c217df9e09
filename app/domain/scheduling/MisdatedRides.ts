import { inject } from '@app/core/container/inject';
import { clockCorrection, presentTime } from '@app/core/dates/clock';
import { fromMilliseconds, utcNow } from '@app/core/dates/DateTime';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { IDbConnectionType } from '@app/data/connection/IDbConnection';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { PlannedActivityRepository } from '@app/data/repositories/plainRepositories';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { MemberService } from '../member/MemberService';
import { PlannedActivityMatch } from './PlannedActivityMatch';

/** What is known of a ride's date until the ride has been sent. */
interface Dating {
  /** The clock's correction when the ride began, in milliseconds. */
  readonly correction: number;
  /** The ride began after this time, which the web service had told. In milliseconds. */
  readonly after: number;
  /** The planned activity that the ride was started from. */
  readonly activityId: string | null;
  /** The day for which it was planned, because a match may move it. */
  readonly plannedFor?: string;
  /** The ride was moved, and its planned activity has not followed yet. */
  readonly isPairingDue?: boolean;
}

/** In milliseconds. A smaller error does not move a ride. */
const TOLERANCE = 60_000;

const isAlike = (one: number, other: number) => Math.abs(one - other) < TOLERANCE;

/**
 * When the ride began, in milliseconds. The device's own clock may have been set right, or have gone wrong, since the
 * ride. The correction then says nothing about the ride, so it counts only if it leads to a possible time.
 */
export function startOf(
  { dateTime, duration }: Pick<DbWorkoutRecord, 'dateTime' | 'duration'>,
  { correction, after }: Pick<Dating, 'correction' | 'after'>,
): number {
  const [dated, now] = [dateTime.valueOf(), presentTime()];
  const isPossible = (start: number) => start > after - TOLERANCE && start < now + TOLERANCE;
  const corrected = dated + clockCorrection() - correction;
  // Without a possible time, the ride counts as one that has just ended.
  return [corrected, dated].find(isPossible) ?? Math.max(after, now - duration.asMilliseconds());
}

const isSettled = (ride: DbWorkoutRecord, dating: Dating) =>
  isAlike(dating.correction, clockCorrection()) && isAlike(startOf(ride, dating), ride.dateTime.valueOf());

/**
 * Without a network, a ride is dated by the device's clock, which may be months off. Once the web service has told the
 * time, and before the ride is sent, it moves by the clock's error, and is matched anew.
 */
export class MisdatedRides {
  static readonly singleton = true;
  private readonly turns = new OneAtATime();

  constructor(
    private readonly credentials = inject(ICredentialServiceType),
    private readonly settings = inject(GlobalSettingRepository),
    private readonly rides = inject(WorkoutRecordRepository),
    private readonly connection = inject(IDbConnectionType),
    private readonly members = inject(MemberService),
    private readonly match = inject(PlannedActivityMatch),
    private readonly activities = inject(PlannedActivityRepository),
    private readonly logger = inject(ITaggedLoggerType, 'MisdatedRides'),
  ) {}

  static keyOf(rideId: string): string {
    return `${GlobalSettingKeys.RideDating}-${rideId}`;
  }

  /** To be stored before the ride, so that no ride goes without. */
  async remember(rideId: string, memberId: number, dating: Pick<Dating, 'correction' | 'activityId'>): Promise<void> {
    const lastNews = await this.settings.getKey(memberId, GlobalSettingKeys.ServiceData);
    const activity = dating.activityId ? await this.activities.find(dating.activityId) : null;
    const plannedFor = activity?.date.toISOString();
    await this.settings.save(toRow(rideId, { ...dating, plannedFor, after: Number(lastNews?.updated ?? 0) }));
  }

  /** Moves the rides that are still to be sent. */
  correct(): Promise<void> {
    return this.turns.run(async () => {
      const { memberId } = this.credentials;
      if (memberId === null) return;
      const filter = { memberId, isSynchronized: false, isStable: true, isDeleted: false };
      const unsent = await this.rides.all({ filter });
      if (unsent.length === 0) return;
      // Every answer sets the clock, also a refusal.
      await this.members.setMemberToday().catch(() => undefined);
      for (const ride of unsent) await this.correctOne(ride);
    });
  }

  async isMisdated(ride: DbWorkoutRecord): Promise<boolean> {
    const dating = await this.find(ride.id);
    return !!dating && !isSettled(ride, dating);
  }

  private async correctOne(ride: DbWorkoutRecord): Promise<void> {
    let dating = await this.find(ride.id);
    if (!dating) return;
    if (!isSettled(ride, dating)) dating = await this.move(ride, dating);
    if (!dating.isPairingDue) return;
    if (dating.activityId) await this.match.renew(ride.id, dating.activityId, dating.plannedFor);
    await this.settings.save(toRow(ride.id, { ...dating, isPairingDue: false }));
  }

  /** One transaction, since a ride that was moved twice would be as wrong as before. */
  private async move(ride: DbWorkoutRecord, dating: Dating): Promise<Dating> {
    const { id, dateTime } = ride;
    const moved = { dateTime: fromMilliseconds(startOf(ride, dating)), updated: utcNow() };
    const next = { ...dating, correction: clockCorrection(), isPairingDue: true };
    this.logger.log(`The clock was wrong: ride ${id} moves from ${dateTime.toISOString()} to`, moved.dateTime);
    await this.connection.transaction(async (transaction) => {
      const statements = [
        this.rides.queryBuilder.buildUpdateStatement(moved, { id }),
        this.settings.queryBuilder.buildSaveQuery(toRow(id, next)),
      ];
      for (const { text, params } of statements) await transaction.executeStatement(text, params);
    });
    this.rides.publishEntitiesSaved([{ id, ...moved }], undefined, true);
    return next;
  }

  private async find(rideId: string): Promise<Dating | null> {
    const stored = await this.settings.find(MisdatedRides.keyOf(rideId));
    return stored && JSON.parse(stored.value);
  }
}

const toRow = (rideId: string, dating: Dating) => ({
  id: MisdatedRides.keyOf(rideId),
  value: JSON.stringify(dating),
  updated: utcNow(),
});
