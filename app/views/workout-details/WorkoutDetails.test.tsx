/*
 * Runs the details panel and its service against a device store with four workouts. The tests
 * cover how descriptions are shown, switching versions, loading a ride, retrying after failures,
 * and which request wins when several panels or answers compete for the one shared service. Each
 * test opens its own device, so stored rows and spies on its services are not carried over.
 */
import { BottomSheetHost } from '@app/components/bottom-sheet/BottomSheetHost';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
// @vitest-environment document
import { parseDay } from '@app/core/dates/StoredDay';
import { OpenType } from '@app/core/enumerations';
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { WorkoutRepository } from '@app/data/repositories/WorkoutRepository';
import type { DbMember } from '@app/data/tables/memberTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { PlannedActivity, type PlannedActivityFields } from '@app/domain/calendar/PlannedActivity';
import { Roles } from '@app/domain/member/Roles';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { NavigationService } from '@app/navigation/NavigationService';
import { CalendarPlannedWorkoutDetailsFooter, type WorkoutDetailsProps } from '@app/slots/workouts';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import type { ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { WorkoutDetails } from './WorkoutDetails';

// Panels of planned activities render this slot in their footer. Here it is bound to a component
// that draws nothing.
CalendarPlannedWorkoutDetailsFooter.bindTo(async () => () => null);
// The queries search the whole document, so trees left by an earlier test would match too.
afterEach(cleanup);

/**
 * Holds markup in both forms, as a real script element and as an escaped image tag. Both must come
 * out as readable text. The number in braces is a percentage of the member's ftp: 88 of 250 gives
 * 220 watts.
 */
const SCRIPTED = '<p>Hold {88} watts.</p><p><script>steal()</script>&lt;img src=x onerror=steal()&gt;</p>';

/**
 * Workout 1 names 2 as its outside version, 3 has no counterpart, and 4 is an outside workout that
 * no other row points to. `show` renders a separate tree on every call, which lets a test hold
 * several panels open. The player is replaced by a spy, so loading does not navigate.
 */
async function openDevice(member: Partial<DbMember> = {}) {
  const { container, store } = await openDeviceAlone({ ftp: 250, ...member });
  await store(
    workoutTable,
    { id: 1, name: 'Ridge Walk', description: SCRIPTED, outsideEquivalentId: 2 },
    { id: 2, type: OUTSIDE_WORKOUT_TYPE_ID, description: 'Climb at {100}.', alternateDescription: 'Climb hard.' },
    { id: 3, name: 'Plumb Line' },
    { id: 4, type: OUTSIDE_WORKOUT_TYPE_ID },
  );
  const details = container.get(WorkoutDetailsService);
  // The id must be stored, as the result is asserted to exist. Every call returns a new props
  // object, and so a new opener for the service.
  const ofWorkout = async (id: number): Promise<WorkoutDetailsProps> => ({
    type: 'workout',
    workout: (await container.get(IWorkoutServiceType).get(id))!,
    footerType: 'schedule-and-load',
  });
  const show = (node: ReactNode) => render(<ContainerProvider container={container}>{() => node}</ContainerProvider>);
  const openPlayer = vi.spyOn(container.get(NavigationService).navigateTo, 'workoutPlayer').mockReturnValue();
  return { container, store, details, ofWorkout, show, openPlayer };
}

const ofPlanned = (fields: Partial<PlannedActivityFields>): WorkoutDetailsProps => ({
  type: 'plannedActivity',
  plannedActivity: new PlannedActivity(fields),
  footerType: 'planned-workout',
});
const press = async (name: string) => fireEvent.click(await screen.findByText(name));

it('shows descriptions as plain text with watts, and loads only the inside version', async () => {
  const { ofWorkout, show, openPlayer } = await openDevice();
  const { container: page } = show(<WorkoutDetails {...await ofWorkout(1)} />);
  await screen.findByText('Hold 220 watts.');
  await screen.findByText('steal()<img src=x onerror=steal()>');
  expect(page.querySelector('script, img')).toBeNull();
  expect(screen.queryByLabelText('Admin Workout Completer')).toBeNull();

  await press('Outside');
  await screen.findByText('Climb at 250.');
  await press('RPE Based');
  await screen.findByText('Climb hard.');
  expect(screen.queryByText('Load Workout')).toBeNull();

  await press('Inside');
  await press('Load Workout');
  // The player does not open within the press itself. Comparing the full list of calls afterwards
  // also proves that it opened once.
  expect(openPlayer).not.toHaveBeenCalled();
  await waitFor(() => expect(openPlayer.mock.calls).toEqual([[{ id: 1 }]]));
});

it('lets staff load a simulated ride', async () => {
  const { ofWorkout, show, openPlayer } = await openDevice({ roles: [Roles.SimulatedDevices] });
  // The completer's choices appear in a bottom sheet, which needs its host on the page.
  show(<BottomSheetHost />);
  show(<WorkoutDetails {...await ofWorkout(1)} />);
  fireEvent.click(await screen.findByLabelText('Admin Workout Completer'));
  await press('Fail');
  await press('Complete');
  await waitFor(() => expect(openPlayer).toHaveBeenCalledWith({ id: 1, shouldMockRide: { multiplier: 0.75 } }));
});

// Goes through two failures in turn. First the workout row is missing, and storing it makes the
// retry succeed. Then its profile is missing, and the second retry belongs to the chart: it must
// read the file of workout 9 and remove the old message.
it('offers another try when the workout or its file is missing', async () => {
  const { container, store, show } = await openDevice();
  show(<WorkoutDetails {...ofPlanned({ workoutId: 9, date: parseDay('2024-03-10') })} />);
  await screen.findByText('This workout could not be opened');

  await store(workoutTable, { id: 9, name: 'Late Arrival' });
  await press('Try Again');
  await screen.findByText('• Mar 10, 2024 (Sun)');
  const failure = await screen.findByText('The profile of this workout could not be loaded.');

  const read = vi.spyOn(container.get(WorkoutRepository), 'readData').mockResolvedValue('');
  await press('Try Again');
  expect(read).toHaveBeenCalledWith(9);
  expect(failure.isConnected).toBe(false);
});

// Closing the newer panel must give the service back to the older one. Closing an older panel must
// leave the newer one's workout in place.
it('keeps the right workout when two panels overlap', async () => {
  const { details, ofWorkout, show } = await openDevice();
  const first = show(<WorkoutDetails {...await ofWorkout(1)} />);
  const second = show(<WorkoutDetails {...await ofWorkout(3)} />);
  await waitFor(() => expect(details.workout?.id).toBe(3));
  second.unmount();
  await screen.findByText('Ridge Walk');

  show(<WorkoutDetails {...await ofWorkout(3)} />);
  first.unmount();
  await screen.findByText('Plumb Line');
});

// The planned request starts first but has to look its workout up, while the later one already
// carries workout 3. The late answer may set neither the workout nor the planned activity.
it('drops a slow answer that a later request has overtaken', async () => {
  const { details, ofWorkout } = await openDevice();
  const fast = await ofWorkout(3);
  await Promise.all([details.init(ofPlanned({ workoutId: 1 })), details.calculateAndSetState(fast)]);
  expect([details.workout?.id, details.plannedActivity]).toEqual([3, undefined]);
});

// Expected values are the selected version, then the inside and outside ids. The third row has no
// original id, so workout 1 must be found through its link to 2. Workout 4 has no inside version,
// and a group ride has no workout at all.
it.each([
  [{ workoutId: 1 }, ['inside', 1, 2]],
  [{ workoutId: 2, originalWorkoutId: 1 }, ['outside', 1, 2]],
  [{ workoutId: 2 }, ['outside', 1, 2]],
  [{ workoutId: 4 }, ['outside', undefined, 4]],
  [{ openType: OpenType.GroupRide }, ['group', undefined, undefined]],
])('finds both versions of the planned activity %j', async (fields, expected) => {
  const { details } = await openDevice();
  const { selection, inside, outside } = await details.calculateWorkoutState(ofPlanned(fields));
  expect([selection, inside?.id, outside?.id]).toEqual(expected);
});
