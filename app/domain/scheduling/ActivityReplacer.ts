import { inject } from '@app/core/container/inject';
import { Token } from '@app/core/container/Token';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { IWorkoutServiceType } from '../workouts/WorkoutService';

export interface ICalendarScheduling {
  /** Sends the activity to the web service and stores the answer. Nothing is stored when it rejects. */
  addOrUpdatePlannedActivity(activity: PlannedActivity): Promise<unknown>;
}

export const ICalendarSchedulingType = Token.for<ICalendarScheduling>('CalendarSchedulingService');

/** Swaps the workout of a planned activity, as when a detected FTP makes a planned test needless. */
export class ActivityReplacer {
  static readonly singleton = true;

  constructor(
    private readonly scheduling = inject.lazy(ICalendarSchedulingType),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly workouts = inject(IWorkoutServiceType),
  ) {}

  /** Gives the new workout's name, or "" when this device does not have that workout. */
  async replacePlannedActivity(plannedActivityId: string, workoutId: number): Promise<string> {
    const activity = await this.plannedActivities.get(plannedActivityId);
    if (!activity) throw new Error(`PlannedActivity with id ${plannedActivityId} not found.`);
    const previousWorkoutId = activity.workoutId;
    activity.setWorkoutId(workoutId);
    try {
      await this.scheduling().addOrUpdatePlannedActivity(activity);
    } catch (failure) {
      activity.setWorkoutId(previousWorkoutId);
      throw failure;
    }
    return (await this.workouts.get(workoutId))?.name ?? '';
  }
}

export const IActivityReplacerType = ActivityReplacer;
