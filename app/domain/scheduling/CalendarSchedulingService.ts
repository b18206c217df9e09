import { inject } from '@app/core/container/inject';
import { ActivityType } from '@app/core/enumerations';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import { PlannedActivityEndpoint } from '../calendar/calendarEndpoints';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import { type PlannedActivityModel, toEntity, toModel } from '../calendar/plannedActivityModel';
import { toEntity as toRideFields, type WorkoutRecordModel } from '../rides/workoutRecordModel';

interface PlannedActivityAnswer {
  readonly Activities: readonly PlannedActivityModel[];
  readonly UpdatedWorkoutRecord?: WorkoutRecordModel | null;
}

/** Changes the calendar through the web service, which has the last word on it. */
export class CalendarSchedulingService {
  static readonly singleton = true;

  constructor(
    private readonly endpoint = inject(PlannedActivityEndpoint),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly rides = inject(WorkoutRecordRepository),
  ) {}

  /** Sends the activity and stores the answer. Nothing is stored when the request fails. */
  async addOrUpdatePlannedActivity(activity: DbPlannedActivity, signal?: AbortSignal) {
    const response = await this.endpoint.put<PlannedActivityAnswer>(toModel(activity), signal);
    const { Activities, UpdatedWorkoutRecord: ride } = response.data;
    const activities = Activities.map((model) => this.plannedActivities.createDomainEntity(toEntity(model)));
    await this.plannedActivities.save(...activities);
    const matched = activities.find(({ workoutRecordId }) => workoutRecordId === ride?.Id);
    if (ride && matched && matched.type !== ActivityType.Running) {
      // A new match leaves the pictures of the ride as they are.
      const { imagesLastGenerated: _, ...fields } = toRideFields(ride);
      if (!(await this.rides.update(fields, undefined, true))) await this.rides.save(fields);
    }
    return response;
  }
}
