/*
 * Puts outdated figures and text into a rider's saved plan, restarts the service, and checks that
 * the calendar again says what the catalogue does. The tables are read through `current` once
 * before the restart and once after it, so the second reading comes from the restarted service.
 */
import { RecurrenceTemplateType, RecurType } from '@app/core/enumerations';
import { plannedRider } from '@testing/plannedRider';
import { robin, serviceForEachTest } from '@testing/service';
import { expect, it } from 'vitest';
import { annotationsOf } from '../calendar/annotations';
import { readRecurrence, recurrencesOf } from '../calendar/recurrences';
import { plannedActivitiesOf } from '../tables/PlannedActivity';

const { current, restart } = serviceForEachTest();

it("what was planned with an earlier catalogue follows today's, and devices hear of it", async () => {
  await plannedRider(current.service).savePlan();
  const tables = () => {
    const owner = { data: current.service.data, memberId: robin.member.Id };
    return [plannedActivitiesOf(owner), annotationsOf(owner), recurrencesOf(owner)] as const;
  };
  const [planned, notes, recurrences] = tables();
  const before = planned.all();
  const [workout] = before;
  const note = notes.all().find(({ title }) => title === 'Week 2')!;
  // The spread keeps the old `updated`, so a later stamp can only come from the catalogue being
  // followed.
  planned.set(workout!.id, { ...workout!, duration: 60, stressEstimateValue: 1 });
  notes.set(note.id, { ...note, text: 'Earlier' });
  const { date, updated } = workout!;
  // The template has no stress estimate, so following must add one, and `Notes` must survive the
  // merge.
  const dataTemplate = { WorkoutId: workout!.workoutId, Duration: 60, Notes: 'Mine' };
  const rhythm = { recurType: RecurType.Weekly, recurEvery: 1, templateType: RecurrenceTemplateType.PlannedActivity };
  const series = readRecurrence({ id: 'weekly', created: date, startDate: date, ...rhythm, dataTemplate });
  recurrences.set(series.id, { ...series, updated });
  // While this mark equals the packaged catalogue's, `followCatalogue` returns at once and the
  // planted rows would stay.
  current.service.data.table('FollowedCatalogue').set('updated', 'earlier');

  await restart();
  const [plannedAfter, notesAfter, recurrencesAfter] = tables();
  const { duration, stressEstimateValue } = workout!;
  const workoutAfter = plannedAfter.get(workout!.id)!;
  const noteAfter = notesAfter.get(note.id)!;
  expect([workoutAfter, noteAfter]).toMatchObject([{ duration, stressEstimateValue }, { text: note.text }]);
  const templateAfter = { Duration: duration, StressEstimateValue: stressEstimateValue, Notes: 'Mine' };
  expect(recurrencesAfter.get(series.id)!.dataTemplate).toMatchObject(templateAfter);
  expect(workoutAfter.updated > workout!.updated && noteAfter.updated > note.updated).toBe(true);
  // Rows are compared by position. Only the altered workout may get a new stamp, or devices would
  // pull unchanged rows again.
  expect(plannedAfter.all().filter(({ updated }, index) => updated !== before[index]!.updated)).toHaveLength(1);
});
