// Notices what riders and adaptations have made of a plan. Nobody reports it: where the calendar differs from the plan as
// it was last laid out, somebody has chosen that.

import { mapify } from '@app/core/tools/collections';
import { isDeepStrictEqual } from 'node:util';
import { type Rider, todayOf } from '../calendar/days';
import { plannedActivitiesOf, type PlannedActivity } from '../calendar/PlannedActivity';
import { tablePerMember } from '../store/Store';
import type { CustomPlan } from './CustomPlan';
import {
  asDrafted,
  type Choice,
  type Choices,
  type DraftedSession,
  draftSessions,
  layOut,
  type Planned,
} from './layOut';

/**
 * What was known when a plan last changed, and the first day that the change could reach. It is stored because the
 * calendar does not show what was chosen for a day that a race or time off has taken.
 */
const knownOf = tablePerMember<{ readonly from: string; readonly choices: readonly Choice[] }>('PlanChoices');

/** What can change without another workout being chosen. The notes of runs and swims say how to train. */
const personalFieldsOf = ({ notes }: Planned) => ['date', 'timeOfDay', ...(notes === null ? ['notes'] : [])];

/** What has been chosen until now, by session. */
export function readChoices(rider: Rider, plan: CustomPlan): Map<string, Choice> {
  const sessions = draftSessions(plan);
  const { from, choices } = knownOf(rider).get(plan.id) ?? {
    from: todayOf(rider),
    choices: sessions.map((session) => formerChoice(rider, session)),
  };
  const known = mapify(choices, ({ drafted }) => drafted.id);
  const expected = layOut(sessions, known, from);
  for (const session of sessions) {
    const { id } = session.activity;
    const choice = known.get(id) ?? asDrafted(session.activity);
    known.set(id, follow(choice, session, expected.get(id), plannedActivitiesOf(rider).get(id)));
  }
  return known;
}

export function keepChoices(rider: Rider, plan: CustomPlan, from: string, choices: Choices): void {
  // The calendar shows what has become of a session that is past. One that was done early could still be deleted.
  const isPast = ({ id, date }: Planned) => date < from && (plannedActivitiesOf(rider).get(id)?.date ?? from) < from;
  const own = [...choices.values()].filter(
    ({ drafted, chosen, reasons }) => !isPast(drafted) && (reasons > 0 || !isDeepStrictEqual(drafted, chosen)),
  );
  knownOf(rider).set(plan.id, { from, choices: own });
}

/** The choice with what has changed on the calendar since. A day and a workout are chosen apart. */
function follow(choice: Choice, session: DraftedSession, expected?: Planned, stored?: PlannedActivity): Choice {
  const { activity, countReasons } = session;
  if (!stored && expected) return { drafted: activity, chosen: null, reasons: 0 };
  // Reasons that are over count anew when they come back.
  const reasons = choice.chosen ? Math.min(choice.reasons, countReasons(choice.chosen.date)) : 0;
  if (!stored) return { ...choice, reasons };
  const { updated: _, ...chosen } = stored;
  const fields = Object.keys(chosen) as (keyof Planned)[];
  const changed = fields.filter((field) => !isDeepStrictEqual(chosen[field], expected?.[field]));
  const anew = { drafted: activity, chosen, reasons: countReasons(chosen.date) };
  const day = changed.includes('date') ? anew : { ...choice, reasons };
  const personal = personalFieldsOf(activity);
  const workout = changed.some((field) => !personal.includes(field)) ? anew : choice;
  const changes = Object.fromEntries(changed.map((field) => [field, chosen[field]]));
  const { date } = day.chosen!;
  return {
    drafted: { ...workout.drafted, date: day.drafted.date },
    chosen: { ...workout.chosen!, ...changes, date },
    reasons: day.reasons,
  };
}

/** Earlier versions noted only the sessions that had lost a day, and what left the calendar there. */
const takenOf = tablePerMember<{
  readonly date: string;
  readonly reasons?: number;
  readonly removed: PlannedActivity | null;
  readonly drafted: Planned;
}>('TakenActivity');

function formerChoice(rider: Rider, session: DraftedSession): Choice {
  const { id } = session.activity;
  const stored = plannedActivitiesOf(rider).get(id);
  const present = follow(asDrafted(session.activity), session, undefined, stored);
  const taken = takenOf(rider).get(id);
  if (!taken) return present;
  const { date, reasons = 0, removed, drafted } = taken;
  if (removed || !stored) return { drafted, chosen: removed && { ...removed, date }, reasons };
  // It is on its own day while it waits for the one that it lost, or has lost its own and lies on another.
  return date === drafted.date ? present : { ...present, chosen: { ...stored, date }, reasons };
}
