import { OnlineService } from '@app/api/OnlineService';
import { isHttpClientError } from '@app/api/transport/failureKinds';
import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { reaction } from 'mobx';
import { PlannedActivityEndpoint } from '../calendar/calendarEndpoints';
import { PlannedActivity } from '../calendar/PlannedActivity';
import { toEntity } from '../calendar/plannedActivityModel';
import { CalendarSchedulingService } from './CalendarSchedulingService';

/** What a ride does to the planned activity that it was started from. */
export interface RideMatch {
  readonly rideId: string;
  readonly activityId: string;
  /** The day to which the activity moves, if it does. */
  readonly date?: string;
  /** The ride was discarded, so the activity is open again. */
  readonly isUndone?: boolean;
}

const KEY = GlobalSettingKeys.UnsentRideMatches;

/**
 * Tells the web service which planned activity a ride belongs to. Otherwise the web service would choose one that is
 * planned for the day of the ride. A match is kept on the device until the web service has it.
 */
export class UnsentRideMatches {
  static readonly singleton = true;
  private readonly writing = new OneAtATime();
  private readonly sending = new OneAtATime();

  constructor(
    private readonly credentials = inject(ICredentialServiceType),
    private readonly settings = inject(GlobalSettingRepository),
    private readonly rides = inject(WorkoutRecordRepository),
    private readonly endpoint = inject(PlannedActivityEndpoint),
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly online = inject(OnlineService),
    private readonly logger = inject(ITaggedLoggerType, 'UnsentRideMatches'),
  ) {
    reaction(
      () => online.isOnline,
      (isOnline) => isOnline && void this.sendSoon(),
    );
  }

  /** Replaces what is still to be sent about the same ride or activity. Resolves when the match is stored. */
  async add(match: RideMatch): Promise<void> {
    const { rideId, activityId } = match;
    await this.change((others) => [
      ...others.filter((other) => other.rideId !== rideId && other.activityId !== activityId),
      match,
    ]);
  }

  /** Drops what is still to be sent about a ride, because the rider has matched it by hand. */
  async forget(rideId: string): Promise<void> {
    await this.change((matches) => matches.filter((match) => match.rideId !== rideId));
  }

  /** Never rejects. What fails is sent with the next synchronisation. */
  async sendSoon(): Promise<void> {
    if (!this.online.isOnline) return;
    await this.send().catch((failure: unknown) => this.logger.log('A match is still to be sent:', String(failure)));
  }

  /** Rejects if a match is still to be sent afterwards. */
  send(): Promise<void> {
    return this.sending.run(async () => {
      let refusal: unknown = null;
      for (const match of await this.change((matches) => matches)) {
        try {
          await this.sendOne(match);
          await this.change((matches) => matches.filter((each) => JSON.stringify(each) !== JSON.stringify(match)));
        } catch (failure) {
          // Without an answer, the others would fail too, and each would keep the synchronisation waiting.
          if (!isHttpClientError(failure)) throw failure;
          refusal ??= failure;
        }
      }
      if (refusal) throw refusal;
    });
  }

  private async sendOne({ rideId, activityId, date, isUndone = false }: RideMatch): Promise<void> {
    const ride = await this.rides.find(rideId);
    if (!isUndone && (!ride || ride.isDeleted)) return;
    const latest = await this.endpoint.getLatest(activityId);
    // The activity may be gone by now, or belong to another ride.
    if (!latest || (latest.WorkoutRecordId ?? rideId) !== rideId) return;
    const workoutRecordId = isUndone ? null : rideId;
    // The rider may be editing the activity, so only what the ride changes is sent.
    const known = new PlannedActivity(toEntity(latest));
    const matched = new PlannedActivity({ ...toEntity({ ...latest, ...(date && { Date: date }) }), workoutRecordId });
    await this.scheduling.addOrUpdatePlannedActivity(matched, known).catch((failure: unknown) => {
      // With these answers, the web service would refuse the match again each time.
      if (!isHttpClientError(failure) || ![400, 403, 404, 409].includes(failure.response.status)) throw failure;
      this.logger.log('A match was refused:', String(failure));
    });
  }

  private change(update: (matches: readonly RideMatch[]) => readonly RideMatch[]): Promise<readonly RideMatch[]> {
    return this.writing.run(async () => {
      const { memberId } = this.credentials;
      if (memberId === null) return [];
      const before = await this.settings.getList<RideMatch>(memberId, KEY);
      const after = update(before);
      if (after !== before) await this.settings.setList(memberId, KEY, after);
      return after;
    });
  }
}
