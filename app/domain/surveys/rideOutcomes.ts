// What the web service and the rider said about a ride. Both are keyed by the ride's id.

import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { Token } from '@app/core/container/Token';
import { utcNow } from '@app/core/dates/DateTime';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import { ClassificationRepository, SurveyResponseRepository } from '@app/data/repositories/plainRepositories';
import { lazyEntity } from '@app/data/services/lazyEntity';
import { classificationTable } from '@app/data/tables/activityTables';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { surveyResponseTable } from '@app/data/tables/surveyTables';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { when } from 'mobx';
import { stampAfter } from '../entities/LatestChoices';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { observableRow } from '../entities/observableRow';
import type { WorkoutRecord } from '../rides/WorkoutRecord';
import { SurveyResponseEndpoint, toModel, toRow } from './surveyEndpoints';
import { ISurveyOptionServiceType, type SurveyOption } from './SurveyOptionService';

type ClassificationRow = RowOf<typeof classificationTable>;
type SurveyResponseRow = RowOf<typeof surveyResponseTable>;

/** The rider waits this long for the web service to take an answer. After that the synchronisation sends it. */
const SENDING_PATIENCE_MS = 5000;

export class Classification extends observableRow(classificationTable) {}

/**
 * Holds the member's classifications and finds them by ride.
 */
export class ClassificationDomainService extends MemberOwnedService<Classification, ClassificationRow> {
  constructor(repository = inject(ClassificationRepository)) {
    super(repository);
  }

  async getClassification(rideId: string | null | undefined): Promise<Classification | null> {
    if (!rideId) return null;
    // The list is complete only after loading; searched earlier, it could miss a stored
    // classification.
    await this.load();
    return this.entityList.find(({ workoutRecordId }) => workoutRecordId === rideId) ?? null;
  }

  createDomainEntity(row: ClassificationRow): Classification {
    return new Classification(row);
  }
}

/**
 * The part of the rides' service through which a response looks up its ride.
 */
interface SurveyedRides {
  readonly entities: ReadonlyMap<EntityKey, WorkoutRecord>;
  hasRead(id: EntityKey): boolean;
  get(id: EntityKey): Promise<WorkoutRecord | null>;
}

/** The service of the rides, which refers to this file. */
export const SurveyedRidesType = Token.for<SurveyedRides>('SurveyedRides');

/**
 * Its id is the id of the ride, so a ride has one answer at most and a new answer replaces the old
 * one.
 */
export class SurveyResponse extends observableRow(surveyResponseTable) {
  /**
   * Declared without a field, so that the value set by `super` is not overwritten.
   */
  declare readonly service?: SurveyResponseService;

  constructor(row: SurveyResponseRow, service?: SurveyResponseService) {
    super(row, {}, service);
  }

  /**
   * Null as well while the option is still loading, or when the response was made without a
   * service.
   */
  get lazySurveyOption(): SurveyOption | null {
    return lazyEntity(this.service?.surveyOptionService, this.surveyOptionId);
  }

  get lazyWorkoutrecord(): WorkoutRecord | null {
    return lazyEntity(this.service?.workoutRecordService, this.id);
  }
}

export class SurveyResponseService extends MemberOwnedService<SurveyResponse, SurveyResponseRow> {
  protected override readonly isStampedHere = true;
  /** True while `hasSyncedSurveyResponse` waits. */
  isPolling = false;
  /**
   * Both local writes of a save pass through here, so that reading the present answer and
   * replacing it is not interrupted by another save.
   */
  private readonly writing = new OneAtATime();

  constructor(
    repository = inject(SurveyResponseRepository),
    readonly surveyOptionService = inject(ISurveyOptionServiceType),
    private readonly endpoint = inject(SurveyResponseEndpoint),
    private readonly online = inject(OnlineService),
    private readonly logger = inject(ITaggedLoggerType, 'SurveyResponseService'),
    private readonly rides = inject.lazy(SurveyedRidesType),
  ) {
    super(repository);
  }

