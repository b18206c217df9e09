/*
 * Holds one planned activity as an observable row and derives from it what the calendar shows:
 * completion, stress, intensity, duration and the state of pushes to outside services. Related
 * workouts and rides come through the service, which is optional; without it the activity still
 * works as plain data, but has no related entities and does not convert levels to factors. The
 * `lazy` getters ask for an entity and give null until it is there. For most figures a matched
 * ride goes first, then values entered by hand, then the plan.
 */
import { type DateTime, type Duration, durationOf, isDateTime, isDuration, utcNow } from '@app/core/dates/DateTime';
import { BY_UTC, dayIdOf, parseDay, startOfDayIn, todayOf } from '@app/core/dates/StoredDay';
import {
  ActivityType,
  ExternalWorkoutProviderType,
  OpenType,
  RacePriority,
  StressEstimateType,
} from '@app/core/enumerations';
import { calculateIntensity, estimateTss, intensities } from '@app/core/training/trainingStress';
import { lazyEntity, notReadYet } from '@app/data/services/lazyEntity';
import { type DbPlannedActivity, plannedActivityTable } from '@app/data/tables/calendarTables';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';
import { action, makeObservable, observableRef } from 'mobx';
import { LazyLookup } from '../entities/LazyLookup';
import { observableRow } from '../entities/observableRow';
import type { ExternalWorkoutSyncRecord } from '../outside-services/ExternalWorkoutSyncRecordService';
import type { WorkoutRecord } from '../rides/WorkoutRecord';
import type { CalendarRecurrence } from '../scheduling/CalendarRecurrence';
import { estimateDurationFromSwimDistance } from '../training-stress/estimates';
import type { PartialWorkout } from '../workouts/PartialWorkout';
import type { Workout } from '../workouts/Workout';
import type { PlannedActivityService } from './PlannedActivityService';

/**
 * The three fields that are added to the columns of the table. They are not part of the row, so
 * the constructor, `clone` and `equals` each handle them separately.
 */
export interface PlannedActivityFields extends DbPlannedActivity {
  calendarRecurrence: CalendarRecurrence | null;
  recurrenceId: string | null;
  recurrenceIndex: number | null;
}

/**
 * At most one of the two flags is true, since a provider that has received the workout will not
 * get it again.
 */
export interface ProviderPushNotification {
  readonly type: ExternalWorkoutProviderType;
  readonly wasPushed: boolean;
  readonly willPush: boolean;
}

/** Wahoo fetches the workouts of today and of this many further days by itself, and leaves no record of it. */
const WAHOO_DAYS_AHEAD = 3;

/** A clone does not carry these fields: a form that saves a clone has to restore them. */
const NOT_CLONED = { groupWorkoutRoomId: null, discipline: null, originalDayOfWeek: null, isRecoveryWeek: false };

/**
 * Built from the table, so a new column takes part in `equals` without further work. Fields that a
 * clone drops have to be left out, or an unedited clone would differ from its source. The
 * recurrence itself is compared in `equals`, as it has its own notion of equality.
 */
const COMPARED = [
  ...plannedActivityTable.columnsArray.map(({ propertyName }) => propertyName as keyof DbPlannedActivity),
  ...(['recurrenceId', 'recurrenceIndex'] as const),
].filter((field) => field !== 'customPlanId' && !(field in NOT_CLONED));

/** One entry on the member's calendar: a workout, an open ride, an event, or an activity of another sport. */
export class PlannedActivity extends observableRow(plannedActivityTable) implements PlannedActivityFields {
  /** Shown in place of the name while the scheduling form previews an open ride. */
  previewedName: string | null = null;
  /** The day on which the activity stood before an edit moved it. */
  originalDate: DateTime | null = null;
  calendarRecurrence: CalendarRecurrence | null;
  recurrenceId: string | null;
  /** Counts from 0 within the recurrence; -1 marks an event that was created outside of any. */
  recurrenceIndex: number | null;
  /** A pending adaptation of the plan would change this activity. */
  needsAdaptation = false;

