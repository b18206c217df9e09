/*
 * Checks the hook with a signed-in device and a test service: the Career entry has to stay away
 * after a ramp test and appear after another ride. Each check renders the entries to a string from
 * scratch, so it sees the state of that moment.
 */
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { sampleRiders } from '@service/sample/sampleRiders';
import { serviceForEachTest } from '@testing/service';
import { finishRide, signedInDevice } from '@testing/synchronisation';
import { renderToString } from 'react-dom/server';
import { expect, it } from 'vitest';
import { useMenuEntries } from './useMenuEntries';

const { current } = serviceForEachTest();
const newRider = sampleRiders.find(({ member }) => member.Username === 'sam')!;

/**
 * Puts just the texts into the markup, where the test can search for them.
 */
function Entries() {
  return useMenuEntries().entries.map(({ text }) => text);
}

it('shows the career to a new rider after the first ride that is not a test', { timeout: 60_000 }, async () => {
  const device = await signedInDevice(current.service.apiAddress, newRider);
  // Loads the ride records first, since the hook reads their list synchronously while rendering.
  await device.container.get(WorkoutRecordService).load();
  const menu = () =>
    renderToString(<ContainerProvider container={device.container}>{() => <Entries />}</ContainerProvider>);

  // The ride with the ramp test's id must not count, while the next one, finished without that id,
  // must.
  await finishRide(device, { workoutId: RAMP_TEST_ID });
  expect(menu()).not.toContain('Career');
  await finishRide(device);
  expect(menu()).toContain('Career');
});
