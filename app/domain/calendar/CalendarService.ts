/*
 * Builds the rows of the calendar from the window that the store holds, and answers questions
 * about single days. Weeks are made on demand, kept by their Monday, and receive the service
 * itself as the source of their planned activities, rides and annotations. Lookups by day go
 * through the same kept weeks and give nothing for a day outside the window. Today is observable
 * state, refreshed when the app is activated or the member's day changes, until `dispose` ends
 * both subscriptions.
 */
import { inject } from '@app/core/container/inject';
import { type DateTime, fromMilliseconds } from '@app/core/dates/DateTime';
import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import { type StoredDay, dayIdOf, parseDay, toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { ActivityType } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { action, computed, makeObservable, observableRef, reaction } from 'mobx';
import { MemberService } from '../member/MemberService';
import { checkAdHocPlans } from '../plans/adHocPlans';
import type { CustomPlan } from '../plans/custom/CustomPlan';
import { CustomPlansService } from '../plans/custom/CustomPlansService';
import type { WorkoutRecord } from '../rides/WorkoutRecord';
import { IWorkoutRecordServiceType } from '../rides/WorkoutRecordService';
import { CalendarRecurrenceExpanderService } from '../scheduling/CalendarRecurrenceExpanderService';
import type { Annotation } from './Annotation';
import { IAnnotationServiceType } from './AnnotationService';
import { CalendarDomainService } from './CalendarDomainService';
import { CalendarDayItem, type CalendarItem, CalendarWeekItem, type DaySources } from './calendarItems';
import { IPlannedActivityServiceType } from './IPlannedActivityService';
import type { PlannedActivity } from './PlannedActivity';

/**
 * The step from one Monday to the next. A fixed length is enough because the Mondays are taken in
 * UTC, where no clock change makes a day shorter or longer.
 */
const WEEK_MS = 7 * SINGLE_DAY_DURATION * 1000;

/** Turns the loaded window of one screen into weeks and days, and knows which day is today for the member. */
export class CalendarService implements DaySources {
  /**
   * Tracked by reference, so it has to be replaced as a whole. Changing the date in place would
   * notify no observer.
   */
  today: StoredDay;

  /** By the time of their Monday. Weeks are kept, so that a wider window leaves the rendered rows as they are. */
  private readonly knownWeeks = new Map<number, CalendarWeekItem>();
  private readonly subscriptions: (() => void)[];

  constructor(
    readonly store = inject(CalendarDomainService),
    private readonly members = inject(MemberService),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly expander = inject(CalendarRecurrenceExpanderService),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly annotations = inject(IAnnotationServiceType),
    private readonly plans = inject(CustomPlansService),
    private readonly globalSettings = inject(GlobalSettingRepository),
    private readonly logger = inject(TaggedLogger, 'CalendarService'),
    bus = inject(MessageBus),
  ) {
    // Set here because the reaction below does not run at once: it waits for the first change of
    // the member's day.
    this.today = todayOf(this.members);
    makeObservable(this, {
      today: observableRef,
      todayId: computed,
      weeks: computed,
      isTodayWithinTrainingPlan: computed,
      refreshTodaysDate: action,
    });
    this.subscriptions = [
      bus.subscribe(MessageTypes.AppActivated, () => this.refreshTodaysDate()),
      // The member's clock is updated every minute, so an open calendar notices that a new day has begun.
      reaction(
        () => members.today,
        () => this.refreshTodaysDate(),
      ),
    ];
  }

  async init(): Promise<void> {
    await this.store.init();
    this.logger.logWithIndexing('App Init completed.');
  }

  dispose(): void {
    // `splice(0)` empties the list while handing out its entries, so a second call finds nothing
    // left to stop.
    for (const stop of this.subscriptions.splice(0)) stop();
  }

  get timezone(): string {
    return this.members.timezoneId;
  }

  /**
   * As a computed string this shields its observers: a refresh that puts a new date object for the
   * same day into `today` does not make them run again.
   */
  get todayId(): string {
    return dayIdOf(this.today);
  }

  refreshTodaysDate(): void {
    this.today = todayOf(this.members);
  }

  /** The weeks of the window, in order. */
  get weeks(): readonly CalendarWeekItem[] {
    const weeks: CalendarWeekItem[] = [];
    const { start, end } = this.store;
    // Starts at the Monday on or before the start of the window, so the first week may begin
    // earlier than the window does. The end is exclusive: a window from a Wednesday to the second
    // Monday after it at 00:00 UTC gives two weeks, and the one starting on that last Monday is
    // left out.
    for (let monday = mondayOf(start); monday < end.valueOf(); monday += WEEK_MS) weeks.push(this.weekAt(monday));
    return weeks;
  }

  /** Every week, followed by its days. */
  get dateItemsArray(): readonly CalendarItem[] {
    return this.weeks.flatMap((week) => [week, ...week.days]);
  }

  /** The week that holds a stored day, whether it is loaded or not. */
  weekItemFromDate(date: StoredDay): CalendarWeekItem {
    return this.weekAt(mondayOf(date));
  }

  /** Null for a day outside the window. */
  dayItemOf(dayId: string): CalendarDayItem | null {
    const week = this.weekItemFromDate(parseDay(dayId));
    // `includes` compares by identity, which works because `weekAt` returns the same object for
    // the same Monday. The week may have been made just now for a day far outside the window; it
    // is then absent from `weeks`, and the result is null.
    return (this.weeks.includes(week) && week.days.find(({ id }) => id === dayId)) || null;
  }

  getWorkoutRecordIdsForDate(dayId: string): string[] {
    return idsOf(this.dayItemOf(dayId)?.workoutRecords);
  }

  getPlannedActivitiesIdsForDate(dayId: string): string[] {
    return idsOf(this.dayItemOf(dayId)?.plannedActivities);
  }

  getUnfilteredPlannedActivitiesIdsForDate(dayId: string): string[] {
    return idsOf(this.dayItemOf(dayId)?.unfilteredPlannedActivities);
  }

  getPlannedActivitiesForDateRange(dayIds: readonly string[]): PlannedActivity[] {
    // Follows the order of the given ids. Days outside the window add nothing, and an id given
    // twice adds its activities twice.
    return dayIds.flatMap((dayId) => this.dayItemOf(dayId)?.plannedActivities ?? []);
  }

  plannedActivitiesOn(dayId: string): readonly PlannedActivity[] {
    const occurrences = this.expander.getPlannedActivitiesForDay(dayId);
    return [...this.plannedActivities.getPlannedActivitiesForDay(dayId), ...occurrences];
  }

  ridesOn(dayId: string): readonly WorkoutRecord[] {
    return this.rides.getWorkoutRecordsForDay(dayId);
  }

  annotationsOn(dayId: string): readonly Annotation[] {
    return this.annotations.getAnnotationsForDay(dayId);
  }

  /** The calendar shows the ride or activity that completed a planned activity in its place. */
  shouldDisplayPlannedActivity({ workoutRecordId, workoutRecord, type, date }: PlannedActivity): boolean {
    if (!workoutRecordId) return true;
    // A matched ride hides the plan only once it is loaded and not deleted. Until then the planned
    // activity stays, so that the day does not look empty.
    if (type === ActivityType.Cycling) return !workoutRecord || !!workoutRecord.isDeleted;
    if (type !== ActivityType.Running) return false;
    // A run is looked up among the store's activities of the planned day. Without an entry for
    // that day the planned activity stays visible.
    return !this.store.activitiesDateMap.get(dayIdOf(date))?.some(({ id }) => id === workoutRecordId);
  }

  get customPlans(): readonly CustomPlan[] {
    return this.plans.getCurrent();
  }

  get isTodayWithinTrainingPlan(): boolean {
    const { today } = this;
    // Both ends count, by whole days: a plan from Monday to Sunday holds today on that Monday and
    // on that Sunday too. The entity lists below are read only if no custom plan matches.
    const holdsToday = ({ start, end }: CustomPlan) => today.isBetween(start, end, 'day', '[]');
    return (
      this.customPlans.some(holdsToday) ||
      checkAdHocPlans(this.annotations.entityList, this.plannedActivities.entityList, today).hasTrainingPlan
    );
  }

  async getLastClickedToday(): Promise<string | null> {
    const { id } = this.members.loggedInMember;
    return (await this.globalSettings.getKey(id, GlobalSettingKeys.LastClickedToday))?.value ?? null;
  }

  async setLastClickedToday(): Promise<void> {
    const { id } = this.members.loggedInMember;
    // Stored per member as text. Whoever compares the value from `getLastClickedToday` with a day
    // has to format that day in the same way.
    await this.globalSettings.setKey(id, GlobalSettingKeys.LastClickedToday, this.today.format('MM/DD/YYYY'));
  }

  private weekAt(monday: number): CalendarWeekItem {
    const week = this.knownWeeks.get(monday) ?? new CalendarWeekItem(toStoredDay(fromMilliseconds(monday)), this);
    this.knownWeeks.set(monday, week);
    return week;
  }
}

/**
 * Cloned first, because `utc` and `startOf` change the date they are called on, and the callers
 * pass in dates that belong to others.
 */
const mondayOf = (date: DateTime) => date.clone().utc().startOf('isoWeek').valueOf();

/**
 * The default turns the undefined of a day outside the window into an empty list.
 */
const idsOf = (entries: readonly { readonly id: string }[] = []) => entries.map(({ id }) => id);
