/*
 * Checks how the plan that runs on a day is told from calendar annotations alone, and how the
 * volume of a plan is named. One small calendar with two plans serves all the dated cases.
 */
import { parseDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes, CustomPlanVolume } from '@app/core/enumerations';
import { expect, it } from 'vitest';
import { Annotation } from '../../calendar/Annotation';
import { getCustomPlanVolumeName } from './CustomPlan';
import { summarizeMarkedPlan } from './planSummary';

const mark = (plannedActivityGroupId: string, typeId: AnnotationTypes, day: string, title = '') =>
  new Annotation({ id: `${typeId} ${day}`, plannedActivityGroupId, typeId, date: parseDay(day), title });

const annotations = [
  mark('built', AnnotationTypes.CustomPlanStart, '2024-03-06', 'Spring'),
  mark('built', AnnotationTypes.CustomPlanWeek, '2024-03-11'),
  mark('built', AnnotationTypes.TimeOff, '2024-03-19'),
  mark('chosen', AnnotationTypes.PlanStart, '2024-04-01', 'Engine Build - Low Volume'),
];

// The week of 18 March holds only time off, which does not count as a sign of a running plan, so
// Spring no longer runs. On 2 April the start mark of the 1st vouches for its own week.
it.each([
  ['2024-03-05', null],
  ['2024-03-17', { name: 'Spring', volume: null }],
  ['2024-03-18', null],
  ['2024-04-02', { name: 'Engine Build', volume: 'Low Volume' }],
])('the annotations tell which plan runs on %s', (day, summary) => {
  expect(summarizeMarkedPlan(annotations, parseDay(day))).toEqual(summary);
});

it('names the volume of every plan but an ad hoc one', () => {
  const { Low, Mid, High, AdHocPlan } = CustomPlanVolume;
  expect([Low, Mid, High, AdHocPlan].map(getCustomPlanVolumeName)).toEqual(['Low', 'Mid', 'High', '']);
});
