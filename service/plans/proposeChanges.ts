// Works out what a plan that is new or has changed must change on the calendar. Nothing is stored here.

import { isDeepStrictEqual } from 'node:util';
import { type Rider, todayOf } from '../calendar/days';
import { isDone, plannedActivitiesOf, type PlannedActivity } from '../tables/PlannedActivity';
import { adaptedActivities } from './adaptationHistory';
import { readChoices } from './choices';
import type { CustomPlan } from './CustomPlan';
import { type Choice, type Choices, draftSessions, laidAnew, layOut, type Planned, type Proposal } from './layOut';

export interface Reach {
  /** The first day that may change, by default today. */
  readonly from?: string;
  /** The days on which the plan also overrides what the rider, but not an adaptation, has changed. */
  readonly resets?: (day: string) => boolean;
}

/**
 * Lays the changed plan out with all that has been chosen. What is past or done stays, and so does a session that would
 * move to a day that has passed.
 */
export function proposeChanges(
  rider: Rider,
  before: CustomPlan | null,
  after: CustomPlan,
  { from = todayOf(rider), resets = () => false }: Reach = {},
): Proposal & { readonly choices: Choices } {
  const choices = before ? readChoices(rider, before) : new Map<string, Choice>();
  const sessions = draftSessions(after);
  const isAdapted = adaptedActivities(rider);
  const activities = new Map(sessions.map(({ activity }) => [activity.id, activity]));
  const isFixed = (stored: PlannedActivity) => stored.date < from || isDone(stored);
  for (const [id, { drafted, chosen, reasons }] of choices) {
    const stored = plannedActivitiesOf(rider).get(id);
    // A session that the plan no longer has could come back with another change.
    const activity = activities.get(id) ?? drafted;
    const hasPassed = activity.date < from;
    const nextDay = chosen && activity.date === drafted.date ? chosen.date : activity.date;
    const wouldMoveToPast = hasPassed && nextDay < from;
    if (stored && (isFixed(stored) || wouldMoveToPast)) {
      choices.set(id, { drafted: activity, chosen: stored, reasons });
    } else if (!hasPassed && resets(activity.date)) {
      const workout = chosen && isAdapted(chosen) ? chosen : laidAnew(drafted, chosen ?? drafted);
      choices.set(id, { drafted, chosen: { ...workout, date: drafted.date }, reasons: 0 });
    }
  }
  const wanted = layOut(sessions, choices, from);
  const saved: Planned[] = [];
  const deleted: PlannedActivity[] = [];
  // Always in the order of the plan: an offer is accepted only if its changes are still the same, their order included.
  for (const id of new Set([...activities.keys(), ...choices.keys()])) {
    const stored = plannedActivitiesOf(rider).get(id);
    const next = wanted.get(id);
    if (stored && isFixed(stored)) continue;
    if (!next) deleted.push(...(stored ? [stored] : []));
    // One that is done, but no longer stored, was deleted by the rider.
    else if (!isDone(next) && !isDeepStrictEqual({ ...next, updated: stored?.updated }, stored)) saved.push(next);
  }
  return { saved, deleted, choices };
}

/** Both proposals as one. Where they change the same activity, the later one holds. */
export function overriding(earlier: Proposal, later: Proposal): Proposal {
  const taken = new Set([...later.saved, ...later.deleted].map(({ id }) => id));
  return {
    saved: [...earlier.saved.filter(({ id }) => !taken.has(id)), ...later.saved],
    deleted: [...earlier.deleted, ...later.deleted],
  };
}
