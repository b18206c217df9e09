import { HttpClient } from '@app/api/HttpClient';
import { inject } from '@app/core/container/inject';
import { fromMilliseconds } from '@app/core/dates/DateTime';
import { ActivityType, type RideType } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import type { DbAnnotation, DbPlannedActivity } from '@app/data/tables/calendarTables';
import { InTurnForEach } from '@platform/scheduling/InTurnForEach';
import type { Annotation } from '../calendar/Annotation';
import { toModel as toAnnotationModel, toFullEntity } from '../calendar/annotationModel';
import { IAnnotationServiceType } from '../calendar/AnnotationService';
import {
  type AnnotationChanges,
  AnnotationEndpoint,
  type CalendarChanges,
  type Deletion,
  PlannedActivityEndpoint,
  type SavedActivities,
  type SavedActivity,
  type WithAnnotations,
} from '../calendar/calendarEndpoints';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { type PlannedActivityModel, toEntity, toModel } from '../calendar/plannedActivityModel';
import { SymptomTrackingEndpoint, toModel as toTrackedDayModel } from '../cycle/SymptomTrackingEndpoint';
import { ISymptomTrackingServiceType, SymptomTracking } from '../cycle/SymptomTrackingService';
import { DaylampService } from '../day-colors/DaylampService';
import { type Edited, Edits } from '../entities/Edits';
import { parseInstant } from '../entities/modelFields';
import { MemberService } from '../member/MemberService';
import { toEntity as toRideFields, type WorkoutRecordModel } from '../rides/workoutRecordModel';
import { ISyncServiceType } from '../sync/ISyncService';
import type { CalendarRecurrence } from './CalendarRecurrence';
import { CalendarRecurrenceEndpoint } from './CalendarRecurrenceEndpoint';
import { ICalendarRecurrenceServiceType } from './CalendarRecurrenceService';
import { seriesWithout } from './hydrateEntity';
import { CalendarSchedulingEndpoint, PlannedActivityGroupEndpoint, type PlanScheduling } from './schedulingEndpoints';
import { SeriesChanges } from './SeriesChanges';
import type { StageEventModel } from './stageEvent';
import type { UpdateSelection } from './UpdateSelection';

export interface SeriesChange {
  /** Those that begin, go on or end. */
  readonly series: readonly CalendarRecurrence[];
  /** The single activity that an occurrence becomes, or that begins a series and stays beside it. */
  readonly edit?: { readonly row: DbPlannedActivity; readonly known: DbPlannedActivity };
  /** The single activity whose place a series takes. One that is done by now stays. */
  readonly replacedId?: string;
}

/**
 * Changes the calendar through the web service: the request comes first, and rows are stored only when it has
 * succeeded. A failed request rejects. Nothing here shows the rider a message.
 */
export class CalendarSchedulingService {
  static readonly singleton = true;

  /** On a slow line, an earlier change of the same entry could otherwise arrive last, and undo a later one. */
  private readonly changes = new InTurnForEach();
  private readonly edits = new Edits();

  constructor(
    private readonly members = inject(MemberService),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly recurrences = inject(ICalendarRecurrenceServiceType),
    private readonly annotations = inject(IAnnotationServiceType),
    private readonly trackedDays = inject(ISymptomTrackingServiceType),
    private readonly rides = inject(WorkoutRecordRepository),
    private readonly activityEndpoint = inject(PlannedActivityEndpoint),
    private readonly groupEndpoint = inject(PlannedActivityGroupEndpoint),
    private readonly recurrenceEndpoint = inject(CalendarRecurrenceEndpoint),
    private readonly annotationEndpoint = inject(AnnotationEndpoint),
    private readonly symptomEndpoint = inject(SymptomTrackingEndpoint),
    private readonly schedulingEndpoint = inject(CalendarSchedulingEndpoint),
    private readonly series = inject(SeriesChanges),
    private readonly client = inject(HttpClient),
    private readonly bus = inject(MessageBus),
    private readonly logger = inject(ITaggedLoggerType, 'CalendarSchedulingService'),
    private readonly sync = inject.lazy(ISyncServiceType),
    private readonly dayColors = inject.lazy(DaylampService),
  ) {}

  // Planned activities and series

