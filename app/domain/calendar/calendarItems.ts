/*
 * Builds the calendar's day and week rows. A day item keeps only its date and id and asks the
 * shared sources for its entries whenever they are read; a week item creates its own day items and
 * joins their lists. The week then passes itself to `sumWeek`, which reads those joined lists, and
 * the header getters take their figures from that one result. Because the sources are observable,
 * a view that reads an item renders again when the entries it read change.
 */
import type { Duration } from '@app/core/dates/DateTime';
import { dayIdOf, type StoredDay } from '@app/core/dates/StoredDay';
import { FitnessThresholdSource } from '@app/core/enumerations';
import type { Activity } from '@app/data/entities/Activity';
import type { FitnessThreshold } from '@app/data/entities/FitnessThreshold';
import type { ActivityProgression } from '@app/data/entities/plainEntities';
import { computed, makeObservable } from 'mobx';
import type { DaylampStatus } from '../day-colors/DaylampService';
import type { WorkoutRecord } from '../rides/WorkoutRecord';
import type { Annotation } from './Annotation';
import type { CalendarDomainService } from './CalendarDomainService';
import type { PlannedActivity } from './PlannedActivity';
import { sumWeek, type WeekEntries, type WeekTotals } from './weekTotals';

/**
 * ISO weekdays run from 1 to 7 in every locale, so a week here always ends on Sunday, whatever day
 * the rider's locale starts with.
 */
const MONDAY = 1;
const SUNDAY = 7;

/** Where the items find their entries. All of it is observable. */
export interface DaySources {
  readonly store: CalendarDomainService;
  readonly todayId: string;
  plannedActivitiesOn(dayId: string): readonly PlannedActivity[];
  ridesOn(dayId: string): readonly WorkoutRecord[];
  annotationsOn(dayId: string): readonly Annotation[];
  /**
   * Only a day's displayed list asks this. The week's totals read the unfiltered list instead.
   */
  shouldDisplayPlannedActivity(activity: PlannedActivity): boolean;
}

/** One day of the calendar. It holds no entries itself, so a change on another day never touches it. */
export class CalendarDayItem {
  readonly type = 'day';
  readonly id: string;

  constructor(
    /** Midnight UTC of the day. */
    readonly date: StoredDay,
    private readonly sources: DaySources,
  ) {
    // The id is the key for the lookups by day and is also compared as text with `todayId`, so
    // both must come from the same format.
    this.id = dayIdOf(date);
  }

  get isStartOfWeek(): boolean {
    return this.date.isoWeekday() === MONDAY;
  }

  get isEndOfWeek(): boolean {
    return this.date.isoWeekday() === SUNDAY;
  }

  get isToday(): boolean {
    return this.id === this.sources.todayId;
  }

  /** The stored ones, then the occurrences of repeating ones. */
  get unfilteredPlannedActivities(): readonly PlannedActivity[] {
    return this.sources.plannedActivitiesOn(this.id);
  }

  /** Leaves out those whose place a ride or activity has taken. */
  get plannedActivities(): readonly PlannedActivity[] {
    return this.unfilteredPlannedActivities.filter((activity) => this.sources.shouldDisplayPlannedActivity(activity));
  }

  get workoutRecords(): readonly WorkoutRecord[] {
    return this.sources.ridesOn(this.id);
  }

  /**
   * A ride without a progression yields an empty array, which `flatMap` removes, so this list can
   * be shorter than the rides and must not be paired with them by index.
   */
  get activityProgressions(): readonly ActivityProgression[] {
    return this.workoutRecords.flatMap(({ id }) => this.sources.store.progressionOf(id) ?? []);
  }

  get activities(): readonly Activity[] {
    return this.sources.store.activitiesDateMap.get(this.id) ?? [];
  }

  /** In the same order on every device: notes and time off first, then a plan above its block. */
  get annotations(): readonly Annotation[] {
    // Plan weeks are left out here. Equal type ids are decided by the id, so the result does not
    // depend on the order in which the sources list the annotations.
    return this.sources
      .annotationsOn(this.id)
      .filter((each) => !each.isPlanWeek && !each.isCustomPlanWeek)
      .toSorted((a, b) => a.typeId - b.typeId || (a.id < b.id ? -1 : 1));
  }

