// @vitest-environment document
import { BannerService } from '@app/components/banners/BannerService';
import { OverlayContainer } from '@app/components/overlay/OverlayContainer';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { PickerContainer } from '@app/components/picker/PickerContainer';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { ActivityType, OpenType, RecurType, StressEstimateType } from '@app/core/enumerations';
import { workoutTable } from '@app/data/tables/workoutTables';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { PlannedActivity, type PlannedActivityFields } from '@app/domain/calendar/PlannedActivity';
import { Roles } from '@app/domain/member/Roles';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { CalendarRecurrence } from '@app/domain/scheduling/CalendarRecurrence';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { NO_REPEAT } from '@app/domain/scheduling/recurrenceFields';
import { SchedulingApiService } from '@app/domain/scheduling/SchedulingApiService';
import { UpdateSelection } from '@app/domain/scheduling/UpdateSelection';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import type { ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { CreateMiscActivity, EditMiscActivity } from './activity/miscActivityPanels';
import { PlannedActivityCompletion } from './details/PlannedActivityCompletion';
import { EditScheduledWorkout } from './workout/workoutPanels';

// Removes the rendered tree after each test, or the queries on the screen would also find the
// forms of the test before.
afterEach(cleanup);

/**
 * Gives each test its own container and store. The node is rendered beside the picker and overlay
 * hosts, so that the pickers and questions a form opens can be found on the screen. The scheduling
 * service comes from the same container the forms use, which lets a spy on it catch their calls.
 */
async function openDevice() {
  const { container, store } = await openDeviceAlone({ isMetric: true, roles: [Roles.BPOpenRide] });
  const show = (node: ReactNode) =>
    render(
      <ContainerProvider container={container}>
        {() => (
          <OverlayProvider>
            {node}
            <PickerContainer />
            <OverlayContainer />
          </OverlayProvider>
        )}
      </ContainerProvider>,
    );
  return { container, store, show, scheduling: container.get(ActivitySchedulingService) };
}

/**
 * An activity that can be saved as it stands: 45 minutes, a distance of 9 and an intensity
 * estimate. The given fields are spread last and so win over these.
 */
const run = (fields: Partial<PlannedActivityFields> = {}) =>
  new PlannedActivity({
    name: 'River loop',
    type: ActivityType.Running,
    duration: moment.duration(45, 'minutes'),
    distance: 9,
    stressEstimateType: StressEstimateType.Uir,
    stressEstimateValue: 4,
    ...fields,
  });
const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
/**
 * Replaces the whole value in one change event; it does not append to what the field holds.
 */
const type = (label: string, value: string) => fireEvent.change(field(label), { target: { value } });
/**
 * Waits for the element to appear, since many of the buttons and options pressed here show up only
 * after an earlier step has finished.
 */
const press = async (name: string | RegExp, role = 'button') =>
  fireEvent.click(await screen.findByRole(role, { name }));
/**
 * Reads the aria attribute, so a missing attribute counts as enabled. It throws if there is no
 * Save button at all.
 */
const canSave = () => screen.getByRole('button', { name: 'Save' }).getAttribute('aria-disabled') !== 'true';

it("suggests a swim's duration from its distance until the rider types one", async () => {
  const { show } = await openDevice();
  show(<CreateMiscActivity date={moment()} activityType={ActivityType.Swimming} onSuccess={vi.fn()} />);
  type('Distance, meters (optional)', '1500');
  // The suggestion works out at 2 minutes per 100 meters: 1500 meters give 30 minutes.
  expect(field('Min').value).toBe('30');
  type('Min', '40');
  type('Distance, meters (optional)', '2000');
  expect(field('Min').value).toBe('40');
});

// For 1500 meters the suggestion is 30 minutes. A saved 45 differs from it and is kept as the
// rider's own, while a saved 30 equals it and follows the new distance: 2000 meters give 40.
it.each([
  ['keeps', 45, '45'],
  ['lets the distance change', 30, '40'],
])('%s the duration of a saved swim of %i minutes', async (_, minutes, after) => {
  const { show } = await openDevice();
  const swim = run({ type: ActivityType.Swimming, distance: 1500, duration: moment.duration(minutes, 'minutes') });
  show(<EditMiscActivity plannedActivity={swim} />);
  type('Distance, meters (optional)', '2000');
  expect(field('Min').value).toBe(after);
});

it('closes nothing when it is saved after the rider has gone on', async () => {
  const { show, scheduling, container } = await openDevice();
  // A placeholder until the promise below is created; its executor runs at once and puts the real
  // resolver here. The test thus decides when the save is answered.
  let answer = (_created: PlannedActivity) => {};
  const create = vi
    .spyOn(scheduling, 'createPlannedActivityFromFormValues')
    .mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const onSuccess = vi.fn();
  show(<CreateMiscActivity date={moment()} activityType={ActivityType.Running} onSuccess={onSuccess} />);
  type('Name', 'River loop');
  type('Min', '45');
  await press(/^Intensity/);
  await press('6 (Uncomfortable)', 'radio');
  await press('Add');
  // The save must be under way before the panel changes, or the test would not cover an answer
  // that arrives late.
  await waitFor(() => expect(create).toHaveBeenCalled());
  // Opening another panel stands for the rider going on while the request is still pending.
  container.get(SidePanelService).openPrimary(() => null, {});
  // Awaiting act lets the form react to the answer first; without it, the check that nothing was
  // called could pass too early.
  await act(async () => answer(run()));
  expect(onSuccess).not.toHaveBeenCalled();
});

it('lets the TSS follow the duration, and saves a completed activity as its actual values', async () => {
  const { show, scheduling } = await openDevice();
  // A null result means that nothing was saved, which leaves the form open with its entries and
  // shows the connection message awaited below.
  const update = vi.spyOn(scheduling, 'updateActivity').mockResolvedValue(null);
  show(<EditMiscActivity plannedActivity={run({ isManualComplete: true })} />);
  expect(canSave()).toBe(false);
  screen.getByText('Planned: 00:45:00');
  const plannedTss = Number(field('TSS').value);
  type('Hours', '1');
  // With the 45 minutes kept, one hour makes 105 minutes. That is 105 / 45, about 2.3 times the
  // planned duration, so the estimate has to more than double.
  expect(Number(field('TSS').value)).toBeGreaterThan(2 * plannedTss);
  // A typed TSS takes the place of the intensity estimate, so both the type and the value that are
  // sent must change.
  type('TSS', '80');
  await press('Save');

  await screen.findByText('Internet connection required for submission');
  const sent = update.mock.calls[0]![1];
  expect(sent).toMatchObject({
    actualDurationHours: 1,
    actualDistance: 9,
    actualStressEstimateType: StressEstimateType.Tss,
    actualStressEstimateValue: 80,
  });
  // The planned duration is left out of the request; only the actual one is sent for a completed
  // activity.
  expect(sent).not.toHaveProperty('durationHours');
  // After the failed save the entry is still there and can be sent again.
  expect([field('TSS').value, canSave()]).toEqual(['80', true]);
});

it('can save after a cancelled question, and goes on with the activity that left its series', async () => {
  const { show, scheduling } = await openDevice();
  const detached = run({ name: 'Hill loop' });
  const update = vi.spyOn(scheduling, 'updateActivity').mockResolvedValue(detached);
  // The series is what makes the form ask which occurrences are meant. The detached activity above
  // has none, so saving it later raises no question.
  const calendarRecurrence = new CalendarRecurrence({ recurType: RecurType.Daily });
  const occurrence = run({ calendarRecurrence, recurrenceIndex: 2 });
  show(<EditMiscActivity plannedActivity={occurrence} />);
  type('Name', 'Hill loop');
  await press('Save');
  await press('Cancel');
  // Cancelling resolves the question with null and ends the submit without an update. The form
  // must then leave its busy state before Save can be pressed again.
  await waitFor(() => expect(canSave()).toBe(true));
  await press('Save');
  await press('Confirm');
  await screen.findByText('Saved');
  // Comparing the whole list of calls also proves that the cancelled attempt sent nothing.
  // ThisOnly is the answer when Confirm is pressed without another choice.
  expect(update.mock.calls).toEqual([[occurrence, expect.anything(), UpdateSelection.ThisOnly]]);
  // The saved values have become the initial ones, so there is nothing left to save.
  expect(canSave()).toBe(false);

  type('Name', 'Long loop');
  await press('Save');
  // Checks identity, because both activities come from the same helper: the second save must go to
  // the activity returned by the first, not to the occurrence the form was opened with.
  await waitFor(() => expect(update.mock.calls[1]?.[0]).toBe(detached));
});

it('goes on with an occurrence that was marked as done beside the form', async () => {
  const { container, show, scheduling } = await openDevice();
  const update = vi.spyOn(scheduling, 'updateActivity').mockResolvedValue(null);
  const occurrence = run({
    calendarRecurrence: new CalendarRecurrence({ recurType: RecurType.Daily }),
    recurrenceIndex: 2,
  });
  show(<EditMiscActivity plannedActivity={occurrence} />);
  type('Name', 'Hill loop');
  // Has the same id as the occurrence but no series. Once it is stored, the form's lookup of the
  // latest activity finds it in place of the one it was opened with.
  const done = run({ id: occurrence.id, memberId: 1, isManualComplete: true });
  act(() => void container.get(IPlannedActivityServiceType).setEntity(done));
  await press('Save');
  await screen.findByText('Internet connection required for submission');
  // No question has to be answered on the way, since the completed activity no longer recurs. Only
  // the activity and the values are compared here.
  expect(update.mock.calls[0]!.slice(0, 2)).toEqual([
    done,
    expect.objectContaining({ name: 'Hill loop', recurrence: NO_REPEAT }),
  ]);
});

it('keeps what another device changes in an activity while its form is open', async () => {
  const { show, scheduling } = await openDevice();
  const update = vi.spyOn(scheduling, 'updateActivity').mockResolvedValue(null);
  const activity = run();
  show(<EditMiscActivity plannedActivity={activity} />);
  type('Name', 'Hill loop');
  type('Hours', '1');
  // The other device sets 150 minutes, which is 2:30, while the rider has made 0:45 into 1:45.
  // Merging field by field would give 1:30, a duration that nobody entered.
  const duration = moment.duration(150, 'minutes');
  // Changes the very object the form was opened with, as a synchronisation would. The name
  // collides with the rider's entry, while the notes and the distance do not.
  act(() => void Object.assign(activity, { name: 'Park loop', notes: 'Slowly', distance: 12, duration }));
  await press('Save');
  await screen.findByText('Internet connection required for submission');
  expect(update.mock.calls[0]![1]).toMatchObject({ name: 'Hill loop', description: 'Slowly', distance: 12 });
  // A duration is never put together from those of two devices.
  expect(update.mock.calls[0]![1]).toMatchObject({ durationHours: 1, durationMinutes: 45 });
});

it('leaves the workout that another device plans instead while the form is open', async () => {
  const { container, store, show } = await openDevice();
  const duration = moment.duration(1, 'hour');
  await store(workoutTable, { id: 1, name: 'Ridge Walk', duration }, { id: 2, name: 'Pond', duration });
  const ride = run({ workoutId: 1 });
  const details = container.get(WorkoutDetailsService);
  await details.init({ type: 'plannedActivity', plannedActivity: ride, footerType: 'planned-workout' });
  // Mocks the web service one layer below the scheduling service, so the real merging and request
  // building run and the assertions see what is actually sent.
  const send = vi.spyOn(container.get(SchedulingApiService), 'updatePlannedActivity').mockResolvedValue(true);
  show(<EditScheduledWorkout plannedActivity={ride} onUpdateComplete={vi.fn()} />);
  act(() => void Object.assign(ride, { workoutId: 2, name: 'Pond' }));
  // Switches on the start time. This gives the rider a change of their own to save, one that has
  // nothing to do with the workout.
  fireEvent.click(screen.getByRole('checkbox'));
  await press('Save');
  await waitFor(() => expect(send).toHaveBeenCalled());
  expect(send.mock.calls[0]![0]).toMatchObject({ workoutId: 2, name: 'Pond' });
  expect(send.mock.calls[0]![0].timeOfDay).not.toBeNull();
});

it('turns an open ride of a plan back into its workout, and leaves no preview behind', async () => {
  const { container, store, show, scheduling } = await openDevice();
  await store(workoutTable, { id: 1, name: 'Ridge Walk', duration: moment.duration(1, 'hour') });
  // A workout id together with a plan group makes this an open ride placed by a plan. With the
  // role given in openDevice, the form then offers the picker for the type of ride.
  const ride = run({ name: 'Club ride', openType: OpenType.GroupRide, workoutId: 1, plannedActivityGroupId: 'plan' });
  const details = container.get(WorkoutDetailsService);
  await details.init({ type: 'plannedActivity', plannedActivity: ride, footerType: 'planned-workout' });
  // Stands in for the web service, which names the workout behind the ride. The workout itself is
  // then read from the row stored above.
  vi.spyOn(container.get(CalendarSchedulingService), 'toggleOpenType').mockResolvedValue(run({ workoutId: 1 }));
  const update = vi.spyOn(scheduling, 'updateWorkout').mockResolvedValue(null);
  const { unmount } = show(<EditScheduledWorkout plannedActivity={ride} onUpdateComplete={vi.fn()} />);
  const changeTo = async (name: string) => {
    await press(/^Type of Ride/);
    await press(name, 'radio');
  };

  await changeTo('Velantor Inside');
  // The card with the workout's name replaces the name field only after the lookup has finished,
  // so this must be awaited before saving.
  await screen.findByText('Ridge Walk');
  await press('Save');
  await screen.findByText('Internet connection required for submission');
  const sent = update.mock.calls[0]![1];
  expect(sent).toMatchObject({ openType: OpenType.None, plannedActivityName: 'Ridge Walk' });
  // The hour of the stored workout, not the 45 minutes of the open ride.
  expect(sent.plannedActivityDuration?.asMinutes()).toBe(60);

  const notice = vi.spyOn(container.get(BannerService).calendar, 'show');
  await changeTo('Velantor Outside');
  // The stored workout has only an inside version, so the form stays as it was and the rider gets
  // a notice.
  await waitFor(() => expect(notice).toHaveBeenCalledWith('This workout has no outside version', true));

  await changeTo('Solo Ride');
  // Solo differs from the group ride the form was opened with, so the default name appears both in
  // the field and as the preview on the activity.
  expect([field('Name').value, ride.previewedName]).toEqual(['Solo Ride', 'Solo Ride']);
  unmount();
  expect(ride.previewedName).toBeNull();
  // Closing the form without saving must also bring the details back to the group ride.
  await waitFor(() => expect(details.workoutState?.selection).toBe('group'));
});

it('moves the completion switch back when the change is refused', async () => {
  const { show, scheduling } = await openDevice();
  vi.spyOn(scheduling, 'updatePlannedActivityIsComplete').mockRejectedValue(new Error('Request failed'));
  show(<PlannedActivityCompletion plannedActivity={run()} onUpdate={vi.fn()} />);
  const toggle = screen.getByRole<HTMLInputElement>('switch');
  fireEvent.click(toggle);
  // The switch moves at once, before the request is answered; the refusal arrives later and moves
  // it back.
  expect(toggle.checked).toBe(true);
  await waitFor(() => expect(toggle.checked).toBe(false));
});

it('marks an activity as the last of two quick taps says', async () => {
  const { show, scheduling } = await openDevice();
  const send = vi.spyOn(scheduling, 'updatePlannedActivityIsComplete');
  send.mockImplementation(async (_, isManualComplete) => run({ isManualComplete }));
  const onUpdate = vi.fn(async () => {});
  show(<PlannedActivityCompletion plannedActivity={run()} onUpdate={onUpdate} />);
  const toggle = screen.getByRole<HTMLInputElement>('switch');
  fireEvent.click(toggle);
  fireEvent.click(toggle);
  expect(toggle.checked).toBe(false);
  await waitFor(() => expect(onUpdate).toHaveBeenLastCalledWith(expect.objectContaining({ isManualComplete: false })));
  // Both taps are sent, in the order they were made, so the last request agrees with what the
  // switch shows.
  expect(send.mock.calls.map(([, isDone]) => isDone)).toEqual([true, false]);
});
