// Notices what riders and adaptations have made of a plan. Nobody reports it: where the calendar differs from the plan as
// it was last laid out, somebody has chosen that.

import { mapify } from '@app/core/tools/collections';
import { isDeepStrictEqual } from 'node:util';
import { type Rider, todayOf } from '../calendar/days';
import { tablePerMember } from '../store/Store';
import { plannedActivitiesOf, type PlannedActivity } from '../tables/PlannedActivity';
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
  const { from, choices } = knownOf(rider).get(plan.id) ?? { from: todayOf(rider), choices: [] };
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
  // The calendar shows what has become of a session that is past. One whose own day is still to come may have been done
  // early, and would come back after its deletion.
  const isPast = ({ id, date }: Planned) => date < from && (plannedActivitiesOf(rider).get(id)?.date ?? from) < from;
  const own = [...choices.values()].filter(
    ({ drafted, chosen, reasons }) => !isPast(drafted) && (reasons > 0 || !isDeepStrictEqual(drafted, chosen)),
  );
  knownOf(rider).set(plan.id, { from, choices: own });
}

/** The choice with what has changed on the calendar since. */
function follow(
  choice: Choice,
  { activity, countReasons }: DraftedSession,
  expected?: Planned,
  stored?: PlannedActivity,
): Choice {
  if (!stored && expected) return { drafted: activity, chosen: null, reasons: 0 };
  // A race or break that is cancelled is no longer accepted: if it returns, it takes the day.
  const reasons = choice.chosen ? Math.min(choice.reasons, countReasons(choice.chosen.date)) : 0;
  const known = { ...choice, reasons };
  if (!stored) return known;
  const { updated: _, ...present } = stored;
  const anew = { drafted: activity, chosen: present, reasons: countReasons(present.date) };
  return expected ? followEdits(known, anew, expected) : anew;
}

/** Day and workout are chosen separately: where the rider has changed only one of them, the other choice holds. */
function followEdits(known: Choice, anew: Choice & { readonly chosen: Planned }, expected: Planned): Choice {
  const { drafted, chosen: present } = anew;
  const fields = Object.keys(present) as (keyof Planned)[];
  const edited = fields.filter((field) => !isDeepStrictEqual(present[field], expected[field]));
  const personal = personalFieldsOf(drafted);
  const day = edited.includes('date') ? anew : known;
  const workout = edited.some((field) => !personal.includes(field)) ? anew : known;
  const edits = Object.fromEntries(edited.map((field) => [field, present[field]]));
  return {
    drafted: { ...workout.drafted, date: day.drafted.date },
    chosen: { ...workout.chosen!, ...edits, date: day.chosen!.date },
    reasons: day.reasons,
  };
}
