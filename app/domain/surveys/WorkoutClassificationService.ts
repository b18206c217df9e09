/*
 * Sends finished rides to the web service and remembers which survey each should get. A ride is
 * queued first; asking for its survey or its option stubs then sends it, if it is still waiting
 * and the device is online. An answer is stored as a classification, while the survey and stubs
 * stay in maps that last as long as the application runs. Failures are logged and not thrown, so
 * callers fall back to the stored classification.
 */
import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import type { Identifier } from '@app/core/container/Token';
import { WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { preciseRound } from '@app/core/tools/numbers';
import { getClassificationTypeToUse, type SurveyType } from '@app/core/training/surveyTypes';
import type { WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';
import { type RidePackageModel, toRidePackage } from '@app/formats/ride-file/rideDataModels';
import { regenerateCourseDataWithExtension, removeIntervalExtendUndoPairs } from '@app/formats/workout-file/extensions';
import moment from 'moment-timezone';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import type { IWorkoutClassificationService, SharedTickData } from './IWorkoutClassificationService';
import { Classification, IClassificationDomainServiceType } from './rideOutcomes';
import { ClassificationEndpoint, type ClassificationModel, type SurveyOptionStub } from './surveyEndpoints';

/**
 * The tick data is held by reference and packed anew at each attempt, so a repeated attempt sends
 * what it contains by then. `beforeCooldown` only chooses the words of a log entry.
 */
interface QueuedRide {
  readonly ftp: number;
  readonly workoutId: number;
  readonly memberId: number;
  readonly tickData: SharedTickData;
  readonly beforeCooldown?: boolean;
}

/**
 * Works on a copy, as the readings are shared with the ride. A missing reading stays null and does
 * not turn into a zero, except for the distance, which is sent as 0.
 */
function roundWorkoutData(point: WorkoutDataPoint): WorkoutDataPoint {
  const round = (reading: number | null, decimals = 0) => (reading === null ? null : preciseRound(reading, decimals));
  return {
    ...point,
    cadence: round(point.cadence),
    distance: round(point.distance, 2) ?? 0,
    heartRate: round(point.heartRate),
    speed: round(point.speed, 1),
    power: round(point.power),
    targetPower: round(point.targetPower),
  };
}

/** The seconds ridden so far, and the course with the rider's extensions. */
export function buildJsonPackageModel(ftp: number, tickData: SharedTickData): RidePackageModel {
  const { sparseCourseData, extendIntervals, workoutData } = tickData;
  // The course is rebuilt from all extensions in turn, undone ones included, whereas the list that
  // is sent has lost the pairs that cancel out. With 60 seconds added and undone and 30 more
  // added, a course of 1200 seconds ends at 1230 and one extension is listed.
  return toRidePackage(
    {
      sparseCourseData: [...extendIntervals.reduce(regenerateCourseDataWithExtension, sparseCourseData)],
      extendIntervals: removeIntervalExtendUndoPairs(extendIntervals),
      workoutData: workoutData.map(roundWorkoutData),
    },
    ftp,
  );
}

/** Keeps a ride until the web service has classified it, then the survey that fits. Stores only the classification. */
export class WorkoutClassificationService implements IWorkoutClassificationService {
  static readonly singleton = true;

  private readonly rideDataToBeClassified = new Map<string, QueuedRide>();
  /**
   * Null means that the ride is classified and gets no survey. A missing entry means that nothing
   * has been decided since the start.
   */
  private readonly surveyToShowForWorkout = new Map<string, SurveyType | null>();
  private readonly surveyOptionStubsForWorkout = new Map<string, readonly SurveyOptionStub[]>();
  /**
   * The request that `tryCancelClassificationRequest` can abort.
   */
  private latestRequest: AbortController | null = null;

  constructor(
    private readonly endpoint = inject(ClassificationEndpoint),
    private readonly messageBus = inject(MessageBus),
    private readonly online = inject(OnlineService),
    private readonly classifications = inject(IClassificationDomainServiceType),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly logger = inject(ITaggedLoggerType, 'WorkoutsService'),
  ) {}

  queueRideForClassification(
    rideId: string,
    ftp: number,
    workoutId: number,
    memberId: number,
    tickData: SharedTickData,
    beforeCooldown?: boolean,
  ): void {
    // Queueing a ride again puts a new object under its id, and `classifyQueuedRideData` relies on
    // that to notice it.
    this.rideDataToBeClassified.set(rideId, { ftp, workoutId, memberId, tickData, beforeCooldown });
    // A resumed ride must not get the survey of its first part.
    this.surveyToShowForWorkout.delete(rideId);
    this.surveyOptionStubsForWorkout.delete(rideId);
  }

  /** A ride stays queued until an answer arrives, and every later question about it sends it again. */
  async classifyQueuedRideData(rideId: string): Promise<void> {
    const ride = this.rideDataToBeClassified.get(rideId);
    // Offline, the ride simply stays queued for the next question.
    if (!ride || !this.online.isOnline) return;
    const request = (this.latestRequest = new AbortController());
    try {
      const { ftp, workoutId, tickData, beforeCooldown } = ride;
      const sent = buildJsonPackageModel(ftp, tickData);
      this.logger.log(beforeCooldown ? 'Ride ended before cooldown' : 'Cooldown reached', {
        rideId,
        workoutId,
        coursePoints: sent.WorkoutFilePoints.length,
        dataPoints: sent.DataList.length,
      });
      const start = performance.now();
      const answer = await this.endpoint.classify({ id: rideId, ftp, workoutId, package: sent }, request.signal);
      this.track('ClassificationTime', Math.round(performance.now() - start));
      this.logger.log(`Ride classified: ${JSON.stringify(answer)}`);
      // Comes before the removal from the queue: if storing fails, the ride is still there for
      // another attempt. An empty answer keeps nothing, yet the ride leaves the queue.
      if (answer) await this.keep(rideId, ride, answer);
      // The ride may have been resumed and queued again during the request. Comparing the objects,
      // not just the id, keeps that newer entry.
      if (this.rideDataToBeClassified.get(rideId) === ride) this.rideDataToBeClassified.delete(rideId);
    } catch (failure) {
      // The signal tells a cancelled request from a failed one. Either way the ride remains queued
      // and the caller sees no error.
      if (!request.signal.aborted) return this.logger.log('The ride was not classified:', failure);
      this.logger.log('Classification request cancelled. ', failure);
      this.track('ClassificationCancelled');
    } finally {
      // A later call may have put its own controller here. Clearing that one would leave its
      // request beyond the reach of a cancel.
      if (this.latestRequest === request) this.latestRequest = null;
    }
  }

  /**
   * Aborting makes the pending `classify` call fail, which ends in the catch block above. Without
   * a pending request this does nothing.
   */
  tryCancelClassificationRequest(): void {
    this.latestRequest?.abort('Classification request did not complete in time.');
    this.latestRequest = null;
  }

  async getWorkoutClassification(rideId: string): Promise<SurveyType | null> {
    await this.classifyQueuedRideData(rideId);
    const known = this.surveyToShowForWorkout.get(rideId);
    // Compares with undefined because null is a valid result, "no survey", and must not be worked
    // out again. For a ride that is not in the map, the stored classification decides.
    return known === undefined ? this.surveyToShow(await this.getClassification(rideId)) : known;
  }

  /** Only a ride that was classified since the application started has them. */
  async getSurveyOptionStubsForWorkout(rideId: string): Promise<readonly SurveyOptionStub[] | null> {
    if (this.rideDataToBeClassified.has(rideId)) await this.classifyQueuedRideData(rideId);
    else
      this.logger.logWithIndexing(
        `getSurveyOptionStubsForWorkout called but rideDataToBeClassified has no entry for guid ${rideId}`,
      );
    // Null after a failed or offline attempt, and also when the answer named no options.
    const stubs = this.surveyOptionStubsForWorkout.get(rideId) ?? null;
    this.logger.log(`${stubs?.length ?? 0} survey option stubs for ride ${rideId}`);
    return stubs;
  }

  getClassification(rideId: string): Promise<Classification | null> {
    return this.classifications.getClassification(rideId);
  }

  /**
   * Separates the options from the verdict, since only the verdict becomes a row. That row starts
   * as not synchronised.
   */
  private async keep(rideId: string, { memberId }: QueuedRide, answer: ClassificationModel): Promise<void> {
    const { surveyOptions, updated, ...verdict } = answer;
    const classification = new Classification({
      ...verdict,
      memberId,
      updated: moment.utc(updated),
      isSynchronized: false,
    });
    // Stored before the maps are filled, so that a failed write does not leave a survey in memory
    // without its classification.
    await this.classifications.addOrUpdateEntity(classification);
    if (surveyOptions) this.surveyOptionStubsForWorkout.set(rideId, surveyOptions);
    this.surveyToShowForWorkout.set(rideId, this.surveyToShow(classification));
  }

  private surveyToShow(classification: Classification | null): SurveyType | null {
    const overrideType = this.settings.value(MemberSettingKey.OverrideClassification);
    // The member's override wins over any classification. Without either, the ride counts as
    // passed.
    const surveyToShow =
      overrideType || getClassificationTypeToUse(classification?.type ?? Outcome.Pass, classification?.isCutShort);
    this.track('PostRideSurveyPrepare', { overrideType, classification: classification?.toJS(), surveyToShow });
    return surveyToShow;
  }

  /**
   * Published without waiting for the result, so tracking does not hold up a classification.
   */
  private track(action: string, value?: unknown): void {
    void this.messageBus.publish(trackedAction(action, value));
  }
}

export const IWorkoutClassificationServiceType: Identifier<IWorkoutClassificationService> =
  WorkoutClassificationService;