  /**
   * `known` is the activity as the rider found it. With it, only the fields that the rider has changed replace what other
   * devices have saved.
   */
  addOrUpdatePlannedActivity(
    activity: DbPlannedActivity,
    known?: DbPlannedActivity,
    signal?: AbortSignal,
  ): Promise<SavedActivity> {
    return this.inTurn(activity.id, async () => {
      // What was never sent must not be sent with the next edit.
      signal?.throwIfAborted();
      return this.edits.send({ row: activity, known, toModel }, async (model) => {
        const answer = await this.activityEndpoint.put(model, signal);
        await this.storeAnswer(answer);
        return answer;
      });
    });
  }

  deletePlannedActivity({ id }: Pick<DbPlannedActivity, 'id'>, signal?: AbortSignal): Promise<Deletion> {
    return this.inTurn(id, async () => {
      const answer = await this.activityEndpoint.delete(id, this.memberId(), signal);
      await Promise.all([
        this.plannedActivities.deleteByIdBatch([id]),
        this.processAnnotationUpdates(answer.Annotations),
      ]);
      this.dayColors().refreshInBackground();
      return answer;
    });
  }

  /** A preview gives the activity as it would be, and stores nothing. */
  async toggleOpenType(id: string, rideType: RideType, isPreview: boolean): Promise<PlannedActivity> {
    const { data } = await this.activityEndpoint.toggleOpenType(id, rideType, isPreview);
    const activity = this.toActivity(data.Activity);
    return isPreview ? activity : this.plannedActivities.addOrUpdateEntity(activity);
  }

  addOrUpdateCalendarRecurrence(series: CalendarRecurrence, signal?: AbortSignal): Promise<void> {
    return this.inTurn(series.id, async () => {
      await this.recurrences.save(await this.recurrenceEndpoint.save(series, signal));
      this.dayColors().refreshInBackground();
    });
  }

  /** Changes series, with the single activities that leave or begin them, in one step. */
  changeSeries({ series, edit, replacedId }: SeriesChange): Promise<SavedActivity> {
    const send = async (activity?: Edited<PlannedActivityModel>) => {
      const answer = await this.schedulingEndpoint.changeSeries({ series, activity, replacedId }, this.memberId());
      const isGone = replacedId && !answer.Activities.some(({ Id }) => Id === replacedId);
      await Promise.all([
        this.storeAnswer(answer),
        this.recurrences.save(...answer.series),
        isGone && this.plannedActivities.deleteByIdBatch([replacedId]),
      ]);
      return answer;
    };
    const subject = edit?.row.id ?? replacedId ?? series[0]!.id;
    return this.inTurn(subject, () => (edit ? this.edits.send({ ...edit, toModel }, send) : send()));
  }

  /**
   * Deletes an occurrence, and with `ThisAndFuture` all that follow it. If another device has made a single activity of
   * it, that goes too, unless it is done. Rejects if another device has planned one of the days anew.
   */
  async deleteOccurrence(occurrence: PlannedActivity, selection: UpdateSelection): Promise<void> {
    const series = await this.series.beforeDeletion(occurrence, selection);
    await this.changeSeries({ series: [seriesWithout(occurrence, selection, series)], replacedId: occurrence.id });
  }

  // Plans, stage races and triathlons

  async addPlanToCalendar(plan: PlanScheduling): Promise<void> {
    const memberId = this.memberId();
    await this.storeAnswer(await this.groupEndpoint.post(memberId, plan));
    void this.bus.publish({ type: MessageTypes.ScheduledActivity, scheduledDate: plan.startingWeek });
  }

  /** A race is saved with all that belongs to it, which would undo what other devices have done to it since. */
  async refreshStageRace(raceId: string): Promise<void> {
    await Promise.all([this.refreshStages(raceId), this.refreshMarkOf(raceId)]);
  }

  private async refreshMarkOf(raceId: string): Promise<void> {
    const [mark] = await this.annotations.getAll({ plannedActivityGroupId: raceId });
    const latest = mark && (await this.annotationEndpoint.getLatest(mark.id));
    if (latest) await this.processAnnotationUpdates({ AddedOrModified: [latest] });
  }

