/*
 * Checks how the names of connected services are read from the server's answer, and how the
 * rider's sync state changes over a disconnection and a sign-out. The second test runs a test
 * device against a test service that can be told to fail.
 */
import { IntegrationTokenType } from '@app/core/enumerations';
import { noor, robin, serviceForEachTest } from '@testing/service';
import { openTestDevice } from '@testing/testDevice';
import { expect, it } from 'vitest';
import { DataDispositionChoice, RideSyncService, rideSyncStateFromServer } from './RideSyncService';

const { Strava, Garmin, Dropbox } = IntegrationTokenType;
const { current } = serviceForEachTest();

// A numeric enum also maps its numbers back to names, so '1' is a key of it, and 'constructor' is
// inherited by plain objects. Neither may pass as a service.
it.each([
  [null, []],
  [
    ['Strava', 'Garmin'],
    [Strava, Garmin],
  ],
  [['1', 'Unknown', 'constructor'], []],
])('knows the services %j by their names alone', (ConnectedProviders, expected) => {
  const state = rideSyncStateFromServer({ ConnectedProviders, MustAcceptGarminDisclaimer: false });
  expect(state.connectedProviders).toEqual(expected);
});

it('disconnects a service, keeps it after a failure, and forgets all at a sign-out', async () => {
  const device = await openTestDevice(current.service.apiAddress);
  await device.login.login('noor', noor.password);
  const rideSync = device.container.get(RideSyncService);
  await rideSync.fetchRideSyncState();

  // The fault is used up by one request, so the second attempt below succeeds.
  current.service.faults.set('POST api/ride-sync/1/disconnect', { status: 500, times: 1 });
  await expect(rideSync.disconnectProvider(Strava, DataDispositionChoice.Delete)).rejects.toThrow('500');
  expect(rideSync.rideSyncState?.connectedProviders).toEqual([Strava, Dropbox]);
  await rideSync.disconnectProvider(Strava, DataDispositionChoice.Delete);
  expect(rideSync.rideSyncState?.connectedProviders).toEqual([Dropbox]);

  await device.login.logout();
  await device.login.login('robin', robin.password);
  expect(device.container.get(RideSyncService).rideSyncState).toBeNull();
});
