/*
 * Guards the choice of duration for a plan that is matched to a ride: with one hour planned and
 * six displayed, the form must hold one, or saving would overwrite the plan.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { NO_REPEAT } from '@app/domain/scheduling/recurrenceFields';
import { expect, test, vi } from 'vitest';
import { durationIn, getInitialFormValuesFromPlannedActivity } from './miscActivityValues';

const hours = (count: number) => durationOf(count * 3_600_000);

test('the form of a matched plan holds the planned duration, although its card shows the ridden one', () => {
  const plan = new PlannedActivity({ duration: hours(1), workoutRecordId: 'ride' });
  vi.spyOn(plan, 'displayDuration', 'get').mockReturnValue(hours(6));
  expect(durationIn(getInitialFormValuesFromPlannedActivity(plan, NO_REPEAT)).asHours()).toBe(1);
});
