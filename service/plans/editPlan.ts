// What each edit of the rider's makes of a stored plan.

import { CustomPlanPhase, RacePriority } from '@app/core/enumerations';
import { planFor } from '../../assets/plans/catalogue';
import { addDays, mondayOf } from '../calendar/days';
import { refuse } from '../server/input';
import type { PlannedActivity } from '../tables/PlannedActivity';
import { type Block, blocksOf, changeOf, turnsOf } from './blocks';
import { type CustomPlan, isAdHoc, withInput } from './CustomPlan';
import { countWeeks } from './phases';
import { disciplineOf } from './planEvents';
import { type DatedChange, type EventDate, eventsOf, type PlanInput } from './planInput';

const lastMondayOf = ({ end }: Block) => mondayOf(end);

/**
 * The input of an edited plan. If it still starts on the same day, its weeks follow from those that the rider has behind
 * them. Otherwise another race could put two recovery weeks in a row, or none for a long time, and another volume could
 * double the training from one week to the next. The recovery week after which a triathlon plan turns is known before it
 * comes.
 */
export function afterRiddenWeeks({ input: before }: CustomPlan, input: PlanInput, today: string): PlanInput {
  const weeks = input.startDate === before.startDate ? blocksOf(before).flatMap((block) => block.weeks) : [];
  const isKnown = (monday: string) => monday <= today || before.recoveryWeeks?.includes(monday);
  const recoveryWeeks = weeks.filter(({ kind, monday }) => kind === 'recovery' && isKnown(monday));
  // The first week counts once it has begun, because there is nothing else to grow from.
  const ridden = weeks.filter(
    ({ monday }, position) => monday < mondayOf(today) || (position === 0 && before.startDate < today),
  );
  return {
    ...input,
    recoveryWeeks: recoveryWeeks.length > 0 ? recoveryWeeks.map(({ monday }) => monday) : null,
    riddenVolumes:
      ridden.length > 0 ? ridden.map(({ volume }, position) => before.riddenVolumes?.[position] ?? volume) : null,
  };
}

/**
 * Devices find a block's changes by its first day, so the changes must move with the blocks when a new race or start
 * moves those.
 */
export function withChangesOnBlocks(plan: CustomPlan): CustomPlan {
  const blocks = blocksOf(plan.input);
  const follow = <Value>(changes: readonly DatedChange<Value>[]) =>
    blocks.flatMap((block) => {
      const change = changeOf(changes, block.start, block.weeks.length);
      return change === undefined ? [] : { start: block.start, end: lastMondayOf(block), change };
    });
  const { volumeChanges, trainingDayChanges } = plan.input;
  return withInput(plan, { volumeChanges: follow(volumeChanges), trainingDayChanges: follow(trainingDayChanges) });
}

/** Takes what the input says about one block, and how the FTP is assessed. */
export function withBlockOf(plan: CustomPlan, sent: PlanInput, { start, end }: Block): CustomPlan {
  const isOwn = (change: DatedChange<unknown>) => change.start >= start && change.start <= end;
  const merge = <Value>(stored: readonly DatedChange<Value>[], given: readonly DatedChange<Value>[]) => [
    ...stored.filter((change) => !isOwn(change)),
    ...given.filter(isOwn),
  ];
  return withInput(plan, {
    volumeChanges: merge(plan.input.volumeChanges, sent.volumeChanges),
    trainingDayChanges: merge(plan.input.trainingDayChanges, sent.trainingDayChanges),
    planChanges: merge(plan.input.planChanges, sent.planChanges),
    ftpEvaluationMode: sent.ftpEvaluationMode,
  });
}

/**
 * A triathlon plan under way keeps its weeks until its next recovery week is over. The blocks after that lose the
 * rider's changes.
 */
