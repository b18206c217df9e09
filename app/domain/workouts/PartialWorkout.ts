import { durationOf } from '@app/core/dates/DateTime';
import type { ProgressionId } from '@app/core/enumerations';
import { calculateIntensity } from '@app/core/training/trainingStress';
import {
  ACTIVE_RECOVERY_WORKOUT_TYPE_ID,
  OUTSIDE_WORKOUT_TYPE_ID,
  RAMP_TEST_ID,
  TEST_WORKOUT_TYPE_ID,
} from '@app/core/training/workoutIds';
import { lazyEntity, notReadYet } from '@app/data/services/lazyEntity';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { partialWorkoutTable } from '@app/data/tables/workoutTables';
import { type CoursePoint, isFreeRide } from '@app/formats/workout-file/WorkoutFile';
import { computed, makeObservable, observableRef } from 'mobx';
import { observableFields } from '../entities/observableRow';
import { Roles } from '../member/Roles';
import type { Ridegrade, RidegradeEntityService } from './RidegradeEntityService';
import type { Workout } from './Workout';
import type { WorkoutService } from './WorkoutService';

export type DbPartialWorkout = RowOf<typeof partialWorkoutTable>;

type PlainFields = Omit<DbPartialWorkout, 'progressionId' | 'rungmark'>;

const PLAIN_FIELDS = partialWorkoutTable.columnsArray
  .map(({ propertyName }) => propertyName)
  .filter((name): name is keyof PlainFields => name !== 'progressionId' && name !== 'rungmark');

export const CATALOGUE_CREATOR_ID = 1;

/** Both are null for a test and for a ride without targets. */
export interface WorkoutLevel {
  readonly progressionId: ProgressionId | null;
  readonly rungmark: number | null;
}

/** A workout's summary, as lists and cards need it: everything but its texts and intervals. */
export class PartialWorkout extends observableFields<PlainFields>(PLAIN_FIELDS) {
  /** The stored zone. Read `progressionId`, which knows when it does not apply. */
  _progressionId: ProgressionId | null;
  /** The stored level. Read `rungmark`. */
  _rungmark: number | null;

  declare readonly service?: WorkoutService;

  constructor(row: DbPartialWorkout, service?: WorkoutService) {
    super({ ...row, duration: row.duration ?? durationOf(0) }, {}, service);
    this._progressionId = row.progressionId ?? null;
    this._rungmark = row.rungmark ?? null;
    makeObservable(this, {
      _progressionId: observableRef,
      _rungmark: observableRef,
      points: computed,
      outsideWorkout: computed,
    });
  }

  get workoutService(): WorkoutService | undefined {
    return this.service;
  }

  get ridegradeService(): RidegradeEntityService | undefined {
    return this.service?.ridegradeService;
  }

  override toJS(): DbPartialWorkout {
    return { ...super.toJS(), progressionId: this._progressionId, rungmark: this._rungmark };
  }

  get fullWorkout(): Workout | null {
    return lazyEntity(this.workoutService, this.id);
  }

  get points(): CoursePoint[] {
    return getWorkoutPoints(this.coursePoints ?? '');
  }

  get intensity(): number {
    return calculateIntensity(this.intensityFactor, this.duration);
  }

  get isCustom(): boolean {
    return this.creatorId !== CATALOGUE_CREATOR_ID;
  }

  get isOutside(): boolean {
    return this.type === OUTSIDE_WORKOUT_TYPE_ID;
  }

  get isInside(): boolean {
    return !this.isOutside;
  }

  get isRampTest(): boolean {
    return this.id === RAMP_TEST_ID;
  }

  get isTest(): boolean {
    return this.type === TEST_WORKOUT_TYPE_ID;
  }

  get isFreeRide(): boolean {
    return isFreeRide(this.points);
  }

  get isRecovery(): boolean {
    return this.type === ACTIVE_RECOVERY_WORKOUT_TYPE_ID;
  }

