/*
 * Checks the wizard's rules, the conversion of its answers and the movement between its steps,
 * without rendering a view. Small builders make races and tours at a number of days from one
 * shared start, so a case reads as a list of offsets. The request test goes through a real form,
 * because what the form does to events and answers is part of what is expected.
 */
import { dayIdOf, todayOf } from '@app/core/dates/StoredDay';
import {
  ActivityType,
  CustomPlanDiscipline,
  CustomPlanVolume,
  FtpEvaluationMode,
  RacePriority,
} from '@app/core/enumerations';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { describe, expect, it } from 'vitest';
import { BlueprintForm, PlanExperienceLevel } from './BlueprintForm';
import { convertBlueprintFormContextToApiRequest } from './blueprintRequest';
import { isPlanNameValid, validateEvents } from './blueprintRules';
import { EVENTS_STEP_INDEX, VOLUME_STEP_INDEX, WizardSteps } from './WizardSteps';

const { A, B } = RacePriority;
const { Criterium, Gravel, SprintTriathlon, StageRace } = CustomPlanDiscipline;
const start = todayOf();
/**
 * Moment's add changes the object it is called on, so the shared start is cloned first.
 */
const day = (offset: number) => start.clone().add(offset, 'days');

function race(priority: RacePriority, offset: number): PlanEvent {
  const type = Criterium;
  return {
    id: `race ${offset}`,
    name: '',
    type,
    targetDiscipline: type,
    race: priority,
    date: day(offset),
    stages: [],
  };
}

/**
 * The tour keeps an own date at day 200, far from its stages. A check that read that date instead
 * of the stages would give another result.
 */
function tour(priority: RacePriority, ...offsets: number[]): PlanEvent {
  const stage = { type: ActivityType.Cycling, name: '', tss: 0, description: '' };
  const stages = offsets.map((offset) => ({ ...stage, id: `stage ${offset}`, date: day(offset) }));
  return { ...race(priority, 200), id: 'tour', type: StageRace, targetDiscipline: Gravel, stages };
}

/**
 * Fills in volume and experience, without which the conversion throws.
 */
function answeredForm(): BlueprintForm {
  const form = new BlueprintForm(start, FtpEvaluationMode.Automatic);
  form.updateValues({ volume: CustomPlanVolume.Low, experience: PlanExperienceLevel.New });
  return form;
}

// A single space passes, as the length is counted without trimming.
it('takes names of 1 to 100 characters', () => {
  expect(['', ' ', 'x'.repeat(100), 'x'.repeat(101)].map(isPlanNameValid)).toEqual([false, true, true, false]);
});

// Weeks are whole and rounded down. Days 30 and 86 are 56 days apart, exactly 8 weeks, while 30
// and 85 give 55 days and so 7. The tour with stages on days 8 and 6 starts on day 6, which is 0
// weeks after the start.
it.each([
  ['only minor races', [race(B, 30)], 'Please add an A race.'],
  ['main races 8 weeks apart', [race(A, 30), race(A, 86)], undefined],
  ['main races a day closer', [race(A, 30), race(A, 85)], 'Your A races should be at least 8 weeks apart.'],
  ['a main stage race close by', [race(A, 30), tour(A, 60)], 'Your A races should be at least 8 weeks apart.'],
  ['a main race after a week, and a minor one before', [race(B, 2), race(A, 7)], undefined],
  [
    'a minor stage in the first week',
    [tour(B, 8, 6), race(A, 30)],
    'An event must be after one week from the start date.',
  ],
])('checks %s', (_, events, message) => {
  expect(validateEvents(events, start)).toBe(message);
});

describe('the answers', () => {
  it('let the usual end date follow the sport, and keep one that was picked', () => {
    const form = answeredForm();
    const weeksAfter = (discipline: CustomPlanDiscipline) => {
      form.setDiscipline(discipline);
      return form.values.endDate.diff(start, 'weeks');
    };
    expect([weeksAfter(SprintTriathlon), weeksAfter(Gravel)]).toEqual([24, 28]);
    // 70 days are 10 weeks, and the triathlon's usual 24 must not replace them.
    form.updateValues({ endDate: day(70) });
    expect(weeksAfter(SprintTriathlon)).toBe(10);
  });

  it('name every stage with its day and with the discipline that the rider trains for the race', () => {
    const form = answeredForm();
    // The stages go in as 61, 60 and are expected as 60, 61. The conversion keeps the order it
    // gets, so this relies on the form to sort them.
    form.setEvent(tour(A, 61, 60));
    const { aEvents, discipline, noGoalEvents, experienceLevel } = convertBlueprintFormContextToApiRequest(
      form.values,
      null,
    );
    expect(aEvents.map((each) => ({ ...each, date: dayIdOf(each.date) }))).toEqual(
      [60, 61].map((offset) => ({
        id: `stage ${offset}`,
        stageEventId: 'tour',
        date: dayIdOf(day(offset)),
        discipline,
      })),
    );
    expect({ discipline, noGoalEvents, experienceLevel }).toEqual({
      discipline: Gravel,
      noGoalEvents: null,
      experienceLevel: 1,
    });
  });
});

it('moves on by one step for two presses, and lets the strip of steps lead only backwards', () => {
  const steps = new WizardSteps();
  const done = () => steps.records.filter(({ isCompleted }) => isCompleted).length;
  steps.startAt(EVENTS_STEP_INDEX);
  // The second press still names the step that was left, so it must not count. If it did, stepBack
  // would end one step too far on.
  steps.stepForwardFrom(EVENTS_STEP_INDEX);
  steps.stepForwardFrom(EVENTS_STEP_INDEX);
  steps.stepBack();
  steps.stepTo(EVENTS_STEP_INDEX + 1);
  expect([steps.currentStepIndex, done()]).toEqual([EVENTS_STEP_INDEX, 6]);
  steps.stepTo(VOLUME_STEP_INDEX);
  expect([steps.currentStepIndex, done()]).toEqual([VOLUME_STEP_INDEX, 3]);
});
