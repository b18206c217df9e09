/*
 * Checks which catalogue plan counts as current on a given day, using two overlapping plans around
 * their first and last days.
 */
import { toStoredDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes } from '@app/core/enumerations';
import moment from 'moment';
import { expect, it } from 'vitest';
import { Annotation } from '../calendar/Annotation';
import { PlannedActivity } from '../calendar/PlannedActivity';
import { findAdHocPlan } from './adHocPlans';

/**
 * Moment counts months from zero, so 5 is June.
 */
const june = (day: number) => toStoredDay(moment.utc([2024, 5, day]));
const start = (title: string, day: number) =>
  new Annotation({ typeId: AnnotationTypes.PlanStart, title, plannedActivityGroupId: title, date: june(day) });
const planned = (plannedActivityGroupId: string, day: number) =>
  new PlannedActivity({ plannedActivityGroupId, date: june(day) });

it.each([
  [2, undefined],
  [3, 'Base'],
  [10, 'Build'],
  [15, 'Build'],
  [16, undefined],
])('on June %i the plan is %s', (today, phase) => {
  const annotations = [start('Base', 3), start('Build', 10)];
  // Listed out of order on purpose. Base runs until the 20th, yet the 16th gives no plan, because
  // Build began later and ended on the 15th.
  const activities = [planned('Build', 15), planned('Base', 20), planned('Build', 11)];
  expect(findAdHocPlan(annotations, activities, june(today))?.phase).toBe(phase);
});
