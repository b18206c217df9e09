import { inject } from '@app/core/container/inject';
import { fromMilliseconds, utcNow } from '@app/core/dates/DateTime';
import { idsOfSeriesFrom } from '@app/core/dates/recurrence';
import { toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { StressEstimateType } from '@app/core/enumerations';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { sameValues } from '@app/core/tools/sameValues';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import type { PlannedActivity, PlannedActivityFields } from '../calendar/PlannedActivity';
import { changedFields } from '../entities/changedFields';
import { withoutAbsent } from '../entities/modelFields';
import { MemberService } from '../member/MemberService';
import type { CalendarRecurrence } from './CalendarRecurrence';
import { CalendarRecurrenceExpanderService } from './CalendarRecurrenceExpanderService';
import { ICalendarRecurrenceServiceType } from './CalendarRecurrenceService';
import { convertTssAndIntensityToStressValueType } from './effort';
import { hydrateEntity, type Schedule, seriesWithout, willRepeat, withMovedRule } from './hydrateEntity';
import { createEvent, type EventFormValues, isStageRace, isTriathlon, type PlanEvent } from './PlanEvent';
import { getRecurrenceFieldsFromPlannedActivity, NO_REPEAT, type RecurrenceFields } from './recurrenceFields';
import { SchedulingApiService } from './SchedulingApiService';
import { changesOf, type MiscActivityValues, type PlannedWorkout, type WorkoutFormValues } from './schedulingForms';
import { stagesOfEdited, toStageEventModel } from './stageEvent';
import { UpdateSelection } from './UpdateSelection';

/** Null when the device is offline and nothing was sent. */
type Saved<Subject = PlannedActivity> = Promise<Subject | null>;

/**
 * Turns what the rider entered into changes of the calendar. No operation changes the activity that it is given. Each
 * resolves with the activity as the calendar now holds it, and rejects with a message for the rider when a request
 * fails. `selection` matters only for an occurrence of a series, and `formId` is the same for each press of one form.
 */
export class ActivitySchedulingService {
  static readonly singleton = true;

  /**
   * The forms whose addition has failed, by their ids: the series that they tried to add, or null for a single activity.
   * The web service may have stored it.
   */
  private readonly unconfirmed = new Map<string, CalendarRecurrence | null>();

  constructor(
    private readonly members = inject(MemberService),
    private readonly api = inject(SchedulingApiService),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly recurrences = inject(ICalendarRecurrenceServiceType),
    private readonly expander = inject(CalendarRecurrenceExpanderService),
    private readonly bus = inject(MessageBus),
  ) {}

  // Adding

  async scheduleWorkout(values: WorkoutFormValues, formId?: string): Saved {
    const activity = this.createPlannedActivity({});
    takeChosenWorkout(activity, values);
    if (activity.workoutId === null) throw new Error('There is no workout to schedule');
    const saved = await this.add(activity, values, formId);
    if (saved) void this.bus.publish({ type: MessageTypes.ScheduledActivity, scheduledDate: saved.date.clone() });
    return saved;
  }

  async createPlannedActivityFromFormValues(values: MiscActivityValues, formId?: string): Saved {
    return this.add(this.createPlannedActivity(changesOf(values)), values, formId);
  }

  // Editing

  /** The current version of an activity that a form is editing: completing it may have taken it out of its series. */
  latest(activity: PlannedActivity): PlannedActivity {
    return this.plannedActivities.entities.get(activity.id) ?? activity;
  }

  /** An activity that stays beside the series that it begins counts as repeating too. */
  recurrenceOf(activity: PlannedActivity): RecurrenceFields {
    const latest = this.recurrences.seriesOf(activity) ?? this.recurrences.begunBy(activity);
    // An edit whose answer was lost may have taken the occurrence out of its series, and is sent again as it was.
    const hasLeft = activity.isRecurring && latest?.endDate?.isBefore(activity.date, 'day');
    const calendarRecurrence = hasLeft ? activity.calendarRecurrence : latest;
    return getRecurrenceFieldsFromPlannedActivity({ date: activity.date, calendarRecurrence }, this.members.timezoneId);
  }

  async updateWorkout(activity: PlannedActivity, values: WorkoutFormValues, selection?: UpdateSelection): Saved {
    const edited = this.copy(activity);
    if (edited.workoutId !== null) takeChosenWorkout(edited, values);
    else if (values.workout) edited.setWorkout(values.workout);
    const { plannedActivityName: name, plannedActivityDuration: duration, openType } = values;
    const openRide = withoutAbsent({ name: name || undefined, duration: duration ?? undefined, openType });
    const changed = this.copy(edited, withResult(activity, { ...edited.toJS(), ...openRide }));
    if (!sameValues(changed.actualDuration, activity.actualDuration)) await followLength(changed, activity);
    return this.update(activity, changed, values, selection);
  }

  async updateActivity(activity: PlannedActivity, values: MiscActivityValues, selection?: UpdateSelection): Saved {
    return this.update(activity, this.copy(activity, changesOf(values, activity)), values, selection);
  }

  async replaceWorkoutWithAlternate(
    activity: PlannedActivity,
    alternate: PlannedWorkout,
    selection?: UpdateSelection,
  ): Saved {
    const edited = this.copy(activity, activity.isRecurring ? { originalWorkoutId: activity.workoutId } : {});
    edited.setWorkout(alternate);
    return this.update(activity, edited, this.scheduleOf(activity), selection);
  }

  /** A completed activity starts with the planned values as its actual ones. An occurrence leaves its series. */
  async updatePlannedActivityIsComplete(activity: PlannedActivity, isDone: boolean): Saved {
    const done = isDone ? activity : null;
    const edited = this.copy(activity, {
      isManualComplete: isDone,
      actualDistance: done?.distance ?? null,
      actualDuration: done?.duration ?? null,
      actualNotes: done?.notes ?? null,
      actualStressEstimateType: done?.stressEstimateType ?? null,
      actualStressEstimateValue: done?.stressEstimateValue ?? null,
    });
    return this.update(activity, edited, this.scheduleOf(activity));
  }

  // Deleting

  async deletePlannedActivity(activity: PlannedActivity): Saved {
    return (await this.api.deletePlannedActivity(activity)) ? activity : null;
  }

  async deleteRecurrence(occurrence: PlannedActivity, selection: UpdateSelection): Saved {
    return (await this.api.deleteOccurrence(occurrence, selection)) ? occurrence : null;
  }

  // Events

  async createEvent(event: PlanEvent): Saved<PlanEvent> {
    if (isStageRace(event.type) || isTriathlon(event.type)) return this.createOrUpdateStageOrTriathlon(event, 'create');
    const date = event.date ? toStoredDay(event.date) : todayOf(this.members);
    const activity = this.createPlannedActivity({ ...raceFields(event), id: event.id, date, actualNotes: '' });
    return (await this.api.addPlannedActivity(activity)) ? event : null;
  }

  /** For a single event, or one stage or leg. */
  async updateNonStageEvent(activity: PlannedActivity, values: EventFormValues): Saved {
    const edited = this.copy(activity, withResult(activity, raceFields(values)));
    return this.update(activity, edited, { ...this.scheduleOf(activity), date: values.date ?? edited.date });
  }

  /**
   * Changes a stage race or a triathlon as a whole, and keeps its stages. `read` gives the values once this device knows
   * what others have made of the race: what the rider has left alone stays like that.
   */
  async updateStageEvent(raceId: string, read: () => EventFormValues): Saved<PlanEvent> {
    if (!(await this.api.refreshStageRace(raceId))) return null;
    const values = read();
    const stages = stagesOfEdited(values, await this.stagesOf(raceId), this.members.loggedInMember.isMetric);
    const event = createEvent(values, stages);
    return this.createOrUpdateStageOrTriathlon(event, 'update');
  }

  async createOrUpdateStageOrTriathlon(event: PlanEvent, mode: 'create' | 'update'): Saved<PlanEvent> {
    const model = toStageEventModel(event, this.members.loggedInMember.id, await this.stagesOf(event.id));
    return (await this.api.addOrUpdateStageRace(model, mode)) ? event : null;
  }

  private stagesOf(plannedActivityGroupId: string) {
    return this.plannedActivities.getAll({ plannedActivityGroupId });
  }

  /** The activity gets the form's id, so a second attempt makes no second activity. */
  private async add(draft: PlannedActivity, schedule: Schedule, formId: string = crypto.randomUUID()): Saved {
    const activity = this.copy(draft, { id: formId });
    await hydrateEntity(activity, schedule, UpdateSelection.ThisOnly, idsOfSeriesFrom(formId)[0]);
    const series = activity.calendarRecurrence;
    const unconfirmed = this.unconfirmed.get(formId);
    this.unconfirmed.set(formId, series);
    const empty = this.createPlannedActivity({ id: formId, updated: fromMilliseconds(0) });
    // The rider may have switched between a single activity and a series.
    const sending = series
      ? this.api.addCalendarRecurrence(activity, series, unconfirmed === null ? formId : undefined)
      : this.api.addPlannedActivity(activity, empty, unconfirmed?.endingBefore(unconfirmed.startDate));
    if (!(await sending)) return null;
    this.unconfirmed.delete(formId);
    return this.current(activity);
  }

  private async update(
    activity: PlannedActivity,
    edited: PlannedActivity,
    schedule: Schedule,
    selection = UpdateSelection.ThisOnly,
  ): Saved {
    const isSent = activity.isRecurring
      ? await this.updateOccurrence(activity, edited, schedule, selection)
      : await this.updateSingle(activity, edited, schedule);
    return isSent ? this.current(edited) : null;
  }

  /** An occurrence leaves its series: alone, or with all that follow it for a new one. */
  private async updateOccurrence(
    activity: PlannedActivity,
    edited: PlannedActivity,
    entered: Schedule,
    selection: UpdateSelection,
  ): Promise<boolean> {
    const known = activity.toJS();
    const schedule = withMovedRule(entered, activity.date, this.recurrenceOf(activity));
    const seriesId = this.recurrences.idOfNextFrom(activity);
    const successorId = willRepeat(activity, schedule, selection) ? seriesId : undefined;
    if (!(await this.api.refreshSeries(activity, selection, successorId))) return false;
    const old = this.recurrences.seriesOf(activity);
    edited.calendarRecurrence = old;
    // Another device may have made a single activity of this day, which the new series then leaves out.
    const single = successorId && old?.excludedIndices.includes(activity.recurrenceIndex ?? -1) && this.copy(edited);
    if (single) await hydrateEntity(single, schedule, UpdateSelection.ThisOnly, seriesId);
    const rest = seriesWithout(edited, selection);
    await hydrateEntity(edited, schedule, selection, seriesId);
    const series = edited.calendarRecurrence;
    return series
      ? this.api.updateCalendarRecurrence(series, rest, single ? { row: single, known } : undefined)
      : this.api.updateCalendarRecurrenceToPlannedActivity({ row: edited, known }, rest);
  }

  private async updateSingle(activity: PlannedActivity, edited: PlannedActivity, entered: Schedule): Promise<boolean> {
    const known = activity.toJS();
    // The series that a single activity begins goes on as it is, unless the rider has changed its rule. One that holds
    // the activity's own day has taken its place: by an earlier attempt, whose answer was lost.
    const begun = this.recurrences.begunBy(activity);
    const isBeside = begun?.excludedIndices.includes(0);
    const keepsRule = isBeside && sameValues(entered.recurrence, this.recurrenceOf(activity));
    const schedule = keepsRule ? { ...entered, recurrence: NO_REPEAT } : entered;
    const seriesId = this.recurrences.idOfNextFrom(activity);
    await hydrateEntity(edited, schedule, UpdateSelection.ThisOnly, seriesId, begun);
    const series = edited.calendarRecurrence;
    const replaced = begun && !keepsRule && begun.id !== series?.id ? begun.endingBefore(begun.startDate) : null;
    if (series && !this.staysBeside(series, edited, !!replaced))
      return this.api.updatePlannedActivityToCalendarRecurrence(edited, series);
    const changed = [series?.excluding(0), replaced].filter((each) => !!each);
    return changed.length > 0
      ? this.api.updateCalendarRecurrenceToPlannedActivity({ row: edited, known }, ...changed)
      : this.api.updatePlannedActivity(edited, known);
  }

  /**
   * Whether an activity that is made to repeat stays, and the series leaves out its day. One that is done does, and one of
   * a plan, which goes on moving it around time off and adapting it, and one that has stayed beside a series before.
   */
  private staysBeside(series: CalendarRecurrence, activity: PlannedActivity, hasStayed: boolean): boolean {
    const { customPlanId, plannedActivityGroupId, workoutRecordId, isManualComplete } = activity;
    const isOfPlan = customPlanId !== null || plannedActivityGroupId !== null;
    return isOfPlan || hasStayed || this.recurrences.entities.has(series.id) || !!workoutRecordId || isManualComplete;
  }

  /** The object that the calendar shows for an activity that has just been saved. */
  private current(saved: PlannedActivity): PlannedActivity {
    const occurrences = this.expander.recurringPlannedActivitiesById.get(saved.recurrenceId ?? '');
    return this.plannedActivities.entities.get(saved.id) ?? occurrences?.[0] ?? saved;
  }

  private createPlannedActivity(fields: Partial<PlannedActivityFields>): PlannedActivity {
    const { id } = this.members.loggedInMember;
    return this.plannedActivities.createDomainEntity({ memberId: id, creatorId: id, ...fields });
  }

  private copy(activity: PlannedActivity, changes: Partial<PlannedActivityFields> = {}): PlannedActivity {
    return this.plannedActivities.createDomainEntity({
      ...activity.toJS(),
      recurrenceId: activity.recurrenceId,
      recurrenceIndex: activity.recurrenceIndex,
      calendarRecurrence: this.recurrences.seriesOf(activity),
      updated: utcNow(),
      ...changes,
    });
  }

  /** The schedule that leaves the activity where it is. */
  private scheduleOf(activity: PlannedActivity): Schedule {
    const { date, timeOfDay } = activity;
    return { date, timeOfDay, recurrence: this.recurrenceOf(activity) };
  }
}

/** An activity that is planned as the chosen workout already keeps its name and its stress. */
function takeChosenWorkout(activity: PlannedActivity, { workoutState }: WorkoutFormValues): void {
  const { inside, outside, selection } = workoutState;
  const chosen = selection === 'inside' ? inside : outside;
  if (!chosen || (chosen.id === activity.workoutId && !activity.isOpenRide)) return;
  activity.setWorkout(chosen);
  if (inside && inside.id !== chosen.id) activity.originalWorkoutId = inside.id;
}

export function raceFields(event: Omit<EventFormValues, 'eventId'>): Partial<PlannedActivityFields> {
  return withoutAbsent({
    ...(event.intensity && convertTssAndIntensityToStressValueType(event)),
    name: event.name,
    racePriority: event.race,
    discipline: event.type,
    duration: event.duration?.asSeconds() ? event.duration : undefined,
    notes: event.description,
  });
}

/**
 * The calendar shows the result of an activity that was marked as done, so what the rider corrects in its plan is
 * corrected there too. The result of one with a ride is what was recorded.
 */
function withResult(activity: PlannedActivity, changes: Partial<PlannedActivityFields>): typeof changes {
  if (!activity.isManualComplete || activity.workoutRecordId) return changes;
  const known = activity.toJS();
  const { duration, notes, stressEstimateType, stressEstimateValue } = changedFields({ ...known, ...changes }, known);
  const result = {
    actualDuration: duration,
    actualNotes: notes,
    actualStressEstimateType: stressEstimateType,
    actualStressEstimateValue: stressEstimateValue,
  };
  return { ...changes, ...withoutAbsent(result) };
}

/**
 * The form of an open ride has no field for its stress. So when the rider corrects the length of a completed one, the
 * stress follows, at the intensity of the workout that the ride replaces: the planned stress is a goal for any length.
 */
async function followLength(corrected: PlannedActivity, before: PlannedActivity): Promise<void> {
  if (corrected.actualStressEstimateType === StressEstimateType.Uir) return;
  const { tss, duration } = (await corrected.loadWorkout()) ?? { tss: before.tss, duration: before.displayDuration };
  const share = corrected.displayDuration.asSeconds() / duration.asSeconds();
  corrected.actualStressEstimateValue = Math.round(tss * share);
}