  /**
   * Private to the instance, so each clone does its own lookup.
   */
  readonly #syncRecords = new LazyLookup<readonly ExternalWorkoutSyncRecord[]>();

  /**
   * `declare` only narrows the type. A real field here could be initialised after the base
   * constructor and wipe out the service that was passed to it.
   */
  declare readonly service?: PlannedActivityService;

  constructor(fields: Partial<PlannedActivityFields>, service?: PlannedActivityService) {
    super(
      fields,
      {
        id: crypto.randomUUID(),
        created: utcNow(),
        updated: utcNow(),
        date: todayOf(service?.memberService),
        duration: durationOf(0),
        isManualComplete: false,
        isRecoveryWeek: false,
        name: '',
        notes: '',
        openType: OpenType.None,
        racePriority: RacePriority.None,
        stressEstimateType: StressEstimateType.None,
        stressEstimateValue: 0,
        type: ActivityType.Cycling,
      },
      service,
    );
    // These have to be set before `makeObservable`, which expects the fields it annotates to
    // exist.
    this.calendarRecurrence = fields.calendarRecurrence ?? null;
    this.recurrenceId = fields.recurrenceId ?? null;
    this.recurrenceIndex = fields.recurrenceIndex ?? null;
    makeObservable(this, {
      previewedName: observableRef,
      originalDate: observableRef,
      calendarRecurrence: observableRef,
      recurrenceId: observableRef,
      recurrenceIndex: observableRef,
      needsAdaptation: observableRef,
      setOriginalDate: action,
      setWorkout: action,
      setPreviewedName: action,
      setWorkoutId: action,
      setNeedsAdaptation: action,
    });
  }

  setOriginalDate(date: DateTime | null): void {
    this.originalDate = date;
  }

  /**
   * Takes over the planned figures of the workout in one action, so that observers do not see a
   * mixture of old and new. Values entered by hand stay as they are.
   */
  setWorkout(workout: Pick<PartialWorkout, 'id' | 'name' | 'duration' | 'tss'>): void {
    this.workoutId = workout.id;
    this.name = workout.name;
    // Cloned, so that a later change to this duration does not reach the workout.
    this.duration = workout.duration.clone();
    // The type has to change along with the value. If a level had been set before, the workout's
    // stress would be read as a level.
    this.stressEstimateType = StressEstimateType.Tss;
    this.stressEstimateValue = workout.tss;
  }

  setPreviewedName(name: string | null): void {
    this.previewedName = name;
  }

  /**
   * Changes the reference alone: name, duration and stress keep their values, unlike with
   * `setWorkout`.
   */
  setWorkoutId(id: number | null): void {
    this.workoutId = id;
  }

  setNeedsAdaptation(needsAdaptation: boolean): void {
    this.needsAdaptation = needsAdaptation;
  }

  clone(): PlannedActivity {
    const { recurrenceId, recurrenceIndex } = this;
    const calendarRecurrence = this.calendarRecurrence?.clone();
    // The order matters: `NOT_CLONED` has to follow the row to override its values. The previewed
    // name, original date and adaptation flag are not passed on, so they start afresh in the
    // clone.
    const fields = { ...this.toJS(), ...NOT_CLONED, recurrenceId, recurrenceIndex, calendarRecurrence };
    return new PlannedActivity(fields, this.service);
  }

  equals(other: PlannedActivity): boolean {
    const [own, others] = [this.calendarRecurrence, other.calendarRecurrence];
    // Two missing recurrences are equal, while one missing and one present are not.
    const isSameRecurrence = own && others ? own.equals(others) : own === others;
    return isSameRecurrence && COMPARED.every((field) => comparable(this[field]) === comparable(other[field]));
  }

  // Related entities

