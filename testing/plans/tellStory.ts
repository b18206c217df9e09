/*
 * Starts a service at a fixed date, saves a plan, and sends up to 20 random edits to it. The state
 * is read before and after each edit. Edits of the calendar, and adaptations after a failed ride,
 * are learned as choices, while those that lay the plan out anew are checked against what was
 * learned. The story ends at the first fault, so the last step is the one that led to it. The
 * clock is moved but not put back, which is left to the caller.
 */
import {
  ActivityType,
  AnnotationTypes,
  CustomPlanDiscipline as Discipline,
  RacePriority,
} from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import { addDays } from '@service/calendar/days';
import { type Block, blocksOf } from '@service/plans/blocks';
import { customPlansOf } from '@service/plans/CustomPlan';
import { dayRulesOf } from '@service/plans/dayRules';
import { eventsOf } from '@service/plans/planInput';
import { activitiesOfPlan } from '@service/plans/planRows';
import { Chance } from '@service/sample/Chance';
import { DAY } from '@service/server/input';
import { type RunningService, startService } from '@service/startService';
import { plannedActivitiesOf } from '@service/tables/PlannedActivity';
import { vi } from 'vitest';
import { plannedRider, WATTS } from '../plannedRider';
import { robin, sentRide } from '../service';
import { Choices, isFixed, today, type View } from './Choices';

/**
 * A Monday. With a fixed date a seed tells the same story whenever it is run.
 */
const FIRST_DAY = '2027-01-04T00:00:00.000Z';
const EDITS = 20;

type Request = readonly [method: 'DELETE' | 'PUT', path: string, body?: object];

/** Lets a rider edit a plan and its calendar until what was chosen before is lost. The seed decides what happens. */
export async function tellStory(seed: number): Promise<{ steps: string[]; faults: string[] }> {
  // Comes before the service starts, so that it never sees the real date.
  vi.setSystemTime(FIRST_DAY);
  const service = await startService({ riderZone: 'UTC' });
  const { send } = plannedRider(service);
  // Turns neighbouring seeds into numbers that lie far apart. The factor is odd, so no two seeds
  // of 32 bits share a result.
  const chance = new Chance(Math.imul(seed, 0x9e3779b1));
  const choices = new Choices();
  const steps: string[] = [];
  const faults: string[] = [];
  try {
    const discipline = chance.pick([Discipline.RollingRoadRace, Discipline.OlympicTriathlon]);
    // 49 days, until 22 February. Twenty edits move the date by 20 days at most and pick days up
    // to 13 ahead, so the story stays inside the plan.
    const noGoalEvents = { end: addDays(FIRST_DAY, 7 * 7) };
    const input = { startDate: FIRST_DAY, noGoalEvents, discipline, useOpeners: true };
    await send('POST', 'v2/blueprint/custom-plan/', { customPlanId: chance.id(), input });
    for (let view = look(service); steps.length < EDITS && faults.length === 0;) {
      // One pick in four moves on by a day, so a full story takes about five. This happens before
      // the edits are listed, as they depend on what is past.
      vi.setSystemTime(Date.now() + chance.pick([0, 0, 0, DAY]));
      // The edits are built anew each time, since their ids, days and texts come from the current
      // view. The order of the draws must stay the same for a seed to be repeatable.
      const [step, requests] = chance.pick(Object.entries(possibleEdits(view, chance)));
      steps.push(`${today().slice(0, 10)} ${step}`);
      for (const [method, path, body = {}] of requests) {
        // The faked date stands still by itself. A second for each request gives later changes a
        // later time.
        vi.setSystemTime(Date.now() + 1000);
        await send(method, path, body);
      }
      const before = view;
      view = look(service);
      // The block is recognised by the text of the step, so the wording here and in
      // `possibleEdits` must change together. It is taken from the view before the edit, as that
      // is what was sent.
      const block = step.startsWith('saves the block') ? firstBlockOf(before) : undefined;
      // Days of the block that are already past keep what was chosen.
      const isReset = (day: string) => !!block && day >= today() && day <= block.end;
      // What adapts the plan chooses too.
      if (requests.some(([, path]) => /blueprint|vacation/.test(path)))
        faults.push(...choices.findFaults(before, view, isReset));
      else choices.learn(before, view);
    }
  } catch (failure) {
    // A refused request becomes a fault too, so that the steps that led to it are still reported.
    faults.push(String(failure));
  } finally {
    await service.stop();
  }
  return { steps, faults };
}

/**
 * Reads the service's data directly instead of through requests. `drafted` holds the dropped
 * sessions as well, because they still have a day of their own to which they may return.
 */
function look({ data }: RunningService): View {
  const owner = { data, memberId: robin.member.Id };
  const plan = customPlansOf(owner).all()[0]!;
  const { planned, dropped } = activitiesOfPlan(plan);
  return {
    plan,
    calendar: mapify(plannedActivitiesOf(owner).all(), ({ id }) => id),
    drafted: mapify([...planned, ...dropped], ({ id }) => id),
    dropped: new Set(dropped.map(({ id }) => id)),
    countReasons: dayRulesOf(plan.input, plan.basis).countReasons,
  };
}

/**
 * Relies on the plan outlasting the story, as there is no block left after its end.
 */
const firstBlockOf = ({ plan }: View) => blocksOf(plan.input).find(({ end }) => end >= today())!;

