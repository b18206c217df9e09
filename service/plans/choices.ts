// Notices what riders and adaptations have made of a plan. Nobody reports it: where the calendar differs from the plan as
// it was last laid out, somebody has chosen that.

import { mapify } from '@app/core/tools/collections';
import { isDeepStrictEqual } from 'node:util';
import { type Rider, todayOf } from '../calendar/days';
import { plannedActivitiesOf, type PlannedActivity } from '../calendar/PlannedActivity';
import { memberTable } from '../store/Store';
import type { CustomPlan } from './CustomPlan';
import { asDrafted, type Choice, type DraftedSession, draftSessions, layOut, type Planned } from './layOut';

interface KnownChoices {
  /** The first day that the last change of the plan could reach. */
  readonly from: string;
  readonly choices: readonly Choice[];
}

/** By plan. They are stored because the calendar does not show them while a race or time off has their day. */
const knownChoicesOf = memberTable<KnownChoices>('PlanChoices');

/** What can change without another workout being chosen. */
const PERSONAL = ['date', 'timeOfDay', 'notes'];

/** What has been chosen until now, by session. */
export function readChoices(rider: Rider, plan: CustomPlan): Map<string, Choice> {
  const sessions = draftSessions(plan);
  const { from, choices } = knownChoicesOf(rider).get(plan.id) ?? formerlyTaken(rider, sessions);
  const known = mapify(choices, ({ drafted }) => drafted.id);
  const expected = layOut(sessions, known, from);
  for (const session of sessions) {
    const { id } = session.activity;
    const choice = known.get(id) ?? asDrafted(session);
    known.set(id, follow(choice, session, expected.get(id), plannedActivitiesOf(rider).get(id)));
  }
  return known;
}

export function keepChoices(rider: Rider, plan: CustomPlan, from: string, choices: ReadonlyMap<string, Choice>): void {
  const own = [...choices.values()].filter(({ drafted, chosen }) => !isDeepStrictEqual(drafted, chosen));
  knownChoicesOf(rider).set(plan.id, { from, choices: own });
}

/** The choice with what has changed on the calendar since. Day and workout are chosen apart. */
function follow(
  choice: Choice,
  { activity, countReasons }: DraftedSession,
  expected: Planned | undefined,
  stored: PlannedActivity | undefined,
): Choice {
  if (!stored) return expected ? { drafted: activity, chosen: null, reasons: 0 } : choice;
  const { updated: _, ...present } = stored;
  const changes: Partial<Planned> = Object.fromEntries(
    Object.entries(present).filter(([field, value]) => !isDeepStrictEqual(value, expected?.[field as keyof Planned])),
  );
  const isReplaced = Object.keys(changes).some((field) => !PERSONAL.includes(field));
  const anew = { drafted: activity, chosen: present, reasons: countReasons(present.date) };
  const workout = isReplaced ? anew : choice;
  const day = changes.date ? anew : choice;
  const { date } = day.chosen!;
  return {
    drafted: { ...workout.drafted, date: day.drafted.date },
    chosen: { ...workout.chosen!, ...changes, date },
    reasons: Math.min(day.reasons, countReasons(date)),
  };
}

/** Earlier versions noted only what races and time off had taken: what left the calendar, and from which day. */
const takenOf = memberTable<{
  readonly date: string;
  readonly reasons?: number;
  /** Null if the rider had deleted it before, or still has it on another day. */
  readonly removed: PlannedActivity | null;
  readonly drafted: Planned;
}>('TakenActivity');

function formerlyTaken(rider: Rider, sessions: readonly DraftedSession[]): KnownChoices {
  const choices = sessions.flatMap(({ activity, countReasons }): Choice[] => {
    const stored = plannedActivitiesOf(rider).get(activity.id);
    const taken = takenOf(rider).get(activity.id);
    const present = stored ? [{ drafted: activity, chosen: stored, reasons: countReasons(stored.date) }] : [];
    if (!taken) return present;
    const { date, reasons = 0, removed, drafted } = taken;
    if (removed) return [{ drafted, chosen: { ...removed, date }, reasons }];
    if (!stored) return [{ drafted, chosen: null, reasons }];
    return date === drafted.date ? present : [{ drafted: activity, chosen: { ...stored, date }, reasons }];
  });
  return { from: todayOf(rider), choices };
}
