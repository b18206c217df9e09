/*
 * Runs the view model on a test device against a test web service whose endpoints can be made to
 * fail. Most tests open it through openOndeck, change something on the device or the service, and
 * wait until the fetching is over. They then compare the suggestions stored on the device, or the
 * cards shown, with what the service answers. Failing endpoints also serve as proof that no
 * request was made.
 */
import { utcNow } from '@app/core/dates/DateTime';
import {
  ActivityType,
  AnnotationTypes,
  DayColor,
  FitnessThresholdSource,
  OndeckCategory,
  StressEstimateType,
} from '@app/core/enumerations';
import { AnnotationEditingService } from '@app/domain/annotations/AnnotationEditingService';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { WorkoutRecordDetailsService } from '@app/domain/rides/WorkoutRecordDetailsService';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { NO_REPEAT } from '@app/domain/scheduling/recurrenceFields';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { OndeckEndpoint } from '@app/domain/workouts/OndeckEndpoint';
import { openCalendar } from '@testing/calendars';
import { daysAgo, uploadRide } from '@testing/detections';
import { robin, serviceForEachTest } from '@testing/service';
import { syncFully, untilIdle } from '@testing/synchronisation';
import type { TestDevice } from '@testing/testDevice';
import { when } from 'mobx';
import moment from 'moment-timezone';
import { expect, it, onTestFinished, vi } from 'vitest';
import { OndeckViewModel } from './OndeckViewModel';

const { current, read } = serviceForEachTest();
/**
 * Reads the setting in which the view model keeps its suggestions, so a test sees what would
 * survive a restart.
 */
const stored = ({ settings }: TestDevice) => settings.value(MemberSettingKey.SuggestedWorkouts);

/**
 * Opens a view model whose first fetch is over. The ids from shown are in the order of the cards,
 * so comparing them also covers the sorting.
 */
async function openOndeck({ isSynchronised = false } = {}) {
  const { device } = await openCalendar(current.service.apiAddress);
  if (isSynchronised) await syncFully(device);
  const viewModel = device.container.build(OndeckViewModel);
  onTestFinished(() => viewModel.dispose());
  const settled = () => when(() => !viewModel.isFetching);
  await viewModel.init();
  // init starts the first fetch from a reaction and does not wait for it, hence this extra step.
  await settled();
  return { device, viewModel, settled, shown: () => viewModel.suggestions.map(({ workout }) => workout.id) };
}

it('repeats the stored sets while the web service fails', async () => {
  const { viewModel, shown } = await openOndeck();
  const first = shown();
  expect(viewModel.suggestions.map(({ isRecommended }) => isRecommended)).toEqual([true, false, false]);
  // From here on, a request would show up as hasFailed.
  current.service.faults.set('GET v1/ondeck', { status: 500 });
  // Four calls go from the first set to the fifth without a request. The fifth call, below, has no
  // set left, fails to fetch and returns to the first.
  for (let set = 1; set < 5; set++) await viewModel.showNextSet();
  expect(viewModel.hasFailed).toBe(false);
  expect(shown()).not.toEqual(first);
  await viewModel.showNextSet();
  expect([viewModel.hasFailed, shown()]).toEqual([true, first]);
});

it('fetches anew after a ride, clears the mark only when that has worked, and leaves the rider at the same set', async () => {
  const { device, viewModel, settled, shown } = await openOndeck();
  const mark = () => device.settings.value(MemberSettingKey.OndeckRefreshCache);
  // Fails a single time, so the next request can succeed without removing the fault.
  current.service.faults.set('GET v1/ondeck', { status: 500, times: 1 });
  // Setting the mark is enough to start a fetch, because the view model reacts to it.
  await device.settings.addOrUpdate(MemberSettingKey.OndeckRefreshCache, { desktop: true, mobile: true });
  await settled();
  expect([viewModel.hasFailed, mark()]).toEqual([true, { desktop: true, mobile: true }]);
  // The mark is still set, so this call fetches instead of moving on to the second set. Success
  // clears the mobile half and leaves the desktop half alone.
  await viewModel.showNextSet();
  expect([viewModel.hasFailed, mark()]).toEqual([false, { desktop: true, mobile: false }]);

  // With the mark gone, this is plain paging to the second set.
  await viewModel.showNextSet();
  const second = shown();
  // This fetch was not asked for by the rider and brings the same sets, so the position has to
  // stay.
  await device.settings.addOrUpdate(MemberSettingKey.OndeckRefreshCache, { desktop: true, mobile: true });
  await settled();
  expect([mark(), shown()]).toEqual([{ desktop: true, mobile: false }, second]);
});

