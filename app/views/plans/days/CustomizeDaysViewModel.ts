/*
 * Turns the selected catalogue plan into a single week of cards and applies the rider's changes to
 * it. A reaction waits until a plan is selected and its workouts are not loading, then builds the
 * week by weekday and by sport. From then on change runs each action through the reducer, and
 * dayData converts the result for the next panel. A new build replaces the week, and with it what
 * the rider had changed.
 */
import { inject } from '@app/core/container/inject';
import { type Duration, durationOf } from '@app/core/dates/DateTime';
import { ActivityType, type WeekDay } from '@app/core/enumerations';
import { isTestId } from '@app/core/training/workoutIds';
import {
  convertIntensityFactorToDifficulty,
  convertIntensityRatingToDifficulty,
} from '@app/domain/plans/ActivityDifficultyRating';
import type { Plan } from '@app/domain/plans/catalogue/Plan';
import type { PlanActivity } from '@app/domain/plans/catalogue/PlanWeek';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import type { TrainingDays } from '@app/domain/plans/custom/BlueprintInput';
import {
  createSchedulingActivity,
  createSchedulingBlock,
  createSchedulingBlockWeekdays,
  type DurationRange,
  type SchedulingActivity,
  type SchedulingBlockAction,
  schedulingBlockReducer,
  toTrainingDays,
} from '@app/domain/plans/custom/SchedulingBlock';
import { action, makeObservable, observableRef, reaction } from 'mobx';

/** The week of the selected catalogue plan, as the rider rearranges it. */
export class CustomizeDaysViewModel {
  week = createSchedulingBlock();
  /**
   * Stops the reaction, which otherwise goes on watching the catalogue.
   */
  readonly dispose: () => void;

  constructor(
    private readonly catalogue: Pick<TrainingPlansService, 'selectedPlan' | 'isLoadingWorkoutsForPlan'> = inject(
      TrainingPlansService,
    ),
  ) {
    // Only the reference to the week is observed, so a change has to assign a new block; altering
    // the old one in place would go unnoticed.
    makeObservable(this, { week: observableRef, change: action });
    this.dispose = reaction(
      // A week that is built before the plan's workouts have been read would lack rides.
      () => (this.isLoading ? null : catalogue.selectedPlan),
      (plan) => {
        // Null means that no plan is selected or that a load is under way; the week is then left
        // as it is.
        if (!plan) return;
        const weekdays = createSchedulingBlockWeekdays((weekday) => activitiesOn(weekday, plan));
        this.week = createSchedulingBlock({ weekdays });
      },
      { fireImmediately: true },
    );
  }

  get isLoading(): boolean {
    return this.catalogue.isLoadingWorkoutsForPlan;
  }

  get dayData(): TrainingDays {
    return toTrainingDays(this.week);
  }

  change(change: SchedulingBlockAction): void {
    this.week = schedulingBlockReducer(this.week, change);
  }
}

/** One ride, one swim and one run stand for all that the plan has on the weekday, in any week. */
function activitiesOn(weekday: WeekDay, plan: Plan): SchedulingActivity[] {
  const others = (sport: ActivityType) =>
    plan.planActivities.filter(({ type, dayOfWeek }) => type === sport && dayOfWeek === weekday);
  // Sports without a workout on the day give null and drop out; the rest keep this order.
  // originalWeekday records the plan's day, which stays the same when the card is moved.
  return [rideOn(weekday, plan), swimOf(others(ActivityType.Swimming)), runOf(others(ActivityType.Running))]
    .filter((fields) => fields !== null)
    .map((fields) => createSchedulingActivity({ ...fields, originalWeekday: weekday }));
}

type Summary = Partial<SchedulingActivity> | null;

function rideOn(weekday: WeekDay, plan: Plan): Summary {
  // Fitness tests are left out, and so are rides that have no workout attached.
  const rides = plan.workouts
    .filter(({ id, dayOfWeek }) => dayOfWeek === weekday && !isTestId(id))
    .flatMap(({ workout }) => workout ?? []);
  if (!rides.length) return null;
  // The factor is a fraction, so 0.86 goes to the conversion as 86. The hardest ride sets the
  // difficulty for all.
  return {
    type: ActivityType.Cycling,
    difficulty: convertIntensityFactorToDifficulty(100 * Math.max(...rides.map((ride) => ride.intensityFactor))),
    duration: rangeOf(rides),
  };
}

function swimOf(swims: readonly PlanActivity[]): Summary {
  if (!swims.length) return null;
  // A missing or negative distance counts as 0 and stays in the range.
  const metres = swims.map(({ distance }) => Math.max(0, distance ?? 0));
  const distance = { min: Math.min(...metres), max: Math.max(...metres) };
  return { type: ActivityType.Swimming, difficulty: hardestOf(swims), distance };
}

function runOf(runs: readonly PlanActivity[]): Summary {
  if (!runs.length) return null;
  return { type: ActivityType.Running, difficulty: hardestOf(runs), duration: rangeOf(runs) };
}

function rangeOf(activities: readonly { readonly duration: Duration }[]): DurationRange | undefined {
  // Zero lengths are dropped, or a run without a duration would pull the minimum down to 0. With
  // none left the range is undefined.
  const lengths = activities.map(({ duration }) => duration.asMilliseconds()).filter(Boolean);
  return lengths.length === 0
    ? undefined
    : { min: durationOf(Math.min(...lengths)), max: durationOf(Math.max(...lengths)) };
}

/**
 * Needs at least one activity, since Math.max of nothing is -Infinity; swimOf and runOf return
 * null before it comes to that.
 */
function hardestOf(activities: readonly PlanActivity[]) {
  return convertIntensityRatingToDifficulty(Math.max(...activities.map(({ intensityRating }) => intensityRating)));
}