  get hasOutside(): boolean {
    return !!this.outsideEquivalentId || this.isOutside || this.outsideWorkout !== null;
  }

  /** Among the cached workouts: the named outside version, else one of the same zone and level that is long enough. */
  get outsideWorkout(): Workout | null {
    const workouts = this.workoutService;
    if (!workouts || this.isOutside || this.isRampTest) return null;
    const named = this.outsideEquivalentId && workouts.entities.get(this.outsideEquivalentId);
    if (named) return named;
    // Without a zone, it would be the equal of every workout whose rating is still loading.
    if (this.progressionId === null) return null;
    const minutes = Math.max(60, Math.ceil(this.duration.asMinutes() / 30) * 30);
    const isEquivalent = (other: Workout) =>
      other.isOutside &&
      other.duration.asMinutes() === minutes &&
      other.progressionId === this.progressionId &&
      other.rungmark === this.rungmark;
    return workouts.entityList.find(isEquivalent) ?? null;
  }

  get shouldUseRidegradesV2(): boolean {
    return this.workoutService?.memberService.current?.hasRole(Roles.RidegradesV2EarlyAccess) ?? false;
  }

  /** The workout's zone, for screens. Tests have none. Everybody else awaits `loadLevel`. */
  get progressionId(): ProgressionId | null {
    return this.followLevel().progressionId;
  }

  /** The workout's level in its zone, for screens. */
  get rungmark(): number | null {
    return this.followLevel().rungmark;
  }

  async loadLevel(): Promise<WorkoutLevel> {
    if (this.shouldUseRidegradesV2) await this.ridegradeService?.loadPrimary(this.id);
    return this.knownLevel;
  }

  /** Null while the rating loads. */
  get primaryLevel(): Ridegrade | null {
    const ratings = this.ridegradeService;
    if (!ratings) return null;
    if (!ratings.hasLoadedPrimaryWorkoutId(this.id)) {
      notReadYet(`The level of workout ${this.id}`);
      ratings.enqueuePrimaryRidegradesToLoad(this.id);
    }
    return ratings.primaryWorkoutIdMap.get(this.id)?.[0] ?? null;
  }

  /** The ratings in all zones; null while they load. */
  get levels(): readonly Ridegrade[] | null {
    const ratings = this.ridegradeService;
    if (!ratings) return null;
    if (ratings.hasLoadedWorkoutId(this.id)) return ratings.workoutIdMap.get(this.id) ?? null;
    notReadYet(`The levels of workout ${this.id}`);
    ratings.enqueueRidegradesToLoad(this.id);
    return null;
  }

  private followLevel(): WorkoutLevel {
    if (this.shouldUseRidegradesV2) void this.primaryLevel;
    // Other riders' levels need no loading, but a caller that would read too early is to be noticed with any rider.
    else if (this.ridegradeService) notReadYet(`The level of workout ${this.id}`);
    return this.knownLevel;
  }

  private get knownLevel(): WorkoutLevel {
    if (this.isRampTest || this.isTest) return { progressionId: null, rungmark: null };
    if (!this.shouldUseRidegradesV2) return { progressionId: this._progressionId, rungmark: this._rungmark };
    const primary = this.ridegradeService?.primaryWorkoutIdMap.get(this.id)?.[0];
    return { progressionId: primary?.progressionId ?? null, rungmark: primary?.value ?? null };
  }
}

/** Reads "0,50;300,75": seconds and percent of FTP for each point. */
export function getWorkoutPoints(text: string): CoursePoint[] {
  return text.split(';').map((point) => {
    const [seconds, ftpPercent] = point.split(',');
    return { seconds: Number(seconds), ftpPercent: Number(ftpPercent) };
  });
}

/** A saved row with its zone and level under the names by which a cached workout holds them. */
export function withStoredLevel(row: Partial<DbPartialWorkout>): object {
  return {
    ...row,
    ...('progressionId' in row && { _progressionId: row.progressionId }),
    ...('rungmark' in row && { _rungmark: row.rungmark }),
  };
}
