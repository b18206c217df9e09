import { type Duration, durationOf } from '@app/core/dates/DateTime';
import { dayIdOf, type StoredDay } from '@app/core/dates/StoredDay';
import { sumBy } from '@app/core/tools/numbers';
import type { PlannedActivity } from '../../calendar/PlannedActivity';
import type { AdaptStatus } from './PlanAdaptationService';

/** A planned activity beside what an adaptation makes of it. */
export interface AdaptPair {
  readonly fromActivity: PlannedActivity;
  /** Null when the activity stays as it is, or is removed. */
  readonly toActivity: PlannedActivity | null;
  /** The adaptation removes the activity unless the rider keeps it. */
  readonly isFromDeleted: boolean;
}

/** One day of the preview. A day without planned activities has no items. */
export interface AdaptDay {
  readonly id: string;
  /** A stored day. */
  readonly date: StoredDay;
  readonly items: readonly AdaptPair[];
}

export interface Load {
  readonly duration: Duration;
  readonly tss: number;
}

/** Every day from the first open activity to the last, each with its hardest activity first. */
export function previewDays(originals: readonly PlannedActivity[], status: AdaptStatus): AdaptDay[] {
  const pairs = originals
    .filter(({ isComplete }) => !isComplete)
    .map((original) => createAdaptPair(original, status))
    .toSorted(pairSort);
  const [first, last] = [pairs[0]?.fromActivity.date, pairs.at(-1)?.fromActivity.date];
  if (!first || !last) return [];
  return Array.from({ length: last.diff(first, 'days') + 1 }, (_, days) => {
    const date = first.clone().add(days, 'days');
    const id = dayIdOf(date);
    return { id, date, items: pairs.filter(({ fromActivity }) => dayIdOf(fromActivity.date) === id) };
  });
}

export const isAdaptedDay = ({ items }: AdaptDay): boolean => items.some(({ toActivity }) => toActivity);

/** The load of the day's ISO week, as it is planned and as it would be. `kept` names activities that are not removed. */
export function weekLoads(days: readonly AdaptDay[], day: StoredDay, kept: ReadonlySet<string>) {
  const pairs = days.filter(({ date }) => date.isSame(day, 'isoWeek')).flatMap(({ items }) => items);
  const remaining = pairs.filter(({ isFromDeleted, fromActivity }) => !isFromDeleted || kept.has(fromActivity.id));
  return {
    before: loadOf(pairs.map(({ fromActivity }) => fromActivity)),
    after: loadOf(remaining.map(({ fromActivity, toActivity }) => toActivity ?? fromActivity)),
  };
}

function loadOf(activities: readonly PlannedActivity[]): Load {
  return {
    duration: durationOf(sumBy(activities, ({ displayDuration }) => displayDuration.asMilliseconds())),
    tss: Math.round(sumBy(activities, ({ tss }) => tss)),
  };
}

function createAdaptPair(original: PlannedActivity, status: AdaptStatus): AdaptPair {
  const isVersion = ({ id, date }: PlannedActivity) => id === original.id && dayIdOf(date) === dayIdOf(original.date);
  return {
    fromActivity: original,
    toActivity: status.activities.find(isVersion) ?? null,
    isFromDeleted: status.deletedPlannedActivitiesRampTestDays.includes(original.id),
  };
}

function pairSort({ fromActivity: one }: AdaptPair, { fromActivity: other }: AdaptPair): number {
  return (
    one.date.diff(other.date) ||
    greaterFirst(one.tss, other.tss) ||
    greaterFirst(one.intensity ?? 0, other.intensity ?? 0) ||
    greaterFirst(one.duration.asMilliseconds(), other.duration.asMilliseconds()) ||
    greaterFirst(one.name.toLowerCase(), other.name.toLowerCase())
  );
}

const greaterFirst = <Value>(one: Value, other: Value) => Number(one < other) - Number(one > other);