  get lazyWorkout(): Workout | null {
    return lazyEntity(this.service?.workoutService, this.workoutId);
  }

  get lazyPartialWorkout(): PartialWorkout | null {
    return lazyEntity(this.service?.partialWorkoutService, this.workoutId);
  }

  get lazyFullPlannedActivity(): PlannedActivity | null {
    return lazyEntity(this.service, this.id);
  }

  get lazyPartialWorkoutRecord(): WorkoutRecord | null {
    return lazyEntity(this.service?.workoutRecordService, this.workoutRecordId || null);
  }

  /** For everybody but screens, like the service's `get`. */
  async loadWorkout(): Promise<Workout | null> {
    return (this.workoutId && (await this.service?.workoutService.get(this.workoutId))) || null;
  }

  /** The matched ride, if it is cached. Reading this starts no load. */
  get workoutRecord(): WorkoutRecord | null {
    const { service, workoutRecordId: id } = this;
    if (!service || !id) return null;
    const rides = service.workoutRecordService;
    // Tells apart two reasons for a missing ride: if the id has been read, there is no such ride
    // and the answer is null; otherwise it is too early to say. A screen that needs the ride has
    // to read `lazyPartialWorkoutRecord`, which requests it.
    return rides.entities.get(id) ?? (rides.hasRead(id) ? null : notReadYet(`The ride ${id}`));
  }

  get workoutPoints(): readonly CoursePoint[] | null {
    // The full workout is asked for only while the partial one is not available.
    return (this.lazyPartialWorkout ?? this.lazyWorkout)?.points ?? null;
  }

  // Day and completion

  /** The start of the planned day in the member's time zone. */
  get renderDate(): DateTime {
    return this.service ? startOfDayIn(this.date, this.service.memberService.timezoneId) : this.date.clone();
  }

  get displayedTimeOfDay(): Duration | null {
    // An occurrence takes the time of its recurrence, even if that is null, and its own time of
    // day is then ignored.
    return this.calendarRecurrence ? this.calendarRecurrence.timeOfDate : this.timeOfDay;
  }

  get isComplete(): boolean {
    return this.workoutRecord !== null || this.isManualComplete;
  }

  get isSkipped(): boolean {
    // Compares day ids as text, so their order as text has to match the order of the days. An open
    // activity of today is not skipped yet.
    return !this.isComplete && dayIdOf(this.date) < this.#todayId;
  }

