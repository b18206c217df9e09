import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { durationOf } from '@app/core/dates/DateTime';
import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import { parseDay, type StoredDay } from '@app/core/dates/StoredDay';
import { ApiTimeSpanFormat, formatDuration, parseTimeSpan } from '@app/core/dates/timeSpan';
import type { ProgressionId } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import type { Annotation } from '../../calendar/Annotation';
import { type AnnotationModel, toFullEntity } from '../../calendar/annotationModel';
import { IAnnotationServiceType } from '../../calendar/AnnotationService';
import type { CalendarChanges } from '../../calendar/calendarEndpoints';
import { IPlannedActivityServiceType } from '../../calendar/IPlannedActivityService';
import { PlannedActivity } from '../../calendar/PlannedActivity';
import { toEntity } from '../../calendar/plannedActivityModel';
import { ISurveyResponseServiceType } from '../../surveys/rideOutcomes';
import { BlueprintService } from '../custom/BlueprintService';
import { type AcceptedAdaptation, CustomPlanEndpoint } from '../custom/CustomPlanEndpoint';
import { WorkoutRecordStatusService } from './WorkoutRecordStatusService';

export enum AdaptationType {
  None = 0,
  MissedWorkouts = 1,
  RebuildPlan = 2,
}

/** The adaptation that the web service proposes. */
export interface AdaptStatus {
  /** False when the web service could not be asked yet. It may still have an adaptation to propose. */
  readonly wasAsked: boolean;
  readonly customPlanId: string;
  /** The adapted versions, which are not saved. */
  readonly activities: readonly PlannedActivity[];
  readonly annotations: readonly Annotation[];
  readonly adaptationType: AdaptationType;
  /** The zones whose workouts would change. */
  readonly energySystems: readonly ProgressionId[];
  readonly skippedWorkoutCount: number;
  /** The ids of the activities on the calendar that would change. */
  readonly pendingActivities: readonly string[];
  /** The ids of those that would be removed, and that the rider may keep. */
  readonly deletedPlannedActivitiesRampTestDays: readonly string[];
  /** A stored day. */
  readonly phaseEndDate: StoredDay | null;
}

const noneAdaptStatus = (wasAsked: boolean): AdaptStatus => ({
  wasAsked,
  customPlanId: '',
  activities: [],
  annotations: [],
  adaptationType: AdaptationType.None,
  energySystems: [],
  skippedWorkoutCount: 0,
  pendingActivities: [],
  deletedPlannedActivitiesRampTestDays: [],
  phaseEndDate: null,
});

/** Adapts custom plans through the web service, and stores the changes. A failed request rejects. */
export class PlanAdaptationService {
  static readonly singleton = true;

  constructor(
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly annotations = inject(IAnnotationServiceType),
    private readonly surveyResponses = inject(ISurveyResponseServiceType),
    private readonly rideStatus = inject(WorkoutRecordStatusService),
    private readonly endpoint = inject(CustomPlanEndpoint),
    private readonly blueprint = inject(BlueprintService),
    private readonly online = inject(OnlineService),
    private readonly logger = inject(ITaggedLoggerType, 'PlanAdaptationService'),
  ) {}

  /** Asks only when the latest ride and the rider's answer to its survey have reached the web service. */
  async adaptStatus(): Promise<AdaptStatus> {
    if (!this.online.isOnline || this.rideStatus.isPolling || this.surveyResponses.isPolling)
      return noneAdaptStatus(false);
    const ride = await this.rideStatus.getLatestWorkoutRecordStatus();
    if (!ride.settled || !(await this.surveyResponses.hasSyncedSurveyResponse(ride.id))) return noneAdaptStatus(false);

    const answer = await this.endpoint.adaptStatus();
    const { AddedOrModified, Deleted } = answer.Activities;
    if (AddedOrModified.length + Deleted.length === 0) return noneAdaptStatus(true);
    return {
      wasAsked: true,
      customPlanId: answer.CustomPlanId ?? '',
      activities: this.withoutSaving(answer.Activities),
      annotations: this.annotationsWithoutSaving(answer.Annotations),
      adaptationType: answer.AdaptationType,
      energySystems: answer.EnergySystems ?? [],
      skippedWorkoutCount: answer.SkippedWorkoutCount ?? 0,
      pendingActivities: answer.PendingActivities ?? [],
      deletedPlannedActivitiesRampTestDays: answer.DeletedPlannedActivitiesRampTestDays ?? [],
      phaseEndDate: answer.PhaseEndDate ? parseDay(answer.PhaseEndDate) : null,
    };
  }

