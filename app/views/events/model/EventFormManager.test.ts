/*
 * Exercises the event form manager together with its real drafts, legs and stages, without
 * rendering anything. The helpers build on each other: `open` creates a manager, `begin` fills in
 * the event's own form and moves on, and `tourOf` adds filled stages. The tests then make the
 * calls that move through the steps, and read the outcome from `event` or from the current step.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { CustomPlanDiscipline, RacePriority } from '@app/core/enumerations';
import moment from 'moment-timezone';
import { expect, it } from 'vitest';
import { EVENT_FORM_INDEX, EventFormManager, type EventFormStart } from './EventFormManager';

/**
 * Moment counts months from zero, so `day(10)` is 10 May 2030, at midnight UTC.
 */
const day = (date: number) => moment.utc([2030, 4, date]);
/**
 * With the name and the date that a new stage gets by itself, this is enough for the stage to be
 * valid.
 */
const effort = { duration: durationOf(3_600_000), intensity: 'hard' } as const;

/**
 * The days used below are later than `minDate`, and there are no other events or plans to clash
 * with. Without `isMetric`, the manager's default applies, which is metric.
 */
function open(start: EventFormStart, isMetric?: boolean) {
  const rules = { today: day(1), minDate: day(1), existingEvents: [], existingPlans: [] };
  return new EventFormManager(start, rules, isMetric);
}

/**
 * Moving on does not submit the event's form, so a missing duration does not matter here. For a
 * stage race it also creates the first stage.
 */
function begin(type: CustomPlanDiscipline, name = 'Tour') {
  const manager = open({ defaultDate: day(10) });
  manager.eventForm.change({ name, type, race: RacePriority.B, intensity: 'easy' });
  manager.showFurtherForm();
  return manager;
}

/**
 * Each stage is filled in before `next`, which stays on an invalid one. The last is not left,
 * since that would append another. Three stages thus fall on 11, 12 and 13 May, and the third is
 * current.
 */
function tourOf(stages: number) {
  const manager = begin(CustomPlanDiscipline.StageRace);
  for (let stage = 1; stage <= stages; stage += 1) {
    manager.stageRace.current!.updateValues({ ...effort, date: day(10 + stage) });
    if (stage < stages) manager.stageRace.next();
  }
  return manager;
}

function nameAndDay({ stageRace }: EventFormManager) {
  const { name, date } = stageRace.current!.values;
  return [name, date?.date()];
}

// The date is not among the missing fields, as `defaultDate` supplies it. A triathlon takes its
// durations from its legs, and a stage race its whole effort from its stages.
it.each([
  [undefined, ['name', 'type', 'duration', 'intensity']],
  [CustomPlanDiscipline.ClimbingRoadRace, ['name', 'duration', 'intensity']],
  [CustomPlanDiscipline.OlympicTriathlon, ['name', 'intensity']],
  [CustomPlanDiscipline.StageRace, ['name']],
])('an empty event of discipline %s lacks %j', (type, fields) => {
  const { eventForm } = open({ defaultDate: day(10) });
  eventForm.change({ type });
  // A valid field can keep its key with the value `undefined`, so the keys are filtered by their
  // message.
  const { errors } = eventForm.formState;
  expect(Object.keys(errors).filter((name) => errors[name])).toEqual(fields);
});

it('an event that has got its first day again is as it was, wherever the rider is', () => {
  // Midnight in Berlin is 22:00 UTC on 9 May. The manager must keep the calendar day rather than
  // the instant, or `day(10)` would count as a change.
  const manager = open({ defaultDate: moment.tz('2030-05-10', 'Europe/Berlin') });
  manager.eventForm.change({ date: day(11) });
  expect(manager.isChanged).toBe(true);
  manager.eventForm.change({ date: day(10) });
  expect(manager.isChanged).toBe(false);
});