  get isInCurrentWeek(): boolean {
    return this.date.isSame(parseDay(this.#todayId), 'isoWeek');
  }

  get #todayId(): string {
    return this.service?.memberService.todayId ?? dayIdOf(todayOf());
  }

  get isRecurring(): boolean {
    // A missing index is treated like -1, so 0 is the first value that counts as recurring.
    return this.calendarRecurrence !== null || (this.recurrenceIndex ?? -1) >= 0;
  }

  get isOpenRide(): boolean {
    return this.openType === OpenType.GroupRide || this.openType === OpenType.SoloRide;
  }

  get isOutside(): boolean {
    // The ride decides once there is one, whatever the workout says. While neither is loaded the
    // answer is false.
    return (this.workoutRecord ?? this.lazyPartialWorkout)?.isOutside ?? false;
  }

  // Stress, intensity and duration. "Estimated" is planned, "actual" was entered by hand, and "potential" is what the
  // plan had asked of an activity that is complete.

  get estimatedTss(): number {
    return getPlannedActivityEstimatedTss(this.stressEstimateType, this.stressEstimateValue, this.duration);
  }

  get actualTss(): number | null {
    const { duration, actualDuration, actualStressEstimateValue: value, actualStressEstimateType: type } = this;
    // A 0 entered by hand is kept as 0 here, whereas the helper would turn it into null.
    return value === 0 ? 0 : getPlannedActivityActualTss(duration, actualDuration, value, type);
  }

  get potentialTss(): number | null {
    return this.isComplete ? this.estimatedTss : null;
  }

  /** The value that the calendar shows and sums. */
  get tss(): number {
    // A ride without a stress value counts as 0 and does not fall back to the plan.
    if (this.workoutRecord) return this.workoutRecord.tss ?? 0;
    // `||` passes over an entered 0: with 80 planned and 0 entered the result is 80, with 250
    // entered it is 250.
    return (this.isManualComplete && this.actualTss) || this.estimatedTss || 0;
  }

  get estimatedIntensityFactor(): number | null {
    return this.#isLevel(this.stressEstimateType) ? factorOfLevel(this.stressEstimateValue) : null;
  }

  get actualIntensityFactor(): number | null {
    const value = this.actualStressEstimateValue;
    return value !== null && this.#isLevel(this.actualStressEstimateType) ? factorOfLevel(value) : null;
  }

  get potentialIntensityFactor(): number | null {
    // The workout's factor goes before the one derived from the planned level.
    return this.isComplete ? (this.lazyPartialWorkout?.intensityFactor ?? this.estimatedIntensityFactor) : null;
  }

  get intensityFactor(): number | null {
    const measured = this.workoutRecord ?? this.lazyPartialWorkout;
    // Once a ride or workout is there, its factor is final, even if null. The levels are consulted
    // only without either.
    return measured ? measured.intensityFactor : this.actualIntensityFactor || this.estimatedIntensityFactor || null;
  }

  get estimatedIntensity(): number {
    const factor = this.estimatedIntensityFactor;
    // Without a level there is no factor to calculate with, so the bare stress value is used: 80
    // stays 80.
    return factor === null ? this.stressEstimateValue : calculateIntensity(factor, this.duration);
  }

  get actualIntensity(): number | null {
    const factor = this.actualIntensityFactor;
    if (factor === null || !this.#isLevel(this.actualStressEstimateType)) return this.actualStressEstimateValue;
    // Uses the planned duration if none was entered.
    return calculateIntensity(factor, this.actualDuration ?? this.duration);
  }

  get potentialIntensity(): number | null {
    return this.isComplete ? (this.lazyPartialWorkout?.intensity ?? this.estimatedIntensity) : null;
  }

  get intensity(): number | null {
    // A ride without an intensity borrows that of the workout, but not the planned estimate.
    if (this.workoutRecord) return this.workoutRecord.intensity ?? this.lazyPartialWorkout?.intensity ?? null;
    const actual = this.isComplete ? this.actualIntensity : null;
    // The workout's intensity goes before the one entered by hand, which in turn goes before the
    // estimate.
    return this.lazyPartialWorkout?.intensity ?? actual ?? this.estimatedIntensity;
  }

  get displayDuration(): Duration {
    const { isManualComplete, actualDuration, duration } = this;
    // A swim can be planned by distance alone. Its duration of 0 is then replaced by an estimate,
    // such as 1200 seconds for a distance of 1000.
    if (this.type === ActivityType.Swimming && duration.asSeconds() === 0) {
      if (!isManualComplete) return estimateDurationFromSwimDistance(this.distance ?? 0);
      // An entered distance of 0 falls back to the planned one. If a duration was entered, no
      // estimate is made and the last line returns that duration.
      const distance = this.actualDistance || this.distance;
      if (distance && !actualDuration?.asSeconds()) return estimateDurationFromSwimDistance(distance);
    }
    return this.workoutRecord?.displayDuration ?? (isManualComplete && actualDuration ? actualDuration : duration);
  }

  #isLevel(type: StressEstimateType | null): boolean {
    return !!this.service && type === StressEstimateType.Uir;
  }

  // Pushes to outside services

  get externalWorkoutSyncRecord(): readonly ExternalWorkoutSyncRecord[] {
    const { service, date, isRecurring } = this;
    if (!service) return [];
    // The records of an occurrence are filed under its recurrence, so the date is needed to tell
    // the occurrences apart. It is also part of the key, so that moving the activity leads to a
    // new lookup.
    const id = isRecurring ? (this.recurrenceId ?? this.id) : this.id;
    const column = isRecurring ? 'calendarRecurrenceId' : 'plannedActivityId';
    const find = () => service.externalWorkoutSyncRecordService.findRecordsByType(id, date, column);
    return this.#syncRecords.read(`${id} ${date.valueOf()}`, find) ?? [];
  }

  get providerSyncStatus(): ReadonlyMap<ExternalWorkoutProviderType, boolean> {
    // If a provider has several records, the last one decides.
    return new Map(this.externalWorkoutSyncRecord.map(({ providerType, syncSuccess }) => [providerType, syncSuccess]));
  }

  get providerPushNotifications(): ProviderPushNotification[] {
    // Drops a provider with neither flag, such as one whose push can no longer happen because the
    // day has passed.
    return this.#pushProviders
      .map((type) => ({ type, wasPushed: this.wasPushedToProvider(type), willPush: this.willPushToProvider(type) }))
      .filter(({ wasPushed, willPush }) => wasPushed || willPush);
  }

  wasPushedToProvider(provider: ExternalWorkoutProviderType): boolean {
    // Follows from the date alone, as there are no records to consult: 0 to 3 days ahead count as
    // pushed, while 4 days ahead or yesterday do not.
    if (provider === ExternalWorkoutProviderType.Wahoo)
      return this.#daysAhead >= 0 && this.#daysAhead <= WAHOO_DAYS_AHEAD;
    return this.providerSyncStatus.get(provider) ?? false;
  }

  willPushToProvider(provider: ExternalWorkoutProviderType): boolean {
    // Today still qualifies, the past does not. A failed attempt counts as not pushed, so the push
    // is still announced.
    return this.#pushProviders.includes(provider) && this.#daysAhead >= 0 && !this.wasPushedToProvider(provider);
  }

  /** Only outside workouts are pushed. */
  get #pushProviders(): readonly ExternalWorkoutProviderType[] {
    const member = this.service?.memberService.current;
    // Stays empty until the workout has loaded, because only then is it known to be an outside
    // one.
    return member && this.lazyPartialWorkout?.isOutside ? member.connectedPushProviders : [];
  }