  /** Accepts the proposed adaptation. A failure resolves with false. */
  async adaptCustomPlan(customPlanId: string, deletedWorkoutsToKeep: readonly string[]): Promise<boolean> {
    try {
      await this.process(this.endpoint.adaptCustomPlan(customPlanId, deletedWorkoutsToKeep));
      return true;
    } catch (failure) {
      this.logger.logWithoutIndexing(`Error adapting custom plan: ${String(failure)}.`);
      return false;
    }
  }

  /** What an adaptation of the plan would change, and what has changed it. Nothing is stored. */
  async adaptOverview(customPlanId: string) {
    const { Activities, Annotations, PhaseEndDate } = await this.endpoint.adaptOverview(customPlanId);
    return {
      activities: this.withoutSaving(Activities),
      annotations: this.annotationsWithoutSaving(Annotations),
      phaseEndDate: PhaseEndDate,
    };
  }

  adaptMissedWorkoutsAndVacation(customPlanId: string, value: string | number): Promise<void> {
    return this.process(this.endpoint.adaptMissedWorkoutsAndVacation(customPlanId, value));
  }

  getHistory(): Promise<AcceptedAdaptation[]> {
    return this.endpoint.getHistory();
  }

  async getCustomPlanAdaptations(customPlanId: string): Promise<readonly AcceptedAdaptation[]> {
    return (await this.endpoint.getAdaptations(customPlanId)).data;
  }

  async getPlannedActivityAdaptations(customPlanId: string, id: string): Promise<readonly AcceptedAdaptation[]> {
    return (await this.endpoint.getPlannedActivityAdaptations(customPlanId, id)).data;
  }

  /** The id of the custom plan that runs on any of these days. */
  getOverlappingPlan(startDate: StoredDay, endDate: StoredDay): Promise<string | null> {
    return this.endpoint.getOverlappingPlan(startDate, endDate);
  }

  adaptVacation(annotationId: string): Promise<void> {
    return this.process(this.endpoint.adaptVacation(annotationId));
  }

  ignoreVacation(annotationId: string): Promise<void> {
    return this.process(this.endpoint.ignoreVacation(annotationId));
  }

  /** With `isUpdate` false, the time off is deleted as well. */
  async revertVacation(annotationId: string, isUpdate: boolean): Promise<void> {
    await this.process(this.endpoint.revertVacation(annotationId, isUpdate));
    if (!isUpdate) await this.annotations.deleteByIdBatch([annotationId]);
  }

  /** For administrators: the coming week of the plan is left out. */
  testSkipPlanWeek(customPlanId: string): Promise<void> {
    return this.process(this.endpoint.testSkipPlanWeek(customPlanId));
  }

  testSkipPlanDay(customPlanId: string): Promise<void> {
    return this.process(this.endpoint.testSkipPlanDay(customPlanId));
  }

  private withoutSaving({ AddedOrModified }: CalendarChanges['Activities']): PlannedActivity[] {
    return AddedOrModified.map((model) => new PlannedActivity(toEntity(model), this.plannedActivities));
  }

  private annotationsWithoutSaving({ AddedOrModified }: CalendarChanges['Annotations']): Annotation[] {
    return AddedOrModified.map((model) => this.annotations.createDomainEntity(toFullEntity(model)));
  }

  private async process(request: Promise<CalendarChanges>): Promise<void> {
    const changes = await request;
    const { AddedOrModified, ...rest } = changes.Annotations;
    const Annotations = { ...rest, AddedOrModified: AddedOrModified.map(inWholeDays) };
    await this.blueprint.apply({ ...changes, Annotations });
  }
}

/** An adaptation can end time off in the middle of a day, and the calendar has only whole ones. */
function inWholeDays(annotation: AnnotationModel): AnnotationModel {
  const days = Math.trunc(parseTimeSpan(annotation.duration).asDays());
  return { ...annotation, duration: formatDuration(durationOf(days * 1000 * SINGLE_DAY_DURATION), ApiTimeSpanFormat) };
}
