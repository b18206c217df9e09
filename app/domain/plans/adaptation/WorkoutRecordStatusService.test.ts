/*
 * Runs the ride poll on a fake clock against a scripted endpoint, noting the second of each
 * request, and checks the intervals, the result and that polling has ended.
 */
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it, vi } from 'vitest';
import { Status, WorkoutRecordEndpoint } from '../../rides/rideEndpoints';
import { WorkoutRecordStatusService } from './WorkoutRecordStatusService';

afterEach(() => void vi.useRealTimers());

/** Polls a web service that gives these answers, and then the last one for ever. */
async function poll(retry: boolean, ...answers: (Status | undefined)[]) {
  const { container } = await openDeviceAlone();
  vi.useFakeTimers();
  const start = Date.now();
  const seconds: number[] = [];
  const endpoint = container.get(WorkoutRecordEndpoint);
  // The service must be given the same endpoint object that is spied on below.
  container.rebind(WorkoutRecordEndpoint).toConstant(endpoint);
  vi.spyOn(endpoint, 'status').mockImplementation(async () => {
    seconds.push((Date.now() - start) / 1000);
    const status = answers.length > 1 ? answers.shift() : answers[0];
    return status === undefined ? undefined : { status };
  });
  const service = container.get(WorkoutRecordStatusService);
  // The promise travels inside an object. Returned bare, it would make `await poll()` wait for a
  // clock that nobody has advanced yet.
  return { container, service, seconds, result: service.getWorkoutRecordStatus('ride', retry) };
}

// Waits of 1, 2 and 4 seconds after "processing" give the seconds 1, 3 and 7. An unknown ride
// leaves the interval at 1 second, hence 1, 2, 3.
it.each([
  [false, [Status.Processing, Status.Processing, Status.Settled], [1, 3, 7], { id: 'ride', settled: true }],
  [false, [Status.Deleted], [1], { id: '', settled: true }],
  [false, [undefined, Status.Settled], [1], { id: '', settled: false }],
  [true, [undefined, undefined, Status.Settled], [1, 2, 3], { id: 'ride', settled: true }],
])('with retry %s and the answers %j, asks at the seconds %j', async (retry, answers, expected, status) => {
  const { service, seconds, result } = await poll(retry, ...answers);
  await vi.advanceTimersByTimeAsync(10_000);
  expect([seconds, await result, service.isPolling]).toEqual([expected, status, false]);
});

it('slows to once a minute, and gives up after 100 attempts', async () => {
  const { seconds, result } = await poll(false, Status.Processing);
  // Six waits from 1 to 32 seconds and 94 of 60 make 5703 seconds, so two hours cover all 100
  // attempts.
  await vi.advanceTimersByTimeAsync(2 * 3_600_000);
  expect([seconds.length, seconds[99]! - seconds[98]!, (await result).settled]).toEqual([100, 60, false]);
});

it('ends when the synchronisation is cancelled', async () => {
  const { container, result } = await poll(true, Status.Processing);
  await container.get(MessageBus).publish({ type: MessageTypes.SyncCancel });
  expect(await result).toEqual({ id: '', settled: false });
});
