/*
 * Checks two promises of `CareerViewModel`: what is ready when `init` ends and what follows later,
 * and since when the rider has had the current FTP. Each test opens a device, stores rows, opens
 * the career through `openCareer` and then calls `init`. Values that arrive after `init` are
 * polled. The FTP tests vary the stored threshold entries and the member's own FTP date and
 * source, and compare the resulting `ftpSince`.
 */
import type { Container } from '@app/core/container/Container';
import { createScreenScope } from '@app/core/container/scopedContainer';
import { utcNow } from '@app/core/dates/DateTime';
import { todayOf } from '@app/core/dates/StoredDay';
import { FitnessThresholdSource as Source } from '@app/core/enumerations';
import { annotationTable, plannedActivityTable } from '@app/data/tables/calendarTables';
import { fitnessThresholdTable } from '@app/data/tables/levelTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { CalendarDomainService } from '@app/domain/calendar/CalendarDomainService';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, onTestFinished } from 'vitest';
import { CareerViewModel, registerCareerServices } from './CareerViewModel';

/**
 * Builds the view model in a scope with the same registrations as the real screen. It does not
 * call `init`, so the tests can store their rows first and decide when loading begins.
 */
function openCareer(container: Container) {
  const scope = createScreenScope(container, registerCareerServices);
  const viewModel = scope.build(CareerViewModel);
  // Registered here so that it also runs when a test fails. The view model goes first, as it was
  // built from the scope.
  onTestFinished(() => {
    viewModel.dispose();
    scope.dispose();
  });
  return { scope, viewModel };
}

it('opens with the whole next workout and the plan, and reads the weeks around them afterwards', async () => {
  const { container, members, store } = await openDeviceAlone();
  // Two months ahead, so the workout and the plan are far from the current week and still have to
  // be there when `init` ends.
  const date = todayOf(members).add(2, 'months');
  await store(workoutTable, { id: 7, name: 'Ridge Walk' });
  await store(plannedActivityTable, { id: 'next', memberId: 1, workoutId: 7, date });
  await store(annotationTable, { id: 'plan', memberId: 1, date });

  const { scope, viewModel } = openCareer(container);
  await viewModel.init();

  const { nextWorkout } = viewModel.nextWorkouts;
  expect(container.get(IPartialWorkoutServiceType).entities.get(nextWorkout!.workoutId!)?.name).toBe('Ridge Walk');
  expect(container.get(IAnnotationServiceType).entityList).toHaveLength(1);
  const weeks = scope.get(CalendarDomainService);
  // Null means that the weeks have not been read yet, an empty list that they have and hold no
  // phases. This check has to come right after `init`, with no further `await` between, or the
  // later reading might already be done.
  expect(weeks.customPlanPhases).toBeNull();
  await expect.poll(() => weeks.customPlanPhases).toEqual([]);
});

it('takes an FTP that only takes a typing mistake back for no new one', async () => {
  // The member's FTP is dated now, but an entry with the same 250 W is nine days old. The older
  // date has to win, since the value has been the same since then.
  const [tested, typed] = [utcNow().subtract(9, 'days'), utcNow()];
  const { container, members, store } = await openDeviceAlone({ ftp: 250, ftpUpdated: typed });
  await store(fitnessThresholdTable, { id: 1, memberId: 1, value: 250, updated: tested });
  const { viewModel } = openCareer(container);
  await viewModel.init();
  await expect.poll(() => viewModel.ftpSince?.toISOString()).toBe(tested.toISOString());
  // A value that really differs starts anew: `ftpSince` may then no longer lie before `typed`.
  await members.updateFtp(260, Source.ManualProfile);
  // An undefined `ftpSince` would fail here too, because `undefined` is not `false`.
  expect(viewModel.ftpSince?.isBefore(typed)).toBe(false);
});

// The first source belongs to the stored entry, the second to the member's present FTP. In both
// cases the year-old entry has the same 200 W, and yet the date of confirmation is expected.
it.each([
  // Older accounts tell no source.
  ['has confirmed it in the first form', Source.NotTracked, Source.ManualOnboarding],
  ['has typed another one since, and taken that back', Source.SystemOnboarding, Source.ManualProfile],
])('does not take the FTP of a new account for as old as that if the rider %s', async (_, source, ftpSource) => {
  const [made, confirmed] = [utcNow().subtract(1, 'year'), utcNow()];
  const { container, store } = await openDeviceAlone({ ftp: 200, ftpUpdated: confirmed, ftpSource });
  await store(fitnessThresholdTable, { id: 1, memberId: 1, value: 200, updated: made, source });
  const { scope, viewModel } = openCareer(container);
  await viewModel.init();
  // Waits until the stored entry has been read. Without this the next check could pass merely
  // because the year-old entry was not yet known.
  await expect.poll(() => scope.get(CalendarDomainService).fitnessThresholds.size).toBe(1);
  expect(viewModel.ftpSince?.toISOString()).toBe(confirmed.toISOString());
});

// Two entries hold the same 220 W, one 12 days old with the source given, one from a test 5 days
// ago. An entry made by the rider counts from the start, which gives 12. One that came with the
// account does not, so the test's date is taken, which gives 5.
it.each([
  ['the rider has entered', 12, Source.ManualOnboarding],
  ['the account was made with', 5, Source.SystemOnboarding],
  ['an older account was made with', 5, Source.NotTracked],
])('takes an FTP that %s, and a test has confirmed 5 days ago, for one of %i days ago', async (_, days, source) => {
  const [first, tested] = [utcNow().subtract(12, 'days'), utcNow().subtract(5, 'days')];
  const { container, store } = await openDeviceAlone({
    ftp: 220,
    ftpUpdated: utcNow(),
    ftpSource: Source.ManualProfile,
  });
  const entry = { memberId: 1, value: 220 };
  await store(
    fitnessThresholdTable,
    { ...entry, id: 1, updated: first, source },
    { ...entry, id: 2, updated: tested, source: Source.AcceptedRampTestResult },
  );
  const { viewModel } = openCareer(container);
  await viewModel.init();
  // The difference is in whole days, so the moments that pass while the test runs do not change
  // the number.
  await expect.poll(() => utcNow().diff(viewModel.ftpSince, 'days')).toBe(days);
});