/** What a rider may do next, with the requests. Some of it concerns the same two workouts, or the same day. */
function possibleEdits(view: View, chance: Chance): Record<string, Request[]> {
  const { id: planId, input } = view.plan;
  // Follows the order of the draft. Deleted sessions have no row and fall out, then those that are
  // past or done.
  const coming = [...view.drafted.keys()].flatMap((id) => view.calendar.get(id) ?? []).filter((row) => !isFixed(row));
  // Both may be the same workout, in which case an exchange changes nothing.
  const [one, other] = [chance.pick(coming.slice(0, 8)), chance.pick(coming.slice(0, 8))];
  const date = addDays(today(), chance.pick([...Array(14).keys()]));
  const days = chance.pick([1, 2, 4, 7]);
  const racePriority = chance.pick([RacePriority.A, RacePriority.B, RacePriority.C]);
  const [away, race] = [chance.pick(['away-1', 'away-2']), chance.pick(['race-1', 'race-2'])];
  const block = firstBlockOf(view);
  const change = chance.pick([null, reversedDaysOf(block)]);

  const created = FIRST_DAY;
  const put = (path: string, body?: object): Request => ['PUT', path, body];
  const remove = (id: string): Request => ['DELETE', `v3/plannedactivities?id=${id}`];
  // The picked day is sent along even if it is not among the fields, but `changedFields` names
  // only what was passed: ticking off lists `isManualComplete` alone.
  const edit = (id: string, fields: object) =>
    put('v3/plannedactivities', { id, created, date, ...fields, changedFields: Object.keys(fields) });
  // The rest of the input goes along unchanged, so earlier breaks and races stay in the plan.
  const save = (changes: object, more: object = {}) =>
    put(`v2/blueprint/custom-plan?customPlanId=${planId}`, { input: { ...input, ...changes }, ...more });
  const ride = sentRide(
    { Id: one.id, DateTime: new Date().toISOString(), WorkoutId: one.workoutId },
    { watts: WATTS.fails },
  );
  const timeOff = { id: away, created, date, typeId: AnnotationTypes.TimeOff, duration: `${days}.00:00:00` };
  const event = { id: 'race-3', date, discipline: Discipline.RollingRoadRace };
  // An earlier race-3 is taken out first, so that it moves instead of standing there twice.
  const bEvents = [...input.bEvents.filter(({ id }) => id !== event.id), event];
  // The end is the first day of the last week: a block from 4 to 31 January gives the 4th and the
  // 25th.
  const trainingDayChanges = [{ start: block.start, end: addDays(block.end, -6), change }];

  const [first, second] = [one, other].map((row) => `${row.name} of ${row.date.slice(5, 10)}`);
  const on = `on ${date.slice(5, 10)}`;
  const order = change ? 'from Sunday to Monday' : 'as planned';
  // The keys are the steps that are reported, so two edits with the same text would become one.
  // Cancellations appear only while the plan holds a break or an event.
  return {
    [`has ${first} ${on}`]: [edit(one.id, { date })],
    [`exchanges ${first} and ${second}`]: [edit(one.id, { date: other.date }), edit(other.id, { date: one.date })],
    ...(one.type === other.type && {
      [`replaces ${first} by ${second}`]: [edit(one.id, { workoutId: other.workoutId })],
    }),
    [`deletes ${first}`]: [remove(one.id)],
    [`ticks ${first} off`]: [edit(one.id, { isManualComplete: true })],
    [`fails at ${first} and adapts`]: [
      put('v4/workoutrecords', ride),
      put(`v1/customplans/${planId}/adapt/multiple/1`),
    ],
    [`is ${away} ${on} for ${days} days`]: [
      put('v4/annotations', timeOff),
      put(`v1/customplans/adapt/vacation/${away}`),
    ],
    ...Object.fromEntries(
      input.vacations.map(({ id }) => [
        `cancels ${id}`,
        [put(`v1/customplans/adapt/vacation/${id}/revert?isUpdate=false`)],
      ]),
    ),
    [`has ${race} (${RacePriority[racePriority]}) ${on}`]: [
      edit(race, { date, racePriority, discipline: event.discipline }),
      put(`v2/blueprint/add-race?plannedActivityId=${race}`),
    ],
    ...Object.fromEntries(eventsOf(input).map(({ id }) => [`cancels ${id}`, [remove(id), save({})]])),
    [`saves the block, its days ${order}`]: [save({ trainingDayChanges }, { editPhaseDate: block.start })],
    [`saves all days ${order}, with race-3 ${on}`]: [
      save(
        { defaultTrainingDays: change, bEvents },
        { activities: [{ ...event, created, racePriority: RacePriority.B }] },
      ),
    ],
  };
}

function reversedDaysOf({ weeks }: Block) {
  const { rides, sessions } = weeks[0]!.pattern;
  const activities = [...rides.map(({ day }) => ({ day, activityType: ActivityType.Cycling })), ...sessions];
  const on = (weekday: number) => activities.filter(({ day }) => day === weekday);
  // Mirrors the week, so what was on day 6 comes first. Each activity is cut down to its day and
  // type, as the sessions may carry more.
  return [6, 5, 4, 3, 2, 1, 0].map((weekday) => on(weekday).map(({ day, activityType }) => ({ day, activityType })));
}