  private async refreshStages(raceId: string): Promise<void> {
    const isStage = ({ plannedActivityGroupId }: DbPlannedActivity) => plannedActivityGroupId === raceId;
    const { models: stubs } = await this.activityEndpoint.getStubs();
    const known = await this.plannedActivities.getAll();
    const others = new Set(idsOf(known.filter((activity) => !isStage(activity))));
    const current = stubs.map(({ id }) => String(id)).filter((id) => !others.has(id));
    if (current.length === 0) return;
    const { models } = await this.activityEndpoint.getBatch(current);
    // A race that was deleted as a whole comes back with the rider's edit.
    const isLeft = models.some(({ PlannedActivityGroupId }) => PlannedActivityGroupId === raceId);
    const deleted = isLeft ? idsOf(known.filter(isStage)).filter((id) => !current.includes(id)) : [];
    await this.processActivityUpdates({ AddedOrModified: models, Deleted: deleted });
  }

  async addOrUpdateStageRace(event: StageEventModel): Promise<SavedActivities> {
    const memberId = this.memberId();
    const answer = await this.inTurn(event.id, () => this.schedulingEndpoint.addOrUpdateStageRace(event, memberId));
    const before = await this.plannedActivities.getAll({ plannedActivityGroupId: event.id });
    const dropped = before.filter(({ id }) => !answer.Activities.some(({ Id }) => Id === id));
    const [stages] = await Promise.all([
      this.storeAnswer(answer),
      this.plannedActivities.deleteByIdBatch(idsOf(dropped)),
    ]);
    // Each stage is also sent as a planned activity. The race counts as saved even if that fails.
    const resend = (stage: PlannedActivity) =>
      this.addOrUpdatePlannedActivity(stage).catch((failure: unknown) =>
        this.logger.log('A saved stage was not sent again:', String(failure)),
      );
    await Promise.all(stages.map(resend));
    return answer;
  }

  /** Removes a plan, a stage race or a triathlon. Its time off and the completed activities of a plan stay. */
  async deletePlannedGroupActivity(plannedActivityGroupId: string | null): Promise<Deletion> {
    if (!plannedActivityGroupId)
      throw new Error('You cannot delete planned group activity for this type of annotation');
    const answer = await this.groupEndpoint.delete(plannedActivityGroupId);
    const filter = { plannedActivityGroupId };
    const annotations = await this.annotations.fetchDomain({ filter });
    const activities = await this.plannedActivities.getAll(filter);
    const timeOff = annotations
      .filter(({ isHiatus }) => isHiatus)
      .map((kept) => this.annotations.createDomainEntity({ ...kept.toJS(), plannedActivityGroupId: null }));
    const isEvent = annotations.some(({ isStageRace }) => isStageRace);
    const done = isEvent ? [] : activities.filter(isDone);
    const free = { customPlanId: null, plannedActivityGroupId: null };
    await Promise.all([
      this.annotations.save(...timeOff),
      this.annotations.deleteByIdBatch(idsOf(annotations.filter(({ isHiatus }) => !isHiatus))),
      this.plannedActivities.save(
        ...done.map((kept) => this.plannedActivities.createDomainEntity({ ...kept, ...free })),
      ),
      this.plannedActivities.deleteByIdBatch(idsOf(activities.filter((activity) => !done.includes(activity)))),
    ]);
    // Time off that another plan heeds too now belongs to that one.
    await this.processAnnotationUpdates(answer.Annotations);
    this.dayColors().refreshInBackground();
    // The phases of a plan go with it.
    if (!isEvent) void this.sync().syncCustomPlanPhases();
    return answer;
  }

  // Annotations and tracked days

  /** Gives the annotation as the calendar now holds it. `known` is for an edit, as it is for planned activities. */
  addOrUpdateAnnotation(annotation: DbAnnotation, known?: DbAnnotation): Promise<Annotation> {
    // The start from one device with the length from another would give days that the rider has chosen on neither.
    const group = ['date', 'duration'] as const;
    const edit = { row: annotation, known, toModel: toAnnotationModel, group };
    return this.inTurn(annotation.id, () =>
      this.edits.send(edit, async (model) => {
        const { data } = await this.annotationEndpoint.put(model);
        // The row keeps the web service's time stamp, because the cache ignores a row that is older than its own.
        return this.annotations.addOrUpdateEntity(this.annotations.createDomainEntity(toFullEntity(data)));
      }),
    );
  }

  deleteAnnotation(id: string): Promise<void> {
    return this.inTurn(id, async () => {
      this.memberId();
      await this.annotationEndpoint.delete([id]);
      await this.annotations.deleteByIdBatch([id]);
    });
  }

