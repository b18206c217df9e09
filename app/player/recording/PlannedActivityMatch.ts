import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { PlannedActivityRepository } from '@app/data/repositories/plainRepositories';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import { toStoredDay } from '@app/domain/calendar/calendarDays';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { when } from 'mobx';
import moment from 'moment';

/** A workout that is ridden up to this many days early moves to the day of the ride. */
const DAYS_AHEAD = 6;

/** Where a planned activity stood before a ride moved it. */
interface MovedDate {
  readonly id: string;
  readonly date: string;
}

/**
 * Pairs a ride with the planned activity that it was started from. This may need the web service, so it runs beside
 * the ride and never holds it up. What fails offline is tried again when the device is back online.
 */
export class PlannedActivityMatch {
  static readonly singleton = true;

  private work = Promise.resolve();

  constructor(
    private readonly activities = inject(PlannedActivityRepository),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly online = inject(OnlineService),
    private readonly logger = inject(ITaggedLoggerType, 'PlannedActivityMatch'),
  ) {}

  /** Resolves when everything so far is done, or has failed. */
  get idle(): Promise<void> {
    return this.work;
  }

  associate(rideId: string, activityId: string): void {
    this.attempt(async () => {
      const [ride, activity] = [await this.rides.get(rideId), await this.activities.find(activityId)];
      if (!ride || ride.isDeleted || !activity || activity.workoutRecordId) return;
      const rideDay = toStoredDay(ride.renderDate);
      const daysEarly = toStoredDay(activity.date.clone().utc()).diff(rideDay, 'days');
      if (daysEarly < 0 || daysEarly > DAYS_AHEAD) return;
      if (daysEarly > 0) {
        const moved: MovedDate = { id: activityId, date: activity.date.toISOString() };
        await this.settings.addOrUpdate(MemberSettingKey.PlannedActivityMovedDate, moved);
        await this.send({ ...activity, date: rideDay });
      }
      await this.activities.update({ id: activityId, workoutRecordId: rideId }, undefined, true);
    });
    this.attempt(() => this.sendIfAmbiguous(rideId, activityId));
  }

  /** Frees the planned activity of a discarded ride, and moves it back to its own day. */
  release(rideId: string): void {
    let freed: DbPlannedActivity | undefined;
    this.attempt(async () => {
      freed ??= await this.free(rideId);
      if (freed) await this.send(freed);
    });
  }

  /** The web service pairs an uploaded ride by itself, but cannot know which of a day's workouts the rider loaded. */
  private async sendIfAmbiguous(rideId: string, activityId: string): Promise<void> {
    const activity = await this.activities.find(activityId);
    if (activity?.workoutRecordId !== rideId) return;
    const sameDay = await this.activities.all({ filter: { date: activity.date } });
    if (sameDay.some(({ id, workoutId }) => id !== activityId && workoutId)) await this.send(activity);
  }

  /** Resolves with the activity as the web service should have it. */
  private async free(rideId: string): Promise<DbPlannedActivity | undefined> {
    const moved = this.settings.value<MovedDate | null>(MemberSettingKey.PlannedActivityMovedDate);
    if (moved) await this.settings.addOrUpdate(MemberSettingKey.PlannedActivityMovedDate, null);
    const [activity] = await this.activities.all({ filter: { workoutRecordId: rideId } });
    if (!activity) return undefined;
    const unmatched = { id: activity.id, workoutRecordId: null, isManualComplete: false };
    await this.activities.update(unmatched, undefined, true);
    return { ...activity, ...unmatched, date: moved?.id === activity.id ? moment.utc(moved.date) : activity.date };
  }

  private async send(activity: DbPlannedActivity): Promise<void> {
    if (!this.online.isOnline) throw new Error('The device is offline.');
    await this.scheduling.addOrUpdatePlannedActivity(activity);
  }

  private attempt(task: () => Promise<void>): void {
    this.work = this.work.then(task).catch((error: unknown) => {
      this.logger.log('The planned activity was not updated:', error);
      if (!this.online.isOnline) {
        when(
          () => this.online.isOnline,
          () => this.attempt(task),
        );
      }
    });
  }
}