it('a new triathlon gets standard legs, and a stored one keeps its own until it becomes one of another type', () => {
  const { event } = begin(CustomPlanDiscipline.OlympicTriathlon);
  expect(event.stages.map(({ distance, duration, tss }) => [distance, Math.round(duration!.asSeconds()), tss])).toEqual(
    [
      [1500, 1800, 0],
      [40_000, 5600, 53],
      [10_000, 4200, 39],
    ],
  );
  // The event is now a stored one. Setting the same discipline again calls `prefill`, which
  // returns early, so the 1400 survives. The sprint type differs and overwrites all three legs.
  const edited = open({ event });
  edited.triathlon.current.updateValues({ distance: 1400 });
  edited.eventForm.change({ type: CustomPlanDiscipline.OlympicTriathlon, intensity: 'hard' });
  const distances = () => edited.event.stages.map(({ distance }) => distance);
  expect(distances()).toEqual([1400, 40_000, 10_000]);
  edited.eventForm.change({ type: CustomPlanDiscipline.SprintTriathlon });
  expect(distances()).toEqual([750, 20_000, 5000]);
  // The slice drops the run, and a stored triathlon must have all three legs.
  expect(() => open({ event: { ...event, stages: event.stages.slice(0, 2) } })).toThrow('swim, bike and run');
});

// 1500 m are about 1640 yards. Only the swim is converted; the bike and the run stay in meters.
it('a swim is as long in yards', () => {
  const manager = open({ defaultDate: day(10) }, false);
  manager.eventForm.change({ type: CustomPlanDiscipline.OlympicTriathlon });
  expect(manager.event.stages.map(({ distance }) => distance)).toEqual([1640, 40_000, 10_000]);
});

// Only a change that has the key `type` or `intensity` prefills the legs, so one with just a name
// leaves the 1400 alone.
it('the legs that the rider has changed outlast a correction of the name, but not another discipline', () => {
  const manager = begin(CustomPlanDiscipline.OlympicTriathlon);
  const swimDistance = () => manager.event.stages[0]!.distance;
  manager.triathlon.current.updateValues({ distance: 1400 });
  manager.eventForm.change({ name: 'Lake Tour' });
  expect(swimDistance()).toBe(1400);
  manager.eventForm.change({ type: CustomPlanDiscipline.SprintTriathlon });
  expect(swimDistance()).toBe(750);
});

// The rider reaches the run, goes back to the bike and empties its duration. `next` then stays at
// index 1, while the reached index remains 2. `select` does not validate, so the run can still be
// chosen, and only `submit` refuses.
it('a leg with an error stays open, and the triathlon cannot be saved', () => {
  const manager = begin(CustomPlanDiscipline.SprintTriathlon);
  const { triathlon } = manager;
  triathlon.next();
  triathlon.next();
  manager.goBack();
  triathlon.current.updateValues({ duration: durationOf(0) });
  triathlon.next();
  expect([triathlon.currentIndex, triathlon.reachedIndex]).toEqual([1, 2]);
  triathlon.select(2);
  expect([triathlon.submit(), triathlon.hasErrorsBeforeRun]).toEqual([false, true]);
});

// `next` appends a second stage for 12 May, a day after the first, but without a duration or an
// intensity. The rider is back on the valid first stage, so `submit` moves to the wrong one.
it('an empty stage that the rider has left is shown instead of being saved', () => {
  const manager = tourOf(1);
  manager.stageRace.next();
  manager.goBack();
  expect(manager.stageRace.submit()).toBe(false);
  expect(nameAndDay(manager)).toEqual(['S2 - Tour', 12]);
});

// Deleting the current stage selects the one before it, or the new first one. Deleting another
// leaves the current form in place, and its name is not renumbered: S3 stays S3 as the second of
// two.
it.each([
  [0, 0, 'S2 - Tour'],
  [2, 2, 'S2 - Tour'],
  [2, 0, 'S3 - Tour'],
])('on stage %i of three, deleting stage %i leads to %s', (current, deleted, name) => {
  const manager = tourOf(3);
  manager.stageRace.select(current);
  manager.deleteStage(deleted);
  expect(manager.stageRace.current!.values.name).toBe(name);
  expect(manager.event.stages).toHaveLength(2);
});

// With no earlier stage to count from, the new one takes the event's own day, the 10th, and not
// the 11th of the deleted stage.
it('deleting the only stage leads back to the event, and on to a new first stage', () => {
  const manager = tourOf(1);
  manager.deleteStage(0);
  expect(manager.currentFormIndex).toBe(EVENT_FORM_INDEX);
  manager.showFurtherForm();
  expect(manager.event.stages).toMatchObject([{ name: 'S1 - Tour', date: day(10) }]);
});

it('a stored stage race opens on the named stage, or on a new one', () => {
  const { event } = tourOf(3);
  expect(open({ event, currentStageFormId: event.stages[1]!.id }).stageRace.currentIndex).toBe(1);
  // No stage is named, so a fourth is appended, a day after the third on the 13th.
  expect(nameAndDay(open({ event }))).toEqual(['S4 - Tour', 14]);
});
