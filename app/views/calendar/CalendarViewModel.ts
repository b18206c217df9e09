import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { BannerService } from '@app/components/banners/BannerService';
import type { ListPosition } from '@app/components/long-list/ListScroller';
import type { LongListHandle } from '@app/components/long-list/LongList';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import type { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { type StoredDay, dayIdOf, parseDay, toStoredDay } from '@app/core/dates/StoredDay';
import type { DayColor } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { tStr } from '@app/core/translation/tStr';
import { CalendarDomainService } from '@app/domain/calendar/CalendarDomainService';
import type { CalendarWeekItem } from '@app/domain/calendar/calendarItems';
import { CalendarService } from '@app/domain/calendar/CalendarService';
import { NextWorkoutService } from '@app/domain/calendar/NextWorkoutService';
import { MemberService } from '@app/domain/member/MemberService';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { ISyncServiceType, SyncState } from '@app/domain/sync/ISyncService';
import { PendingSurveysType } from '@app/slots/afterRide';
import { AddActivity, type ScrollToDate } from '@app/slots/scheduling';
import { action, computed, computedStruct, makeObservable, observableRef, reaction, runInAction } from 'mobx';
import moment from 'moment';
import { type CalendarRow, CalendarRows, rowKey } from './days/CalendarRows';
import type { DayFacts } from './days/dayLayout';

/** More weeks are loaded while the rider is still this many points from an end, so that nobody scrolls past it. */
const LOAD_DISTANCE = 1200;
/** A jump over more days than this is not animated, because that would render every day in between. */
const LONGEST_GLIDE = 21;
/** The add button ignores a press that follows another within this many milliseconds. */
const PRESS_PAUSE = 500;

export function registerViewModels(scope: Container): void {
  scope.bind(CalendarDomainService).toSelf().asScoped();
  scope.bind(CalendarService).toSelf().asScoped();
}

/** Knows where the rider is on the calendar, and moves there: in the list, or week by week for a screen reader. */
export class CalendarViewModel implements DayFacts {
  /** The day at the top of the view. It follows the rider's scrolling; during an animated jump it is the target. */
  firstVisibleId: string;
  loadingMoreInPast = false;
  /** The day to which the screen reader is to move. Each request is a new object. */
  focusRequest: { readonly dayId: string } | null = null;
  readonly rows: CalendarRows;

  private list: LongListHandle | null = null;
  private isLoadingFarDate = false;
  private isLoadingMore = false;
  private latestJump: string | null = null;
  private lastAddPress = -Infinity;
  private readonly unsubscribes: (() => void)[];

  constructor(
    readonly calendar = inject(CalendarService),
    readonly adaptation = inject(PlanAdaptationViewModel),
    private readonly members = inject(MemberService),
    private readonly syncService = inject(ISyncServiceType),
    private readonly nextWorkouts = inject(NextWorkoutService),
    private readonly accessibility = inject(AccessibilityService),
    private readonly panels = inject(SidePanelService),
    private readonly banners = inject(BannerService),
    private readonly surveys = inject(PendingSurveysType),
    private readonly logger = inject(TaggedLogger, 'CalendarViewModel'),
    bus = inject(MessageBus),
  ) {
    this.firstVisibleId = calendar.todayId;
    this.rows = new CalendarRows(calendar, this);
    makeObservable<this, 'isLoadingFarDate' | 'show'>(this, {
      firstVisibleId: observableRef,
      loadingMoreInPast: observableRef,
      focusRequest: observableRef,
      isLoadingFarDate: observableRef,
      roles: computedStruct,
      firstVisibleDate: computed,
      weekHeaderItem: computed,
      firstVisibleMonth: computed,
      show: action,
    });
    this.unsubscribes = [
      bus.subscribe(MessageTypes.ScheduledActivity, ({ scheduledDate }) => this.scrollToDate(scheduledDate)),
      reaction(
        () => this.useVoiceOverScreen,
        (isOn) => isOn && this.show(calendar.todayId),
      ),
      // When a wrong clock is set right, the ride that was just saved moves with today, and must not go out of sight.
      reaction(
        () => calendar.todayId,
        (todayId, before) => {
          const isMidnight = parseDay(todayId).diff(parseDay(before), 'days') === 1;
          if (!isMidnight && this.firstVisibleId === before) void this.scrollToToday();
        },
      ),
    ];
  }

  async init(initialFocusDate?: StoredDay): Promise<void> {
    await Promise.all([this.calendar.init(), this.nextWorkouts.init()]);
    if (initialFocusDate && !this.useVoiceOverScreen) {
      await this.calendar.store.ensureLoaded(initialFocusDate, 'scrollToDate');
      this.show(dayIdOf(initialFocusDate));
    }
    this.surveys.pendingSurveyCheck().catch(this.logFailure);
  }

  dispose(): void {
    for (const stop of this.unsubscribes.splice(0)) stop();
  }

  get roles(): readonly string[] {
    return [...(this.members.current?.roles ?? [])];
  }

  get isTodayWithinTrainingPlan(): boolean {
    return this.calendar.isTodayWithinTrainingPlan;
  }

  get useVoiceOverScreen(): boolean {
    return this.accessibility.isScreenReaderEnabled;
  }

  get isSyncing(): boolean {
    return this.syncService.state !== SyncState.Stopped;
  }

  /** The member's levels are gone while they are fetched for another level model. */
  get showLoadingOverlay(): boolean {
    return this.isLoadingFarDate || this.syncService.isRidegradesRoleSyncInProgress;
  }

  // Position

  get firstVisibleDate(): StoredDay {
    return parseDay(this.firstVisibleId);
  }

  /** As "2024-06". The title reads this, so that it renders once a month and not once a day. */
  get firstVisibleMonth(): string {
    return (this.useVoiceOverScreen ? this.weekHeaderItem.id : this.firstVisibleId).slice(0, 7);
  }

  get weekHeaderItem(): CalendarWeekItem {
    return this.calendar.weekItemFromDate(this.firstVisibleDate);
  }

  /** Where a list opens. On a Monday it skips the week's header, which the strip above the list shows already. */
  get initialRowKey(): string {
    return rowKey('day', this.firstVisibleId);
  }

  readonly setList = (list: LongListHandle | null): void => void (this.list = list);

  readonly onPosition = ({ visibleRows: [first], toStart, toEnd, isByRider }: ListPosition<CalendarRow>): void => {
    if (isByRider && first) runInAction(() => (this.firstVisibleId = first.dayId));
    if (toEnd < LOAD_DISTANCE) void this.loadMore('loadMoreFuture');
    else if (toStart < LOAD_DISTANCE && isByRider) void this.loadMore('loadMorePast');
  };

  /** For a pull at the top of the list. */
  readonly loadMoreDaysInPast = async (): Promise<void> => {
    runInAction(() => (this.loadingMoreInPast = true));
    await this.loadMore('loadMorePast');
    runInAction(() => (this.loadingMoreInPast = false));
  };

  async scrollToDate(day: StoredDay): Promise<void> {
    const dayId = dayIdOf(day);
    if (!(await this.reach(dayId, 'scrollToDate'))) return;
    const isAnimated = Math.abs(this.firstVisibleDate.diff(day, 'days')) <= LONGEST_GLIDE;
    this.show(dayId, true);
    this.list?.jumpTo(rowKey('day', dayId), { isAnimated });
  }

  readonly scrollToDateMYD: ScrollToDate = (month, year, day) =>
    void this.scrollToDate(toStoredDay(moment.utc([year, month, day])));

  scrollToToday(): Promise<void> {
    this.calendar.refreshTodaysDate();
    return this.scrollToDate(this.calendar.today);
  }

  /** The focus stays on the button that the rider pressed, so that the next week is one press away. */
  async voiceOverGoByWeeks(weeks: 1 | -1): Promise<void> {
    const mondayId = dayIdOf(this.weekHeaderItem.startDate.clone().add(weeks, 'weeks'));
    if (await this.reach(mondayId, 'voiceOverGoBackOneWeek')) this.show(mondayId);
  }

  // Actions

  handleAddActivity(): void {
    const [last, now] = [this.lastAddPress, performance.now()];
    this.lastAddPress = now;
    this.calendar.refreshTodaysDate();
    if (now - last >= PRESS_PAUSE) this.addActivity(this.calendar.todayId);
  }

  addActivity(dayId: string, daylampColor?: DayColor): void {
    const date = moment.tz(dayId, this.calendar.timezone);
    this.panels.openPrimary(AddActivity, { date, scrollToDate: this.scrollToDateMYD, daylampColor });
  }

  /** A deletion may change what the plan asks for. */
  readonly resetAdaptCheck = (): void => {
    this.adaptation.resetStatus();
    void this.adaptation.checkForAdaptations(true);
  };

  sync(): void {
    this.syncService
      .syncFull()
      .then(() => this.adaptation.checkForAdaptations(true))
      .catch(this.logFailure);
    this.syncService.syncMember().catch(this.logFailure);
  }

  private show(dayId: string, takesFocus = false): void {
    this.firstVisibleId = dayId;
    this.focusRequest = takesFocus && this.useVoiceOverScreen ? { dayId } : null;
  }

  /** Loads up to the day. False when that failed, or when the rider has asked for another day meanwhile. */
  private async reach(dayId: string, calledBy: string): Promise<boolean> {
    this.latestJump = dayId;
    runInAction(() => (this.isLoadingFarDate = !this.calendar.dayItemOf(dayId)));
    if (!this.isLoadingFarDate) return true;
    await this.calendar.store.ensureLoaded(parseDay(dayId), calledBy).catch(this.reportLoadFailure);
    if (this.latestJump !== dayId) return false;
    runInAction(() => (this.isLoadingFarDate = false));
    return !!this.calendar.dayItemOf(dayId);
  }

  private async loadMore(direction: 'loadMoreFuture' | 'loadMorePast'): Promise<void> {
    if (this.isLoadingMore) return;
    this.isLoadingMore = true;
    await this.calendar.store[direction]('CalendarLoadMore').catch(this.reportLoadFailure);
    this.isLoadingMore = false;
  }

  private readonly logFailure = (failure: unknown) => this.logger.log('failed:', failure);

  private readonly reportLoadFailure = (failure: unknown) => {
    this.logFailure(failure);
    this.banners.calendar.show(tStr('The calendar could not be loaded'), true);
  };
}
