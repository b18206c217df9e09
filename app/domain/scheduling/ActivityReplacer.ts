import { inject } from '@app/core/container/inject';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import { IWorkoutServiceType } from '../workouts/WorkoutService';
import { CalendarSchedulingService } from './CalendarSchedulingService';

/** Swaps the workout of a planned activity, as when a detected FTP makes a planned test needless. */
export class ActivityReplacer {
  static readonly singleton = true;

  constructor(
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly workouts = inject(IWorkoutServiceType),
  ) {}

  /** Gives the new workout's name, or "" when this device does not have that workout. */
  async replacePlannedActivity(plannedActivityId: string, workoutId: number): Promise<string> {
    const activity = await this.plannedActivities.get(plannedActivityId);
    if (!activity) throw new Error(`PlannedActivity with id ${plannedActivityId} not found.`);
    const known = activity.toJS();
    activity.setWorkoutId(workoutId);
    try {
      await this.scheduling.addOrUpdatePlannedActivity(activity, known);
    } catch (failure) {
      activity.setWorkoutId(known.workoutId);
      throw failure;
    }
    return (await this.workouts.get(workoutId))?.name ?? '';
  }
}

export const IActivityReplacerType = ActivityReplacer;