  /** Deletes a group's annotations of one type, such as the weekly tips of a plan. */
  async deleteGroupedAnnotations({
    plannedActivityGroupId,
    typeId,
  }: Pick<DbAnnotation, 'plannedActivityGroupId' | 'typeId'>): Promise<void> {
    if (!plannedActivityGroupId) throw new Error('You cannot delete grouped annotation for this type of annotation');
    await this.inTurn(plannedActivityGroupId, () =>
      this.annotationEndpoint.deleteGroupedAnnotations(plannedActivityGroupId, typeId),
    );
    await this.annotations.deleteByIdBatch(idsOf(await this.annotations.getAll({ plannedActivityGroupId, typeId })));
  }

  async addOrUpdateSymptomTracking(entry: SymptomTracking): Promise<void> {
    const { data } = await this.inTurn(`${entry.id}`, () => this.symptomEndpoint.put(toTrackedDayModel(entry)));
    await this.trackedDays.save(new SymptomTracking({ ...entry.toJS(), updated: parseInstant(data.updated) }));
  }

  private inTurn<Result>(id: string, change: () => Promise<Result>): Promise<Result> {
    const { session } = this.client;
    return this.changes.run(id, async () => {
      session.throwIfAborted();
      return change();
    });
  }

  // Storing answers

  /** Never rejects, because the web service has made the change. A synchronisation brings what cannot be stored now. */
  async applyChanges({ Activities, Annotations, isIncomplete }: CalendarChanges): Promise<void> {
    try {
      await Promise.all([this.processActivityUpdates(Activities), this.processAnnotationUpdates(Annotations)]);
      if (!isIncomplete) return;
    } catch (failure) {
      this.logger.log('The changes of a plan were not stored:', String(failure));
    }
    void this.sync().syncFull();
  }

  /** An activity that is both changed and deleted stays. */
  async processActivityUpdates({ AddedOrModified, Deleted = [] }: AnnotationChanges<PlannedActivityModel>) {
    const changed = AddedOrModified.map((model) => this.toActivity(model));
    const deleted = Deleted.filter((id) => !AddedOrModified.some(({ Id }) => Id === id));
    if (changed.length > 0) await this.plannedActivities.save(...changed);
    if (deleted.length > 0) await this.plannedActivities.deleteByIdBatch(deleted);
    this.dayColors().refreshInBackground();
  }

  async processAnnotationUpdates({ AddedOrModified, Deleted = [] }: AnnotationChanges): Promise<void> {
    const changed = AddedOrModified.map((model) => this.annotations.createDomainEntity(toFullEntity(model)));
    if (changed.length > 0) await this.annotations.save(...changed);
    if (Deleted.length > 0) await this.annotations.deleteByIdBatch(Deleted);
  }

  private async storeAnswer(answer: WithAnnotations<SavedActivity>): Promise<PlannedActivity[]> {
    const activities = await this.plannedActivities.save(...answer.Activities.map((model) => this.toActivity(model)));
    await this.processAnnotationUpdates(answer.Annotations);
    this.dayColors().refreshInBackground();
    const ride = answer.UpdatedWorkoutRecord;
    const matched = activities.find(({ workoutRecordId }) => workoutRecordId === ride?.Id);
    if (ride && matched && matched.type !== ActivityType.Running) await this.storeRide(ride);
    return activities;
  }

  /** The answer lacks the recorded seconds. The ride keeps its old stamp, so the next synchronisation fetches them. */
  private async storeRide(model: WorkoutRecordModel): Promise<void> {
    const { imagesLastGenerated: _, updated: __, ...fields } = toRideFields(model);
    const stored = await this.rides.find(model.Id);
    if (!stored) await this.rides.save({ ...fields, updated: fromMilliseconds(0) });
    else if (stored.isSynchronized && stored.isStable) await this.rides.update(fields, undefined, true);
  }

  private toActivity(model: PlannedActivityModel): PlannedActivity {
    return this.plannedActivities.createDomainEntity(toEntity(model));
  }

  private memberId(): number {
    if (!this.members.current) throw new Error('Member does not exist');
    return this.members.current.id;
  }
}

const isDone = ({ workoutRecordId, isManualComplete }: DbPlannedActivity) => !!workoutRecordId || isManualComplete;
const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);
