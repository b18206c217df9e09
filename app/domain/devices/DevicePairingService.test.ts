import { openDeviceAlone } from '@testing/storedRows';
import { expect, it } from 'vitest';
import { DevicePairingService } from './DevicePairingService';

it('remembers for each rider whether a device connects by itself, and when it last did', async () => {
  const pairings = (await openDeviceAlone()).container.get(DevicePairingService);
  const [pairing, again] = await Promise.all([
    pairings.getDeviceSetting(1, 'trainer'),
    pairings.getDeviceSetting(1, 'trainer'),
  ]);
  expect(again).toBe(pairing);
  expect(pairing).toMatchObject({ autoconnect: false, lastConnected: null });

  await pairings.setShouldAutoconnect(1, 'trainer', true);
  expect([pairing.autoconnect, (await pairings.getDeviceSetting(2, 'trainer')).autoconnect]).toEqual([true, false]);
  await pairings.setShouldAutoconnect(1, 'trainer', false);
  const [stored] = await pairings.fetch({ filter: { memberId: 1 } });
  expect([stored?.autoconnect, stored?.lastConnected?.isValid()]).toEqual([false, true]);
});

it('writes a pairing before any statement that is queued after it', async () => {
  const pairings = (await openDeviceAlone()).container.get(DevicePairingService);
  const writing = pairings.setShouldAutoconnect(1, 'trainer', true);
  expect(await pairings.fetch({ filter: { memberId: 1 } })).toMatchObject([{ autoconnect: true }]);
  await writing;
});
