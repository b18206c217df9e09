/*
 * Collects signs of success from reported events and, when they suffice, tells its listeners that
 * a review should be requested. `report` has to come first, as it fills the two fields that
 * `shouldRequestReview` weighs; `requestReview` then clears them and stores the date. The
 * successes live in memory only, while the date is a member setting.
 */
import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import moment from 'moment-timezone';
import { MemberService } from '../member/MemberService';
import { Roles } from '../member/Roles';
import type { WorkoutRecord } from '../rides/WorkoutRecord';
import { IWorkoutRecordServiceType } from '../rides/WorkoutRecordService';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';

export type ReviewEvent =
  | { readonly type: 'ramp-test-successful' }
  | {
      readonly type: 'ride-completed';
      readonly payload: { readonly workoutRecord: Pick<WorkoutRecord, 'isRampTest'> };
    };

const PERIOD_DAYS = 30;
const ENOUGH_RIDES = 5;

/** Asks for a review after a success, which is a higher FTP or regular riding, and at most once in 30 days. */
export class InAppReviewService {
  static readonly belongsToRider = true;

  private hasRaisedFtp = false;
  private recentRides = 0;
  private readonly listeners = new Set<() => void>();

  constructor(
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly messageBus = inject(MessageBus),
    private readonly members = inject(MemberService),
  ) {}

  async report(event: ReviewEvent): Promise<void> {
    if (event.type === 'ramp-test-successful') this.hasRaisedFtp = true;
    else if (!event.payload.workoutRecord.isRampTest) {
      // Counts afresh instead of adding one, so rides older than 30 days drop out. A ride that the
      // fetch does not find yet is not counted.
      const between = { low: utcNow().subtract(PERIOD_DAYS, 'days'), high: utcNow() };
      this.recentRides = (await this.rides.fetchWorkoutRecords({ filter: { dateTime: { between } } })).length;
    }
  }

  shouldRequestReview(): boolean {
    // Without a stored date this is the start of 1970, so a first request is not held back.
    const last = moment.utc(this.settings.value(MemberSettingKey.InAppReviewLastRequestDate) || 0);
    return (
      last.add(PERIOD_DAYS, 'days').isSameOrBefore(utcNow()) &&
      !this.members.current?.hasRole(Roles.AutomatedTestAgent) &&
      (this.hasRaisedFtp || this.recentRides >= ENOUGH_RIDES)
    );
  }

  async requestReview(): Promise<void> {
    // The member is tested here because `shouldRequestReview` does not refuse when nobody is
    // signed in.
    if (!this.members.current || !this.shouldRequestReview()) return;
    const { username } = this.members.current;
    // Cleared before the first wait, so a second call made during the save finds no success and
    // stops.
    this.hasRaisedFtp = false;
    this.recentRides = 0;
    // Saved before the listeners run: if this fails, none of them is called.
    await this.settings.addOrUpdate(MemberSettingKey.InAppReviewLastRequestDate, utcNow().toISOString(), {
      sync: false,
    });
    void this.messageBus.publish(trackedAction('AppReviewRequested', username));
    for (const listener of this.listeners) listener();
  }

  /** Returns the function that removes the listener. */
  addReviewListener(listener: () => void): () => void {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }
}