export function withTriathlonMasters(plan: CustomPlan, useMastersPlan: boolean, today: string): CustomPlan {
  const { input } = plan;
  if (useMastersPlan === input.useMastersPlan) return plan;
  const blocks = blocksOf(input);
  const present = blocks.find(({ end }) => end >= today);
  if (!present || today <= input.startDate) {
    return withInput(plan, { useMastersPlan, planChanges: [], volumeChanges: [], trainingDayChanges: [] });
  }
  const weeks = blocks.flatMap((block) => block.weeks).filter(({ monday }) => monday >= mondayOf(today));
  const end = (weeks.find(({ kind }) => kind === 'recovery') ?? weeks.at(-1)!).monday;
  const until = <Value>(changes: readonly DatedChange<Value>[]) =>
    changes.filter(({ start }) => start <= end).map((each) => ({ ...each, end: each.end < end ? each.end : end }));
  // Riders cannot choose among base plans, so this one is no choice of theirs. Theirs come after it, and so hold.
  const former = planFor({ ...present.plan, phase: CustomPlanPhase.Base1, discipline: input.discipline });
  return withInput(plan, {
    ...afterRiddenWeeks(plan, input, end),
    useMastersPlan,
    planChanges: [{ start: end, end, change: former.id }, ...until(input.planChanges)],
    volumeChanges: until(input.volumeChanges),
    trainingDayChanges: until(input.trainingDayChanges),
  });
}

/**
 * The end stays, so that moving one plan out of another's way cannot push it into a third. A plan of the catalogue keeps
 * all its weeks, and ends as much later as it starts.
 */
export function withStart(plan: CustomPlan, startDate: string): CustomPlan {
  if (isAdHoc(plan)) {
    const weeks = countWeeks(plan.input.startDate, plan.end);
    return withInput(plan, { startDate, noGoalEvents: { end: addDays(mondayOf(startDate), 7 * (weeks - 1)) } });
  }
  if (startDate > plan.end) refuse('start', "a day before the plan's end");
  // All weeks are laid out anew, and the recovery week after which a triathlon plan turned may be none by then.
  const turns = turnsOf(plan.input);
  const planChanges = plan.input.planChanges.filter((change) => !turns.includes(change));
  const started = withInput(plan, { startDate, planChanges, recoveryWeeks: null, riddenVolumes: null });
  const moved = started.end === plan.end ? started : withInput(started, { noGoalEvents: { end: mondayOf(plan.end) } });
  return withChangesOnBlocks(moved);
}

/** Adds a race, or takes over its new day or priority. The plan ends sooner only if its last race was moved. */
export const withRace = (plan: CustomPlan, race: PlannedActivity): CustomPlan =>
  withChangesOnBlocks(withEvent(plan, eventOf(race), race.racePriority));

/** Takes over what has become of the plan's races on the calendar: they may have been moved, re-ranked or deleted. */
export function withRacesAsOn(calendar: readonly PlannedActivity[], plan: CustomPlan): CustomPlan {
  const followed = eventsOf(plan.input).reduce((before, event) => {
    const race = calendar.find(({ id }) => id === event.id);
    return race ? withEvent(before, eventOf(race), race.racePriority) : withEvent(before, event, RacePriority.None);
  }, plan);
  // Laying the plan out takes time, so this waits until all races are known.
  return withChangesOnBlocks(followed);
}

const eventOf = (race: PlannedActivity): EventDate => ({
  id: race.id,
  stageEventId: race.plannedActivityGroupId,
  date: race.date,
  discipline: disciplineOf(race),
});

/** An event without a priority is removed from the plan. */
function withEvent(plan: CustomPlan, changed: EventDate, racePriority: RacePriority): CustomPlan {
  const listed = (events: readonly EventDate[], priority: RacePriority) => [
    ...events.filter((event) => event.id !== changed.id),
    ...(racePriority === priority ? [changed] : []),
  ];
  const { input } = plan;
  const aEvents = listed(input.aEvents, RacePriority.A);
  const hasLostGoal = aEvents.length < input.aEvents.length;
  const needsEnd = hasLostGoal || input.aEvents.length === 0;
  return withInput(plan, {
    aEvents,
    bEvents: listed(input.bEvents, RacePriority.B),
    cEvents: listed(input.cEvents, RacePriority.C),
    noGoalEvents: needsEnd ? { end: mondayOf(plan.end) } : input.noGoalEvents,
  });
}