  /**
   * Looked up on use and not in the constructor, because the two services refer to each other.
   */
  get workoutRecordService(): SurveyedRides {
    return this.rides();
  }

  async getSurveyResponse(rideId: string | null | undefined): Promise<SurveyResponse | null> {
    return rideId ? this.get(rideId) : null;
  }

  /** The answer is on the disk before it is sent, so that closing the application cannot lose it. */
  async saveSurveyResponse(
    rideId: string,
    option: Pick<SurveyOption, 'id' | 'type'>,
    text: string | null = null,
  ): Promise<SurveyResponse> {
    // Read once, so both writes of this save name the same member even if another signs in during
    // the request.
    const { memberId } = this;
    if (memberId === null) throw new Error('Member must be set before accessing DB');
    // Becomes `created`, by which this save later recognises its own answer.
    const now = utcNow();
    const answer = { id: rideId, memberId, surveyOptionId: option.id, type: option.type, text, created: now };
    this.logger.logWithoutIndexing(`Saving Survey Response ${rideId} in the local db.`);
    const store = (row: SurveyResponseRow) => this.addOrUpdateEntity(this.createDomainEntity(row));
    const response = await this.writing.run(async () => {
      // Read inside the queued step, so that the new stamp takes account of an answer stored by a
      // save just before.
      const updated = stampAfter(await this.get(rideId), now);
      return store({ ...answer, updated, isSynchronized: false });
    });
    // Offline, the row stays marked as not synchronised, and the synchronisation sends it later.
    if (!this.online.isOnline) return response;

    const sending = new AbortController();
    // Ends only the request after 5 seconds. The answer itself is already stored.
    const limit = setTimeout(() => sending.abort(), SENDING_PATIENCE_MS);
    try {
      const held = await this.endpoint.put(toModel(response), sending.signal);
      this.logger.logWithoutIndexing(
        `Survey Response ${rideId} successfully PUT to the server upon saving. Marked as synced for saving in the local db.`,
      );
      // Suppose answer 5 is on its way when answer 6 is stored. The reply to 5 then finds the
      // `created` of 6 and is dropped; written regardless, it would bring back 5 and mark it as
      // synchronised. This works only if `response` is the entity that the later save updates, and
      // not a copy.
      await this.writing.run(async () => {
        // A later answer may have replaced this one meanwhile.
        if (response.created.isSame(now)) await store({ ...toRow(held), memberId, isSynchronized: true });
      });
    } catch (failure) {
      // The failure is not passed on: the rider's answer is kept, and the row is still marked for
      // sending.
      const reason = failure instanceof Error ? failure.message : String(failure);
      this.logger.logWithoutIndexing(
        `Survey Response ${rideId} could not be PUT to the server upon saving. Error: ${reason}`,
      );
    } finally {
      // Otherwise the timer would go on running after a quick reply.
      clearTimeout(limit);
    }
    return response;
  }

  /** True also when there is no answer to wait for. */
  async hasSyncedSurveyResponse(rideId: string, timeout = SENDING_PATIENCE_MS): Promise<boolean> {
    // Looks only at entities in memory and does not load any.
    const response = this.entities.get(rideId);
    if (!response) return true;
    this.isPolling = true;
    // `when` rejects once the timeout has passed. Both outcomes are turned into a boolean, so the
    // flag below is reset in either case.
    const hasSynced = await when(() => response.isSynchronized, { timeout }).then(
      () => true,
      () => false,
    );
    this.isPolling = false;
    return hasSynced;
  }

  /**
   * Hands over the service, without which the response could not find its option or its ride.
   */
  createDomainEntity(row: SurveyResponseRow): SurveyResponse {
    return new SurveyResponse(row, this);
  }
}

/**
 * The classes themselves serve as the keys for injection.
 */
export const IClassificationDomainServiceType = ClassificationDomainService;
export const ISurveyResponseServiceType = SurveyResponseService;
