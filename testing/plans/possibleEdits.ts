/*
 * Lists what a rider could do next to a plan, each edit with a readable step and the requests that
 * carry it out in their order. Nothing is sent here. The random picks are drawn once, before the
 * list is built, and shared by its entries, which is how different edits come to meet at the same
 * workout or day. An edit also tells whether it lays the plan out anew, and which block it saves.
 */
import {
  ActivityType,
  AnnotationTypes,
  CustomPlanDiscipline as Discipline,
  RacePriority,
} from '@app/core/enumerations';
import { addDays } from '@service/calendar/days';
import { isDone, type PlannedActivity } from '@service/calendar/PlannedActivity';
import { type Block, blocksOf } from '@service/plans/blocks';
import { eventsOf } from '@service/plans/planInput';
import type { Chance } from '@service/sample/Chance';
import { WATTS } from '../plannedRider';
import { sentRide } from '../service';
import { today, type View } from './Choices';

type Request = readonly [method: 'DELETE' | 'PUT', path: string, body?: object];

export interface Edit {
  readonly step: string;
  readonly requests: readonly Request[];
  /** Whether the plan is laid out anew. Otherwise the calendar itself is changed. */
  readonly laysOut: boolean;
  /** The block that is saved. */
  readonly block?: Block;
}

/**
 * For edits of the calendar itself. Having the plan adapted after a failed ride counts among them,
 * although it goes through the plan's path.
 */
const choose = (step: string, ...requests: Request[]): Edit => ({ step, requests, laysOut: false });
const layOut = (step: string, ...requests: Request[]): Edit => ({ step, requests, laysOut: true });

const created = '2027-01-04T00:00:00.000Z';
const discipline = Discipline.RollingRoadRace;

/**
 * `date` is filled with a fixed day unless the fields bring their own. `changedFields` lists just
 * the given fields, so a replaced workout does not name its date as changed.
 */
const put = (id: string, fields: object): Request => [
  'PUT',
  'v3/plannedactivities',
  { id, created, date: created, ...fields, changedFields: Object.keys(fields) },
];
const remove = (id: string): Request => ['DELETE', `v3/plannedactivities?id=${id}`];

const nameOfDay = (day: string) => day.slice(5, 10);
const nameOf = ({ name, date }: PlannedActivity) => `${name} of ${nameOfDay(date)}`;

/** The training days of the block's week, from its end to its beginning. */
function reversedDays({ weeks }: Block) {
  // Only the first week is read, so its pattern stands for the whole block.
  const { rides, sessions } = weeks[0]!.pattern;
  const activities = [
    ...rides.map(({ day }) => ({ day, activityType: ActivityType.Cycling })),
    ...sessions.map(({ day, activityType }) => ({ day, activityType })),
  ];
  // The first list holds what was on day 6 and the last what was on day 0: a ride of day 1 ends up
  // at index 5. There are seven lists even if some are empty.
  return [6, 5, 4, 3, 2, 1, 0].map((weekday) => activities.filter(({ day }) => day === weekday));
}

/** What a rider may do next. Some of it concerns the same two workouts, or the same day. */
export function possibleEdits({ plan, sessions, calendar }: View, chance: Chance): readonly Edit[] {
  const { input } = plan;
  const isOpen = (planned: PlannedActivity) => planned.date >= today() && !isDone(planned);
  // Sessions that were deleted have no row on the calendar and fall out here, before those that
  // are past or done.
  const coming = sessions.flatMap(({ id }) => calendar.get(id) ?? []).filter(isOpen);
  // Both picks come from the first eight and may be the same workout. An exchange then leaves it
  // on its day.
  const [one, other] = [chance.pick(coming.slice(0, 8)), chance.pick(coming.slice(0, 8))];
  const { type, workoutId, name } = other;
  // From today up to 13 days ahead.
  const date = addDays(today(), chance.pick([...Array(14).keys()]));
  const on = `on ${nameOfDay(date)}`;

  const ride = { Id: one.id, DateTime: new Date().toISOString(), WorkoutId: one.workoutId };
  // With just two ids, a later time off often reuses the id of an earlier one instead of adding
  // another. The races below do the same.
  const timeOff = { id: chance.pick(['away-1', 'away-2']), created, date, typeId: AnnotationTypes.TimeOff };
  const days = chance.pick([1, 2, 4, 7]);
  const raceId = chance.pick(['race-1', 'race-2']);
  const racePriority = chance.pick([RacePriority.A, RacePriority.B, RacePriority.C]);
  const race = { id: 'race-3', date, discipline };

  // The first block that has not ended, so the plan must reach at least to today.
  const block = blocksOf(input).find(({ end }) => end >= today())!;
  const change = chance.pick([null, reversedDays(block)]);
  const order = change ? 'from Sunday to Monday' : 'as planned';
  // Sends the whole input with the changes on top. It has to come from the current view, or the
  // request would take back earlier edits.
  const save = (changes: object, more: object = {}): Request => [
    'PUT',
    `v2/blueprint/custom-plan?customPlanId=${plan.id}`,
    { input: { ...input, ...changes }, ...more },
  ];

  // The length of the list varies: a replacement needs two workouts of the same type, and there is
  // one cancellation for each break and each event that the plan holds.
  return [
    choose(`moves ${nameOf(one)} to ${nameOfDay(date)}`, put(one.id, { date })),
    choose(
      `exchanges ${nameOf(one)} with ${nameOf(other)}`,
      put(one.id, { date: other.date }),
      put(other.id, { date: one.date }),
    ),
    ...(one.type === type ? [choose(`replaces ${nameOf(one)} by ${name}`, put(one.id, { workoutId, name }))] : []),
    choose(`deletes ${nameOf(one)}`, remove(one.id)),
    choose(`ticks ${nameOf(one)} off`, put(one.id, { isManualComplete: true })),
    choose(
      `fails at ${nameOf(one)}, and has the plan adapted`,
      ['PUT', 'v4/workoutrecords', sentRide(ride, { watts: WATTS.fails })],
      ['PUT', `v1/customplans/${plan.id}/adapt/multiple/1`],
    ),
    layOut(
      `is away for ${days} days from ${nameOfDay(date)} (${timeOff.id})`,
      ['PUT', 'v4/annotations', { ...timeOff, duration: `${days}.00:00:00` }],
      ['PUT', `v1/customplans/adapt/vacation/${timeOff.id}`],
    ),
    ...input.vacations.map(({ id }) =>
      layOut(`cancels ${id}`, ['PUT', `v1/customplans/adapt/vacation/${id}/revert?isUpdate=false`]),
    ),
    layOut(`has ${raceId} (${RacePriority[racePriority]}) ${on}`, put(raceId, { date, racePriority, discipline }), [
      'PUT',
      `v2/blueprint/add-race?plannedActivityId=${raceId}`,
    ]),
    ...eventsOf(input).map(({ id }) => layOut(`cancels ${id}`, remove(id), save({}))),
    {
      ...layOut(
        `arranges the week of the block ${order}`,
        save(
          { trainingDayChanges: [{ start: block.start, end: addDays(block.end, -6), change }] },
          { editPhaseDate: block.start },
        ),
      ),
      block,
    },
    // The wizard sends a race with the same request.
    layOut(
      `arranges all weeks ${order}, and has race-3 (B) ${on}`,
      save(
        { defaultTrainingDays: change, bEvents: [...input.bEvents.filter(({ id }) => id !== race.id), race] },
        { activities: [{ ...race, created, racePriority: RacePriority.B }] },
      ),
    ),
  ];
}
