/*
 * Keeps the suggested workouts of a member in a setting on the device and shows one set of them at
 * a time. That setting is the source of the cards; the view model itself holds the chosen duration
 * and the state of the fetch. Call init first: it loads what the getters read, shows the stored
 * sets, and then watches for reasons to fetch. A fetch stores its answer with the day, the
 * duration and a summary of its basis, and a difference in one of these makes the suggestions
 * outdated. Call dispose to end the watching.
 */
import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { dayIdOf, toStoredDay } from '@app/core/dates/StoredDay';
import { ActivityType, DayColor, OndeckCategory } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { sameValues } from '@app/core/tools/sameValues';
import { tStr } from '@app/core/translation/tStr';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { NextWorkoutService } from '@app/domain/calendar/NextWorkoutService';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { DaylampService } from '@app/domain/day-colors/DaylampService';
import { MemberService } from '@app/domain/member/MemberService';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { CalendarRecurrenceExpanderService } from '@app/domain/scheduling/CalendarRecurrenceExpanderService';
import { NO_REPEAT } from '@app/domain/scheduling/recurrenceFields';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { StoredSuggestions } from '@app/domain/settings/MemberSettings';
import { OndeckEndpoint, type SuggestionSet } from '@app/domain/workouts/OndeckEndpoint';
import { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { computed, makeObservable, observableRef, reaction, runInAction } from 'mobx';
import { SuggestionBasis } from './SuggestionBasis';

const FIRST_DURATION = 60;
/**
 * The order matters: cards that are not recommended keep it, because the sorting is stable.
 */
const CATEGORIES = [OndeckCategory.Endurance, OndeckCategory.Climbing, OndeckCategory.Attacking] as const;

export type WorkoutKind = (typeof CATEGORIES)[number];

export interface Suggestion {
  readonly category: WorkoutKind;
  readonly workout: PartialWorkout;
  readonly isRecommended: boolean;
}

/** Keeps the suggested workouts current, and pages through their sets. */
export class OndeckViewModel {
  /** The minutes that the rider has asked for. The stored suggestions may be for another duration. */
  duration = FIRST_DURATION;
  isFetching = false;
  hasFailed = false;

  /**
   * begin returns a function that tells whether its request is still the latest.
   */
  private readonly requests = new LatestOnly();
  private readonly watchers: (() => void)[] = [];

  constructor(
    readonly nextWorkouts = inject(NextWorkoutService),
    readonly online = inject(OnlineService),
    private readonly endpoint = inject(OndeckEndpoint),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly members = inject(MemberService),
    private readonly summaries = inject(IPartialWorkoutServiceType),
    private readonly daylamp = inject(DaylampService),
    private readonly scheduling = inject(ActivitySchedulingService),
    private readonly planned = inject(IPlannedActivityServiceType),
    private readonly expander = inject(CalendarRecurrenceExpanderService),
    private readonly basis = new SuggestionBasis(),
    private readonly logger = inject(TaggedLogger, 'OndeckViewModel'),
  ) {
    makeObservable(this, {
      duration: observableRef,
      isFetching: observableRef,
      hasFailed: observableRef,
      suggestions: computed,
    });
  }

  async init(): Promise<void> {
    await Promise.all([this.settings.load(), this.nextWorkouts.init(), this.basis.load()]);
    // Takes over the stored duration before the watchers start. With 90 stored and 60 here, the
    // suggestions would count as outdated and be fetched for nothing.
    runInAction(() => (this.duration = this.stored.duration ?? FIRST_DURATION));
    // Lets the stored cards appear before any new answer, and also without a network.
    await this.loadWorkouts(this.stored.suggestionIds);
    this.daylamp.fetchInBackground(this.now);
    // Checks again when it runs, so a signal that leaves the suggestions valid costs no request.
    const update = () => void (this.isOutdated && this.fetch({ keepsPlace: true }));
    // The join makes a string, which MobX compares by value; a new array would differ at each
    // evaluation. The first reaction also runs at once, for what changed while nothing was
    // watching. The second makes up for a fetch that had no network.
    this.watchers.push(
      reaction(() => [this.isMarkedOrOld, this.basis.summary].join(), update, { fireImmediately: true }),
      reaction(
        () => this.online.isOnline,
        (isOnline) => isOnline && update(),
      ),
    );
  }

  dispose(): void {
    // splice empties the list, so a second call finds nothing to stop.
    for (const stop of this.watchers.splice(0)) stop();
  }

  /** The recommended one comes first. */
  get suggestions(): readonly Suggestion[] {
    const { suggestionIds, currentIndex, recommendedCategory } = this.stored;
    // A recommendation to rest or recover is none of the three categories, so Endurance takes the
    // first place.
    const recommended = CATEGORIES.find((each) => each === recommendedCategory) ?? OndeckCategory.Endurance;
    return CATEGORIES.flatMap((category) => {
      // A set is indexed by category. If the set, the id or the loaded workout is missing, that
      // category gets no card.
      const workout = this.summaries.entities.get(suggestionIds[currentIndex]?.[category] ?? 0);
      return workout ? { category, workout, isRecommended: category === recommended } : [];
    }).toSorted((one, other) => Number(other.isRecommended) - Number(one.isRecommended));
  }

  get dayColor(): DayColor | null {
    // The colour from the service wins; the one implied by the recommendation fills in until it is
    // there.
    return this.daylamp.getDayStatus(this.now)?.color ?? this.recommendedColor;
  }

  get plannedToday(): PlannedActivity | null {
    return this.nextWorkouts.isNextWorkoutToday ? this.nextWorkouts.nextWorkout : null;
  }

  /** Looks at all of today's activities: if there is a workout too, that is the next one, and not the rest day. */
  get isResting(): boolean {
    const today = dayIdOf(toStoredDay(this.now));
    // Looks in both the planned activities and the expanded recurrences, as a rest day may come
    // from either.
    return [this.planned, this.expander].some((calendar) =>
      calendar.getPlannedActivitiesForDay(today).some(({ type }) => type === ActivityType.Rest),
    );
  }

  async setDuration(minutes: number): Promise<void> {
    // Set before the request, so the choice shows at once. If the request fails, it differs from
    // the stored duration, and the next call of showNextSet fetches again.
    runInAction(() => (this.duration = minutes));
    await this.fetch();
  }

  /** After the last set, fetches new ones. If that fails, the stored ones are shown again. */
  async showNextSet(): Promise<void> {
    const { suggestionIds, currentIndex } = this.stored;
    // With five sets, the index goes from 0 to 4 and then back to 0. An empty list also gives 0.
    const next = currentIndex + 1 < suggestionIds.length ? currentIndex + 1 : 0;
    if (next === 0 || this.isOutdated) {
      await this.fetch();
      // A successful fetch has already stored its own position, so moving on would skip its first
      // set.
      if (!this.hasFailed) return;
    }
    await this.store({ ...this.stored, currentIndex: next });
  }

  /** Never rejects. Of requests that overlap, only the last one counts. */
  async fetch({ keepsPlace = false } = {}): Promise<void> {
    // Duration, basis and member are noted before the first await, because each may change while
    // the answer is on its way.
    const isWanted = this.requests.begin();
    const { duration } = this;
    const basis = this.basis.summary;
    const { memberId } = this.members;
    runInAction(() => (this.isFetching = true));
    // Stays local until the request proves to be the latest, so an overtaken one cannot overwrite
    // the state of its successor.
    let hasFailed = false;
    try {
      const answer = await this.endpoint.get(duration);
      // Comes before the storing: the cards follow the stored ids at once, and would be missing
      // without their workouts.
      await this.loadWorkouts(answer.suggestionIds);
      // Drops the answer if a newer request has begun or another member has logged in, whose
      // settings it would otherwise enter.
      if (!isWanted() || memberId !== this.members.memberId) return;
      const { stored } = this;
      // The cards do not change under the finger of a rider who has asked for nothing.
      const isSame = keepsPlace && sameValues(answer.suggestionIds, stored.suggestionIds);
      const currentIndex = isSame ? stored.currentIndex : 0;
      await this.store({ ...answer, duration, basis, currentIndex, updated: this.now.toISOString() });
      // The mark is cleared after the answer is stored. A failure before that leaves it set, so
      // the suggestions remain outdated and are fetched again later.
      const flags = this.refreshFlags;
      if (flags.mobile)
        await this.settings.addOrUpdate(
          MemberSettingKey.OndeckRefreshCache,
          { ...flags, mobile: false },
          { sync: true },
        );
    } catch (failure) {
      this.logger.log('The suggestions were not fetched:', failure);
      hasFailed = true;
    }
    if (!isWanted()) return;
    // One action sets both, so observers do not see the end of the fetch without its result.
    runInAction(() => Object.assign(this, { isFetching: false, hasFailed }));
    // The rider may have taken back a change that this answer still follows.
    if (!hasFailed && basis !== this.basis.summary) await this.fetch({ keepsPlace: true });
  }

  /** Resolves with null without a network, and rejects when the web service refuses. */
  restToday(): Promise<PlannedActivity | null> {
    const restDay = { name: tStr('Rest Day'), activityType: ActivityType.Rest, date: this.now, recurrence: NO_REPEAT };
    return this.scheduling.createPlannedActivityFromFormValues(restDay);
  }

  private get now(): DateTime {
    return this.members.today ?? utcNow();
  }

  private get stored(): StoredSuggestions {
    return this.settings.value(MemberSettingKey.SuggestedWorkouts);
  }

  private get refreshFlags() {
    return this.settings.value(MemberSettingKey.OndeckRefreshCache);
  }

  private get isFromToday(): boolean {
    const { updated } = this.stored;
    // Compares calendar days and not hours: an answer from 23:50 is old at 00:10. Without a stored
    // date, it counts as old.
    return !!updated && this.now.isSame(updated, 'day');
  }

  private get isMarkedOrOld(): boolean {
    return this.refreshFlags.mobile || !this.isFromToday;
  }

  private get isOutdated(): boolean {
    const { duration, basis } = this.stored;
    // The mark and the day are not enough here, since the rider can change the duration and a ride
    // or an illness can change the basis.
    return this.isMarkedOrOld || duration !== this.duration || basis !== this.basis.summary;
  }

  /** The day colours are not stored on the device, but today's recommendation implies one. */
  private get recommendedColor(): DayColor | null {
    // Yesterday's recommendation says nothing about today, so an older answer gives no colour.
    if (!this.daylamp.isDaylampEnabled || !this.isFromToday) return null;
    const { recommendedCategory } = this.stored;
    if (recommendedCategory === OndeckCategory.RedRestDay) return DayColor.Red;
    return recommendedCategory === OndeckCategory.YellowRecoveryDay ? DayColor.Yellow : null;
  }

  private async loadWorkouts(sets: readonly SuggestionSet[]): Promise<void> {
    // Flattens the sets into one list of ids, leaving out the null places, so that a single call
    // loads them all.
    await this.summaries.batchGetByIds(sets.flat().filter((id) => id !== null));
  }

  private store(suggestions: StoredSuggestions): Promise<void> {
    // Unlike the refresh mark, the suggestions are stored without asking for a synchronisation.
    return this.settings.addOrUpdate(MemberSettingKey.SuggestedWorkouts, suggestions, { sync: false });
  }
}
