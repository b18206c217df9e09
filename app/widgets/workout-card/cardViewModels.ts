/*
 * Turns a workout, a planned activity or a catalogue plan's activity into one set of figures and
 * texts that a card can show. The factory picks the view model by the item's class. The base class
 * derives its values from a few getters, such as duration, partialWorkout and intensityFactor, so
 * a subclass that overrides one of them also changes what is derived from it, for example tss and
 * the formatted texts. Figures are computed on access from the item and, for some, from the
 * current member.
 */
import { inject } from '@app/core/container/inject';
import type { Duration } from '@app/core/dates/DateTime';
import { ActivityType, type OpenType } from '@app/core/enumerations';
import { estimateTssFromIntensity } from '@app/core/training/trainingStress';
import { writeNumber } from '@app/core/translation/writeNumber';
import { formatClock } from '@app/core/units/clockTexts';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { writePlannedDistance } from '@app/domain/scheduling/plannedDistance';
import { calculateKj } from '@app/domain/training-stress/estimates';
import { type MemberWorkout, MemberWorkoutService } from '@app/domain/workouts/MemberWorkoutService';
import { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';

/** What a card needs of a catalogue plan's swim, run or other activity that is not a workout. */
export interface PlanActivityItem {
  readonly displayName: string;
  readonly type: ActivityType;
  readonly duration: Duration | null;
  readonly intensity: number | null;
  readonly intensityFactor: number | null;
  readonly distance: number | null;
}

export type WorkoutCardItem = PartialWorkout | PlannedActivity | PlanActivityItem;

/** Gives every kind of item the same read-only surface. It holds no state, so observers follow the item itself. */
export abstract class BaseWorkoutCardViewModel<Item extends WorkoutCardItem = WorkoutCardItem> {
  /**
   * The boolean annotation is needed here and below: a readonly field set to false would otherwise
   * get the literal type false, and a subclass could not override it with true.
   */
  readonly isPlan: boolean = false;
  readonly isPlanned: boolean = false;

  constructor(
    protected readonly item: Item,
    protected readonly members: MemberService,
  ) {}

  abstract get name(): string;
  abstract get duration(): Duration | null;
  abstract get type(): ActivityType;

  /**
   * Null means that the item carries no workout. Then kj, points and intensityOrIf are null,
   * isOutside is false, and tss is either an estimate or 0.
   */
  get partialWorkout(): PartialWorkout | null {
    return null;
  }

  /** The link that puts the workout into the rider's own library. */
  get memberWorkout(): MemberWorkout | null {
    return null;
  }

  get openType(): OpenType | null {
    return null;
  }

  get distance(): string | null {
    return null;
  }

  get durationFormatted(): string | null {
    const { duration } = this;
    return duration && formatClock(duration.asMilliseconds(), 'hh:mm:ss');
  }

  get intensity(): number | null {
    return this.item.intensity;
  }

  /**
   * An intensity of 0 counts as no figure and gives null. Otherwise toFixed() rounds to a whole
   * number, so 84.6 becomes "85".
   */
  get intensityFormatted(): string | null {
    return this.intensity ? this.intensity.toFixed() : null;
  }

  get intensityFactor(): number | null {
    return this.item.intensityFactor;
  }

  get intensityFactorFormatted(): string | null {
    return this.intensityFactor ? writeNumber(this.intensityFactor, 2) : null;
  }

  /**
   * Items without a workout and outside workouts get no label. Without a current member the answer
   * is 'IF'.
   */
  get intensityOrIf(): 'INT' | 'IF' | null {
    if (!this.partialWorkout || this.isOutside) return null;
    return this.members.current?.hasRole(Roles.Intensity) ? 'INT' : 'IF';
  }

  /**
   * For runs and open activities the estimate comes before the workout's own figure. It needs a
   * duration and a factor other than 0; if either is missing, the workout's tss is used, or 0 when
   * there is no workout. The values are read through the getters, so a planned race, whose
   * intensityFactor is null, ends at 0.
   */
  get tss(): number {
    const { intensityFactor, duration } = this;
    const isEstimated = this.type === ActivityType.Running || !!this.openType;
    if (isEstimated && intensityFactor && duration) return estimateTssFromIntensity(intensityFactor, duration);
    return this.partialWorkout?.tss ?? 0;
  }

  get memberFtp(): number {
    return this.members.current?.ftp ?? 0;
  }

  /**
   * Null without a workout. Without a current member the FTP passed on is 0.
   */
  get kj(): number | null {
    return this.partialWorkout && calculateKj(this.partialWorkout.averageFtpPercent, this.memberFtp);
  }

  get isOutside(): boolean {
    return this.partialWorkout?.isOutside ?? false;
  }

  get points(): readonly CoursePoint[] | null {
    return this.partialWorkout?.points ?? null;
  }
}

export class WorkoutCardViewModel extends BaseWorkoutCardViewModel<PartialWorkout> {
  constructor(
    item: PartialWorkout,
    members: MemberService,
    private readonly links: Pick<MemberWorkoutService, 'workoutMap'>,
  ) {
    super(item, members);
  }

  /**
   * The link is looked up on each access and not kept, so one that enters the map after this view
   * model was made is still found.
   */
  override get memberWorkout(): MemberWorkout | null {
    return this.links.workoutMap.get(this.item.id) ?? null;
  }

  get name(): string {
    return this.item.name;
  }

  get duration(): Duration {
    return this.item.duration;
  }

  get type(): ActivityType {
    return ActivityType.Cycling;
  }

  /**
   * Returning the item here is what gives the base class its source for tss, kj, points, isOutside
   * and intensityOrIf.
   */
  override get partialWorkout(): PartialWorkout {
    return this.item;
  }
}

export class PlannedActivityCardViewModel extends BaseWorkoutCardViewModel<PlannedActivity> {
  override readonly isPlanned = true;

  get name(): string {
    return this.item.name;
  }

  get duration(): Duration {
    return this.item.displayDuration;
  }

  get type(): ActivityType {
    return this.item.type;
  }

  override get openType(): OpenType | null {
    return this.item.openType;
  }

  /**
   * A race shows no intensity factor, and the null also keeps tss from making an estimate.
   */
  override get intensityFactor(): number | null {
    return this.item.racePriority ? null : this.item.intensityFactor;
  }

  /**
   * The recorded distance of an outside ride comes first, unless the activity is a race. After
   * that only a swim has a distance: the actual one, or the planned one when the actual one is
   * missing or 0. A swim with an actual distance of 0 and a planned one of 1500 therefore writes
   * 1500. Without a current member, metric units apply.
   */
  override get distance(): string {
    const { workoutRecord: ride, racePriority, actualDistance, distance } = this.item;
    if (ride?.isOutside && ride.distance && !racePriority) return writeNumber(ride.distance, 1);
    const swum = this.type === ActivityType.Swimming && (actualDistance || distance);
    return swum ? writePlannedDistance(this.type, swum, this.members.current?.isMetric ?? true) : '';
  }
}

export class PlanActivityCardViewModel extends BaseWorkoutCardViewModel<PlanActivityItem> {
  override readonly isPlan = true;

  get name(): string {
    return this.item.displayName;
  }

  /** A swim is planned by distance. */
  get duration(): Duration | null {
    const { duration } = this.item;
    // A length of 0 seconds is treated like a missing one, so the card shows no time and tss makes
    // no estimate.
    return this.type === ActivityType.Swimming || !duration?.asSeconds() ? null : duration;
  }

  get type(): ActivityType {
    return this.item.type;
  }

  override get distance(): string | null {
    return this.item.distance ? writePlannedDistance(this.type, this.item.distance) : null;
  }
}

export class WorkoutCardViewModelFactory {
  static readonly singleton = true;

  constructor(
    private readonly members = inject(MemberService),
    private readonly links = inject(MemberWorkoutService),
  ) {}

  /**
   * PlanActivityItem is an interface and cannot be tested at run time, so it is what remains after
   * both instanceof checks. A further class in WorkoutCardItem needs its own check before the last
   * line, or it could be taken for a plan's activity.
   */
  create(item: WorkoutCardItem): BaseWorkoutCardViewModel {
    if (item instanceof PartialWorkout) return new WorkoutCardViewModel(item, this.members, this.links);
    if (item instanceof PlannedActivity) return new PlannedActivityCardViewModel(item, this.members);
    return new PlanActivityCardViewModel(item, this.members);
  }
}