  /**
   * An untracked change is dropped only if its percentage is 0. A change from another source stays
   * even at 0.
   */
  get fitnessThresholds(): readonly FitnessThreshold[] {
    const changes = this.sources.store.fitnessThresholds.get(this.id) ?? [];
    return changes.filter((each) => each.source !== FitnessThresholdSource.NotTracked || each.percentChange !== 0);
  }

  get daylampStatus(): DaylampStatus | null {
    return this.sources.store.getDaylampByDate(this.date);
  }
}

export type RelativeWeek = 'previous' | 'current' | 'future';

/** What a week's header shows. */
export interface WeekSummary {
  readonly id: string;
  readonly type: 'week';
  readonly startDate: StoredDay;
  /**
   * Null for a header made by `createWeekItem`, which does not compare its week with today.
   */
  readonly relativeWeek: RelativeWeek | null;
  /**
   * Null means that no totals were worked out, whereas a `CalendarWeekItem` without entries gives
   * 0.
   */
  readonly actualTss: number | null;
  readonly plannedTss: number | null;
  readonly actualHours: Duration | null;
  readonly plannedHours: Duration | null;
}

/** A header for a week outside the calendar's list, which has no totals. */
export function createWeekItem(id: string, startDate: StoredDay): WeekSummary {
  const totals = { actualTss: null, plannedTss: null, actualHours: null, plannedHours: null };
  return { id, type: 'week', startDate, relativeWeek: null, ...totals };
}

/** The days from one day to the next Sunday, with their totals. */
export class CalendarWeekItem implements WeekSummary, WeekEntries {
  readonly type = 'week';
  readonly id: string;
  readonly days: readonly CalendarDayItem[];

  constructor(
    readonly startDate: StoredDay,
    private readonly sources: DaySources,
  ) {
    this.id = dayIdOf(startDate);
    // Counts the start day itself: a Wednesday gives 7 - 3 + 1 = 5 days, a Monday 7 and a Sunday
    // 1.
    const length = SUNDAY - startDate.isoWeekday() + 1;
    // `add` changes the date it is called on, so each day starts from a clone. Without it
    // `startDate` would move and the offsets would pile up.
    this.days = Array.from({ length }, (_, days) => new CalendarDayItem(startDate.clone().add(days, 'days'), sources));
    // The type argument is needed because `totals` is private. With `totals` computed, the four
    // getters share one sum while something observes them, instead of adding up the week four
    // times.
    makeObservable<this, 'totals'>(this, { totals: computed });
  }

  get relativeWeek(): RelativeWeek {
    const { todayId } = this.sources;
    // Ids put the year first, as in 2024-06-15, so comparing them as text compares the dates. A
    // week that starts on Wednesday 2024-06-12 is in the future on the 10th, current from the 12th
    // to the 16th, and previous from the 17th.
    if (this.id > todayId) return 'future';
    return this.days.some(({ id }) => id === todayId) ? 'current' : 'previous';
  }

  /**
   * Unfiltered on purpose: `sumWeek` looks in this list for the planned activity behind a
   * completed one, which the displayed list may leave out.
   */
  get plannedActivities(): readonly PlannedActivity[] {
    return this.days.flatMap((day) => day.unfilteredPlannedActivities);
  }

  get workoutRecords(): readonly WorkoutRecord[] {
    return this.days.flatMap((day) => day.workoutRecords);
  }

  get activities(): readonly Activity[] {
    return this.days.flatMap((day) => [...day.activities]);
  }

  get actualTss(): number {
    return this.totals.actualTss;
  }

  get plannedTss(): number {
    return this.totals.plannedTss;
  }

  get actualHours(): Duration {
    return this.totals.actualHours;
  }

  get plannedHours(): Duration {
    return this.totals.plannedHours;
  }

  private get totals(): WeekTotals {
    return sumWeek(this);
  }
}

export type CalendarItem = CalendarWeekItem | CalendarDayItem;
