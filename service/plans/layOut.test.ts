/*
 * Checks which of a rider's choices hold once the plan's draft has changed. Each case gives
 * `layOut` the new draft, the draft at the time of the choice, and what was chosen.
 */
import { expect, it } from 'vitest';
import { addDays } from '../calendar/days';
import { workoutCatalogue } from '../catalogue/workouts';
import { planWorkout, readPlannedActivity } from '../tables/PlannedActivity';
import { layOut, type Planned } from './layOut';

const DAY = '2027-01-05T00:00:00.000Z';
const [first, second, third] = workoutCatalogue().workouts.all();
const blank = readPlannedActivity({ id: 'session', created: DAY, date: DAY });
/**
 * All share one id and day unless `fields` says otherwise, so by default only the workout differs.
 */
const planned = (workout: typeof first, fields: Partial<Planned> = {}): Planned => ({
  ...blank,
  ...planWorkout(workout!),
  ...fields,
});

/**
 * No races or breaks count here, and the calendar starts on the session's own day, so no day is
 * refused.
 */
function laidOut(activity: Planned, drafted: Planned, chosen: Planned) {
  const choices = new Map([[activity.id, { drafted, chosen, reasons: 0 }]]);
  return layOut([{ activity, countReasons: () => 0 }], choices, DAY).get(activity.id);
}

it('a chosen workout holds when only the figures of the one that the plan wants have been corrected', () => {
  const chosen = planned(second);
  expect(laidOut(planned(first, { duration: 60 }), planned(first), chosen)).toEqual(chosen);
  expect(laidOut(planned(third), planned(first), chosen)).toEqual(planned(third));
});

it('a session to which the plan gives another day stays there beside one that the rider has moved to that day', () => {
  const on = (id: string, weekday: number) => planned(first, { id, date: addDays(DAY, weekday) });
  // The plan's session was wanted on day 0 and now on day 1, so it is not sent back and keeps its
  // slot. Only a session sent back to its own day yields to a moved one.
  const choices = new Map([
    ['plan', { drafted: on('plan', 0), chosen: on('plan', 0), reasons: 0 }],
    ['rider', { drafted: on('rider', 2), chosen: on('rider', 1), reasons: 0 }],
  ]);
  const sessions = [on('plan', 1), on('rider', 2)].map((activity) => ({ activity, countReasons: () => 0 }));
  expect([...layOut(sessions, choices, DAY).values()]).toEqual([on('plan', 1), on('rider', 1)]);
});

it("a ride keeps its rider's notes and start when the plan gives it another workout", () => {
  const own = { notes: 'With Ada', timeOfDay: 6 * 3600 };
  expect(laidOut(planned(second), planned(first), planned(first, own))).toEqual(planned(second, own));
});
