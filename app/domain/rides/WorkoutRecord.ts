/*
 * Wraps one stored ride row and derives from it what screens show. Values that need only the row,
 * such as the intensity factor, are worked out here. The rest goes through the optional service to
 * the calendar, workouts, surveys and classifications. Without that service, these lookups give
 * null and dates keep the zone of the row. The potential values all rest on the partial workout,
 * so they are null whenever it is.
 */
import type { DateTime, Duration } from '@app/core/dates/DateTime';
import { calculateIntensity } from '@app/core/training/trainingStress';
import { isIntroId, isTestId, RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { MomentLocale } from '@app/core/translation/locales';
import { lazyEntity, notReadYet } from '@app/data/services/lazyEntity';
import { type DbWorkoutRecord, workoutRecordTable } from '@app/data/tables/activityTables';
import { computed, makeObservable } from 'mobx';
import moment from 'moment-timezone';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { observableRow } from '../entities/observableRow';
import type { Classification, SurveyResponse } from '../surveys/rideOutcomes';
import { calculateKj } from '../training-stress/estimates';
import type { PartialWorkout } from '../workouts/PartialWorkout';
import type { Workout } from '../workouts/Workout';
import type { WorkoutRecordService } from './WorkoutRecordService';

/** The summary of one ride; its seconds are in the ride file. "Potential" values are those of the workout as written. */
export class WorkoutRecord extends observableRow(workoutRecordTable) {
  /**
   * With `declare` the field only gets a narrower type. A plain redeclaration could be initialised
   * to undefined after `super()` and wipe out the service passed there.
   */
  declare readonly service?: WorkoutRecordService;

  constructor(row: DbWorkoutRecord, service?: WorkoutRecordService) {
    super(row, {}, service);
    makeObservable(this, { matchedActivity: computed });
  }

  getDbWorkoutRecord(): DbWorkoutRecord {
    return this.toJS();
  }

  get name(): string {
    return this.outsideWorkoutName ?? this.lazyPartialWorkout?.name ?? '';
  }

  /** The start of the ride in the member's time zone and the display language. */
  get renderDate(): DateTime {
    // Moments are mutable, so a caller gets a clone and cannot shift the row's own date.
    if (!this.service) return this.dateTime.clone();
    // The instant stays the same, but the day may not: 23:30 UTC on 10 March is 08:30 on 11 March
    // in Tokyo. WorkoutRecordService lists rides under this day.
    return moment
      .tz(this.dateTime, this.service.memberService.timezoneId)
      .locale(MomentLocale[activeLanguage().locale]);
  }

  get displayDuration(): Duration {
    // Only a missing active duration falls back to the whole duration; one of zero length is kept.
    return this.activeDuration ?? this.duration;
  }

  get isRampTest(): boolean {
    return this.workoutId === RAMP_TEST_ID;
  }

  get isFTPTest(): boolean {
    return isTestId(this.workoutId);
  }

  get isIntroRide(): boolean {
    return isIntroId(this.workoutId);
  }

  /** The activity that the ride completed, for screens: null while the calendar loads. */
  get matchedActivity(): PlannedActivity | null {
    const planned = this.service?.plannedActivityService;
    if (!planned) return null;
    const matched = planned.entityList.find(({ workoutRecordId }) => workoutRecordId === this.id);
    // A ride without a match gets a final null only once the calendar has loaded. Before that, the
    // answer is marked as not read yet.
    return matched ?? (planned.loaded ? null : notReadYet(`The activity of ride ${this.id}`));
  }

  async loadMatchedActivity(): Promise<PlannedActivity | null> {
    // Queries by ride id instead of searching the loaded list, so the answer does not depend on
    // whether the calendar has loaded.
    const matched = await this.service?.plannedActivityService.fetchEntities({ filter: { workoutRecordId: this.id } });
    return matched?.[0] ?? null;
  }

  /** The ride was done outside, as one of the catalogue's workouts. */
  get isOutsideVlWorkout(): boolean {
    const activity = this.matchedActivity;
    return !!activity?.workoutId && activity.isOutside;
  }

  get intensityFactor(): number {
    const power = this.normalizedPower ?? 0;
    // 200 W at an FTP of 250 gives 0.8. Missing power or an FTP of 0 gives 0, which also avoids a
    // division by zero.
    return this.ftp > 0 && power > 0 ? power / this.ftp : 0;
  }

  get intensity(): number | null {
    // A factor of 0 means that power or FTP is missing, so the intensity is null and not 0.
    return this.intensityFactor ? calculateIntensity(this.intensityFactor, this.displayDuration) : null;
  }

  get potentialIntensityFactor(): number | null {
    return this.lazyPartialWorkout?.intensityFactor ?? null;
  }

  get potentialIntensity(): number | null {
    return this.lazyPartialWorkout?.intensity ?? null;
  }

  get potentialKj(): number | null {
    const workout = this.lazyPartialWorkout;
    return workout && calculateKj(workout.averageFtpPercent, this.ftp);
  }

  get potentialTss(): number | null {
    return this.lazyPartialWorkout?.tss ?? null;
  }

  get lazyWorkout(): Workout | null {
    return lazyEntity(this.service?.workoutService, this.workoutId);
  }

  get lazyMatchedActivityWorkout(): Workout | null {
    return this.matchedActivity?.lazyWorkout ?? null;
  }

  get lazyPartialWorkout(): PartialWorkout | null {
    return lazyEntity(this.service?.partialWorkoutService, this.workoutId);
  }

  get lazyFullWorkoutRecord(): WorkoutRecord | null {
    return lazyEntity(this.service, this.id);
  }

  get lazySurveyResponse(): SurveyResponse | null {
    // Survey responses, like classifications, are looked up by the id of the ride.
    return lazyEntity(this.service?.surveyResponseService, this.id);
  }

  get lazyClassification(): Classification | null {
    return lazyEntity(this.service?.classificationService, this.id);
  }
}