// Each row changes one thing that the recommendation depends on, and resolves when the change is
// made.
it.each<[string, (device: TestDevice) => Promise<unknown>]>([
  [
    'a new FTP',
    async (device) => {
      await device.members.updateFtp(290, FitnessThresholdSource.ManualProfile, true);
      await untilIdle(device);
    },
  ],
  [
    'an illness',
    ({ container }) => {
      const values = { id: 'ill', name: 'Cold', typeId: AnnotationTypes.Sickness, date: utcNow(), description: '' };
      return container.get(AnnotationEditingService).addAnnotation(values);
    },
  ],
  [
    'a club ride of yesterday that is marked as done',
    async ({ container }) => {
      const scheduling = container.get(ActivitySchedulingService);
      const effort = { durationHours: 3, intensity: 'hard', stressEstimateType: StressEstimateType.Uir } as const;
      // Yesterday is counted in the zone of the member, which may differ from that of the machine
      // running the test.
      const date = moment.tz(robin.member.TzdbIdentifier).subtract(1, 'day');
      const values = { name: 'Club', activityType: ActivityType.Cycling, date, recurrence: NO_REPEAT };
      const ride = await scheduling.createPlannedActivityFromFormValues({ ...values, ...effort });
      // The plan alone is not the point of this row: marking it as done makes it a past effort.
      await scheduling.updatePlannedActivityIsComplete(ride!, true);
    },
  ],
  [
    'a rest day on the calendar of today',
    ({ container }) => {
      const date = moment.tz(robin.member.TzdbIdentifier);
      const values = { name: 'Rest Day', activityType: ActivityType.Rest, date, recurrence: NO_REPEAT };
      return container.get(ActivitySchedulingService).createPlannedActivityFromFormValues(values);
    },
  ],
  [
    'a ride from elsewhere',
    async (device) => {
      await uploadRide(current.service, { DateTime: daysAgo(0), OriginalFtp: 245, Tss: 140, WorkoutId: null });
      await syncFully(device);
    },
  ],
])('asks again after %s, and then no more', async (_, change) => {
  await uploadRide(current.service, { DateTime: daysAgo(3) });
  const { device, viewModel } = await openOndeck({ isSynchronised: true });
  // Asks the service directly before and after the change. If both answers were equal, the
  // comparison with the stored one could pass without a new fetch.
  const before = await read('v1/ondeck?duration=60');
  await change(device);
  const after = await read('v1/ondeck?duration=60');
  expect(after).not.toEqual(before);
  // Gives false while a fetch is running, which matches no answer, so the poll goes on until the
  // new suggestions are stored.
  await expect.poll(() => !viewModel.isFetching && stored(device)).toMatchObject(after);

  viewModel.dispose();
  // A second view model on the same device must be content with what is stored. Had it asked
  // again, it would be fetching or have failed at this point.
  current.service.faults.set('GET v1/ondeck', { status: 500 });
  const reopened = device.container.build(OndeckViewModel);
  onTestFinished(() => reopened.dispose());
  await reopened.init();
  expect([reopened.isFetching, reopened.hasFailed]).toEqual([false, false]);
});

it('asks again when an illness is deleted before the answer to it has come', async () => {
  const { device, viewModel } = await openOndeck();
  const { container } = device;
  const endpoint = container.get(OndeckEndpoint);
  // Bound before the spy is installed, so that the call inside the mock reaches the real method
  // and is not counted.
  const get = endpoint.get.bind(endpoint);
  const editing = container.get(AnnotationEditingService);
  // Holds back the first answer until the illness is deleted. The answer still reflects the
  // illness, though the calendar no longer has it.
  const requests = vi.spyOn(OndeckEndpoint.prototype, 'get').mockImplementationOnce(async (minutes) => {
    const answer = await get(minutes);
    await editing.deleteAnnotation(container.get(IAnnotationServiceType).entities.get('ill')!);
    return answer;
  });
  // Read before the illness is added, as the recommendation that has to come back.
  const { recommendedCategory } = stored(device);
  const values = { id: 'ill', name: 'Cold', typeId: AnnotationTypes.Sickness, date: utcNow(), description: '' };
  await editing.addAnnotation(values);
  // The first request follows the illness and the second its deletion. A third would mean that the
  // view model does not come to rest.
  await expect.poll(() => !viewModel.isFetching && requests.mock.calls.length).toBe(2);
  expect(stored(device)).toMatchObject({ recommendedCategory });
});

it('asks again once the web service knows that a club ride was deleted', async () => {
  await uploadRide(current.service, { Id: 'club', DateTime: daysAgo(0), OriginalFtp: 245, Tss: 140, WorkoutId: null });
  const { device, viewModel } = await openOndeck({ isSynchronised: true });
  await device.container.get(WorkoutRecordDetailsService).deleteWorkoutRecord('club');
  // Read after the deletion, so this is the answer without the club ride.
  const after = await read('v1/ondeck?duration=60');
  await expect.poll(() => !viewModel.isFetching && stored(device)).toMatchObject(after);
});

it.each([
  ['yellow', 350, DayColor.Yellow],
  ['red', 500, DayColor.Red],
])('puts Endurance first on a %s day, and knows the colour without the day colours', async (_, tss, color) => {
  // Chooses the power that yields the wanted stress in one hour at an FTP of 100. For 350 this is
  // 10 × √350 ≈ 187 watts, and 1.87² × 100 is about 350 again.
  const effort = { watts: Math.round(10 * Math.sqrt(tss)), seconds: 3600 };
  // Noon keeps the ride well inside yesterday in the zone of the member.
  const DateTime = moment.tz(robin.member.TzdbIdentifier).subtract(1, 'day').hour(12).toISOString();
  await uploadRide(current.service, { DateTime, Tss: tss, Ftp: 100, OriginalFtp: 100, WorkoutId: null }, effort);
  // Without this endpoint, the colour has to come from the stored recommendation.
  current.service.faults.set('GET v1/daylampcolors', { status: 500 });
  const { viewModel } = await openOndeck();
  expect([viewModel.dayColor, viewModel.suggestions[0]?.category]).toEqual([color, OndeckCategory.Endurance]);
});

it('schedules one rest day, also beside a workout', async () => {
  const { viewModel, device } = await openOndeck();
  // Puts a workout on today, so that the rest day will not be the next activity.
  await device.container.get(ActivitySchedulingService).createPlannedActivityFromFormValues({
    name: 'Race Pace',
    activityType: ActivityType.Cycling,
    stressEstimateValue: 90,
    date: moment.tz(robin.member.TzdbIdentifier),
    recurrence: NO_REPEAT,
  });
  expect(viewModel.isResting).toBe(false);
  await viewModel.restToday();
  // The workout remains the planned one while isResting turns true, so the two must be found
  // independently.
  expect([viewModel.isResting, viewModel.plannedToday?.name]).toEqual([true, 'Race Pace']);
});
