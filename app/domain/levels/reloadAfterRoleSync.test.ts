/*
 * Runs a device against a test web service to show that a change of role empties the ride and zone
 * caches and fills them again with the same ids. The ride is uploaded before the device first
 * synchronises.
 */
import { sentRide, serviceForEachTest } from '@testing/service';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import { when } from 'mobx';
import { expect, it } from 'vitest';
import { Roles } from '../member/Roles';
import { IWorkoutRecordServiceType } from '../rides/WorkoutRecordService';
import { IProgressionServiceType } from './ProgressionService';

const web = serviceForEachTest();

it('gives a rider who gains early access the same rides and zones again', async () => {
  const { service } = web.current;
  await web.call('PUT', 'v4/workoutrecords', sentRide());
  const { container, login, sync } = await openTestDevice(service.apiAddress, await newTestDisk({ workouts: true }));
  await login.login('robin', 'up-the-long-hill');
  await sync.syncFull();
  const caches = [container.get(IWorkoutRecordServiceType), container.get(IProgressionServiceType)];
  const cachedIds = () => caches.map(({ entities }) => new Set(entities.keys()));
  await Promise.all(caches.map((cache) => cache.load()));
  const before = cachedIds();
  // Two empty sets would also be equal, so the final comparison means something only if both
  // caches held entries at first.
  expect(before.every(({ size }) => size > 0)).toBe(true);

  // The waits start before the role changes, because a cache may already be loaded again by the
  // time `syncMember` returns.
  const emptied = Promise.all(caches.map((cache) => when(() => !cache.loaded)));
  const robin = service.accounts.members.get(1001)!;
  service.accounts.members.set(1001, { ...robin, Roles: [...robin.Roles, Roles.RidegradesV2EarlyAccess] });
  await sync.syncMember();
  await emptied;
  await when(() => caches.every(({ loaded }) => loaded));
  expect(cachedIds()).toEqual(before);
}, 30_000);