  /** The web service pushes by UTC days. */
  get #daysAhead(): number {
    // Today is 0, and earlier days are negative.
    return this.date.diff(todayOf(BY_UTC), 'days');
  }
}

export function getPlannedActivityEstimatedTss(
  type: StressEstimateType | null,
  value: number,
  duration: Duration,
): number {
  // Only a level depends on the duration: 7 over an hour gives 72. A value of any other type is
  // returned unchanged.
  return type === StressEstimateType.Uir ? estimateTss(value, duration) : value;
}

/** Unlike `PlannedActivity.actualTss`, this treats a value of 0 as missing. */
export function getPlannedActivityActualTss(
  duration: Duration,
  actualDuration: Duration | null,
  actualValue: number | null,
  actualType: StressEstimateType | null,
): number | null {
  // The entered type decides how the value is read: level 10 over an entered half hour gives 50.
  // Without an entered duration the planned one is used.
  return actualValue ? getPlannedActivityEstimatedTss(actualType, actualValue, actualDuration ?? duration) : null;
}

function factorOfLevel(level: number): number | null {
  // Needs an exact match; a value that is not in the table of levels gives null instead of the
  // nearest factor.
  return intensities.find(({ value }) => value === level)?.computed ?? null;
}

/**
 * Dates and durations are objects, which `===` would compare by identity, so they are reduced to
 * milliseconds. Undefined becomes null, so that a field left out equals one that was set to null.
 */
function comparable(value: unknown): unknown {
  if (isDuration(value)) return value.asMilliseconds();
  return isDateTime(value) ? value.valueOf() : (value ?? null);
}
