/*
 * These tests follow the status that the two details services show while deletions run, overlap,
 * fail or are given up. Two openers give both services the same shape, the service and a `remove`
 * whose outcome the test supplies as a promise, so one table-driven test covers them both. Each
 * `remove` stubs the next answer just before it starts the deletion, and the test settles the
 * promises in the order it wants to examine.
 */
import type { Container } from '@app/core/container/Container';
import { AsyncStatus } from '@app/core/enumerations';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, vi } from 'vitest';
import { ActivityDetailsService } from './ActivityDetailsService';
import { ActivityEndpoint } from './rideEndpoints';
import type { WorkoutRecord } from './WorkoutRecord';
import { WorkoutRecordDetailsService } from './WorkoutRecordDetailsService';
import { IWorkoutRecordServiceType } from './WorkoutRecordService';

function openRides(container: Container) {
  const details = container.get(WorkoutRecordDetailsService);
  const rides = container.get(IWorkoutRecordServiceType);
  vi.spyOn(rides, 'updateWorkoutRecordProps').mockResolvedValue();
  const remove = (id: string, succeeds: Promise<boolean>) => {
    // The stub answers one call. True becomes an empty object standing for a found ride, false
    // becomes null, and a null ride is how this removal fails.
    vi.spyOn(rides, 'get').mockReturnValueOnce(succeeds.then((isThere) => (isThere ? ({} as WorkoutRecord) : null)));
    return details.deleteWorkoutRecord(id);
  };
  return { details, remove };
}

function openActivities(container: Container) {
  const details = container.get(ActivityDetailsService);
  const remove = (id: string, succeeds: Promise<boolean>) => {
    // Stubbing the prototype reaches whichever endpoint instance the service holds.
    vi.spyOn(ActivityEndpoint.prototype, 'delete').mockReturnValueOnce(succeeds);
    return details.deleteActivity(id);
  };
  return { details, remove };
}

// The last two columns differ by service: a successful ride deletion ends at None and an activity
// deletion at Success, and only the ride case checks a message.
it.each([
  ['rides', openRides, AsyncStatus.None, { errorMessage: 'There is no ride two' }],
  ['other activities', openActivities, AsyncStatus.Success, {}],
])('tells how the latest change of %s goes', async (_, open, afterSuccess, reason) => {
  const { details, remove } = open((await openDeviceAlone()).container);
  let end!: (succeeds: boolean) => void;
  // Removal one stays open until `end` is called, so removal two starts later and finishes first.
  const earlier = remove('one', new Promise((resolve) => (end = resolve)));
  expect(details.status).toBe(AsyncStatus.Pending);
  expect(await remove('two', Promise.resolve(false))).toBe(false);
  end(true);
  expect(await earlier).toBe(true);
  // One succeeded after two had failed, yet the error of two stays, because two is the later
  // change.
  expect(details).toMatchObject({ status: AsyncStatus.Error, ...reason });

  details.reset();
  expect(details.status).toBe(AsyncStatus.None);
  await remove('three', Promise.resolve(true));
  expect(details.status).toBe(afterSuccess);
});

it('a change that the rider has given up is no failure', async () => {
  const { details, remove } = openRides((await openDeviceAlone()).container);
  const removal = remove('one', Promise.resolve(false));
  // Giving up comes before the await, while the removal is still running. It still resolves with
  // false, but leaves neither an error status nor a message.
  details.giveUpEdit('one');
  expect(await removal).toBe(false);
  expect(details).toMatchObject({ status: AsyncStatus.None, errorMessage: '' });
});
