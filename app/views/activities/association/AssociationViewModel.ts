/*
 * Finds the planned activity that a completed one fulfils, lists the candidates of its day and
 * changes the match. init has to run first, since the candidates and every change depend on the
 * completed activity it stores. updateMatch and markUnplanned both end in change, which lets one
 * update through at a time, reports failures and keeps isUpdating in step. The match itself is not
 * stored here but read from the planned activities, so it shows a change once that list does.
 */
import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { ModalService } from '@app/components/modal/ModalService';
import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import { dayIdOf, toStoredDay } from '@app/core/dates/StoredDay';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { MemberService } from '@app/domain/member/MemberService';
import { CalendarRecurrenceExpanderService } from '@app/domain/scheduling/CalendarRecurrenceExpanderService';
import { ICalendarRecurrenceServiceType } from '@app/domain/scheduling/CalendarRecurrenceService';
import { RideMatchingService } from '@app/domain/scheduling/RideMatchingService';
import { ICalendarBannerType } from '@app/domain/scheduling/schedulingFeedback';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';

/** A ride, or an activity of another sport. */
export interface Completed {
  /**
   * Compared with workoutRecordId of the planned activities to find the match.
   */
  readonly id: string;
  readonly dateTime: DateTime;
}

/** Matches what was done with one of the activities that were planned for its day. */
export class AssociationViewModel {
  /**
   * Blocks a second change while one is running, and lets the view show that it is busy.
   */
  isUpdating = false;
  private completed: Completed | null = null;

  constructor(
    private readonly planned = inject(IPlannedActivityServiceType),
    private readonly recurrences = inject(ICalendarRecurrenceServiceType),
    private readonly occurrences = inject(CalendarRecurrenceExpanderService),
    private readonly matching = inject(RideMatchingService),
    private readonly members = inject(MemberService),
    private readonly online = inject(MobileOnlineService),
    private readonly sync = inject(ISyncServiceType),
    private readonly modals = inject(ModalService),
    private readonly banner = inject(ICalendarBannerType),
    private readonly logger = inject(ITaggedLoggerType, 'AssociationViewModel'),
  ) {
    // The type argument is needed because completed is private. It is observed by reference, so
    // replacing it is noticed but changes inside it are not. The getters need no entry: an
    // observer that reads them tracks what they read.
    makeObservable<this, 'completed'>(this, { isUpdating: observable, completed: observableRef, init: action });
  }

  async init(completed: Completed): Promise<void> {
    // Set before the first await, while the action still covers it.
    this.completed = completed;
    // The lists load side by side. If either fails, init rejects, and the caller has to deal with
    // it.
    await Promise.all([this.planned.load(), this.recurrences.load()]);
  }

  get matched(): PlannedActivity | null {
    return this.planned.entityList.find(({ workoutRecordId }) => workoutRecordId === this.completed?.id) ?? null;
  }

  /** What was planned for the day in the member's time zone, whether it is matched or not. */
  get activities(): PlannedActivity[] {
    if (!this.completed) return [];
    // The day depends on the zone: 02:00 UTC is still the evening before in New York. The clone
    // keeps the caller's dateTime in its own zone.
    const dayId = dayIdOf(toStoredDay(this.completed.dateTime.clone().tz(this.members.timezoneId)));
    // Single planned activities come first, then the occurrences of recurring ones.
    return [...this.planned.getPlannedActivitiesForDay(dayId), ...this.occurrences.getPlannedActivitiesForDay(dayId)];
  }

  /** Asks first if that would take the planned activity away from another ride. */
  async updateMatch(activity: PlannedActivity): Promise<void> {
    // A free activity is matched at once, and one already matched to this ride needs nothing. For
    // the rest the promise resolves once the question is on screen, not when it is answered.
    if (!activity.workoutRecordId) return this.match(activity);
    if (activity.workoutRecordId === this.completed?.id) return;
    this.modals.basic({
      title: tStr('Reassign ride?'),
      message: `${activity.name} ${tStr('is already paired with another ride. Are you sure you want to reassign it?')}`,
      primaryLabel: tStr('Reassign'),
      onPrimary: () => {
        this.modals.close();
        void this.match(activity);
      },
    });
  }

  markUnplanned(activity: PlannedActivity): Promise<void> {
    // Sends no re-sync afterwards, unlike match.
    return this.change((id) =>
      this.matching.updateActivityMatch(activity, id, { isUnmatch: true, appliesLevels: true }),
    );
  }

  private match(activity: PlannedActivity): Promise<void> {
    // The re-sync waits for the match, so a failed match skips it and reaches the banner in
    // change. A failed re-sync is caught here, or the rider would be told that a match which
    // succeeded had failed.
    return this.change(async (id) => {
      await this.matching.updateActivityMatch(activity, id, { appliesLevels: true });
      // The match stands without this, and the next synchronisation brings the same news.
      await this.sync.resyncRide(id).catch((failure: unknown) => this.logger.log('The re-sync is late:', failure));
    });
  }

  private async change(send: (id: string) => Promise<void>): Promise<void> {
    // A call during a running update is dropped without a message. The flag is raised before the
    // first await, so even two quick presses send one change.
    if (!this.completed || this.isUpdating) return;
    if (!this.online.isOnline) return this.banner.show(this.online.internetError, true);
    runInAction(() => (this.isUpdating = true));
    try {
      await send(this.completed.id);
    } catch (failure) {
      // The failure ends here, so callers may ignore the promise.
      this.logger.log('The match was not changed:', failure);
      this.banner.show(tStr('The association could not be changed. Please try again.'), true);
    } finally {
      // Runs after success and failure alike, or the picker would stay disabled. Code after an
      // await is outside the earlier action and needs its own.
      runInAction(() => (this.isUpdating = false));
    }
  }
}
