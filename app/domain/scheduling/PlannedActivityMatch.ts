import { inject } from '@app/core/container/inject';
import { parseDay, toStoredDay } from '@app/core/dates/StoredDay';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { PlannedActivityRepository } from '@app/data/repositories/plainRepositories';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { IWorkoutRecordServiceType } from '../rides/WorkoutRecordService';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { type RideMatch, UnsentRideMatches } from './UnsentRideMatches';

/** A workout that is ridden up to this many days early moves to the day of the ride. */
const DAYS_AHEAD = 6;

/**
 * Matches a ride with the planned activity that it was started from, on this device at once. The web service is told in
 * the background, so the ride never waits for it.
 */
export class PlannedActivityMatch {
  static readonly singleton = true;
  private readonly turns = new OneAtATime();

  constructor(
    private readonly activities = inject(PlannedActivityRepository),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly unsent = inject(UnsentRideMatches),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly logger = inject(ITaggedLoggerType, 'PlannedActivityMatch'),
  ) {}

  /** Resolves when everything so far is done, or has failed. */
  get idle(): Promise<void> {
    return this.turns.idle;
  }

  match(rideId: string, activityId: string): void {
    this.attempt(async () => {
      const [ride, activity] = [await this.rides.get(rideId), await this.activities.find(activityId)];
      if (!ride || ride.isDeleted || !activity || activity.workoutRecordId) return;
      const rideDay = toStoredDay(ride.renderDate);
      const daysEarly = toStoredDay(activity.date.clone().utc()).diff(rideDay, 'days');
      if (daysEarly < 0 || daysEarly > DAYS_AHEAD) return;
      if (daysEarly > 0) {
        const moved = { id: activityId, date: activity.date.toISOString() };
        await this.settings.addOrUpdate(MemberSettingKey.PlannedActivityMovedDate, moved);
      }
      // The day is sent in any case, because another device may have moved the activity meanwhile.
      await this.change({ rideId, activityId, date: rideDay.toISOString() });
    });
  }

  /** Frees the planned activity of a discarded ride, and moves it back to its own day: the given one, or the last known. */
  unmatch(rideId: string, plannedFor?: string): void {
    this.attempt(async () => {
      const moved = this.settings.value(MemberSettingKey.PlannedActivityMovedDate);
      const [activity] = await this.activities.all({ filter: { workoutRecordId: rideId } });
      if (activity) {
        const date = plannedFor ?? (moved?.id === activity.id ? moved.date : undefined);
        await this.change({ rideId, activityId: activity.id, date, isUndone: true });
      }
      if (moved) await this.settings.addOrUpdate(MemberSettingKey.PlannedActivityMovedDate, null);
    });
  }

  /** After the ride has got another date. Resolves when that is done, or has failed. */
  async renew(rideId: string, activityId: string, plannedFor?: string): Promise<void> {
    const activity = await this.activities.find(activityId);
    if (activity?.workoutRecordId === rideId) this.unmatch(rideId, plannedFor);
    this.match(rideId, activityId);
    await this.idle;
  }

  private async change(match: RideMatch): Promise<void> {
    const { activityId: id, rideId, date, isUndone } = match;
    await this.unsent.add(match);
    const row = { id, workoutRecordId: isUndone ? null : rideId, ...(date && { date: parseDay(date) }) };
    await this.activities.update(row, undefined, true);
    void this.unsent.sendSoon();
  }

  private attempt(task: () => Promise<void>): void {
    this.turns.run(task).catch((failure: unknown) => this.logger.log('The planned activity was not updated:', failure));
  }
}
