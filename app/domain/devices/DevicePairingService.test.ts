/*
 * Exercises the pairing service against real storage: settings are kept apart by member, a write
 * is queued ahead of later reads, and a note outlives a write that never ends. The last test
 * builds two services over one repository and one map of notes, to play a page before and after a
 * reload.
 */
import { DevicePairingRepository } from '@app/data/repositories/plainRepositories';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, vi } from 'vitest';
import { DevicePairingService } from './DevicePairingService';

it('remembers for each rider whether a device connects by itself, and when it last did', async () => {
  const pairings = (await openDeviceAlone()).container.get(DevicePairingService);
  // Both calls start before a row exists, and toBe demands that they still end in the same entity
  // object.
  const [pairing, again] = await Promise.all([
    pairings.getDeviceSetting(1, 'trainer'),
    pairings.getDeviceSetting(1, 'trainer'),
  ]);
  expect(again).toBe(pairing);
  expect(pairing).toMatchObject({ autoconnect: false, lastConnected: null });

  await pairings.setShouldAutoconnect(1, 'trainer', true);
  // The entity was read before the change, so its true shows that saving updates the object that
  // callers already hold.
  expect([pairing.autoconnect, (await pairings.getDeviceSetting(2, 'trainer')).autoconnect]).toEqual([true, false]);
  await pairings.setShouldAutoconnect(1, 'trainer', false);
  // Switching off sends no lastConnected, so the date from switching on must still be stored.
  const [stored] = await pairings.fetch({ filter: { memberId: 1 } });
  expect([stored?.autoconnect, stored?.lastConnected?.isValid()]).toEqual([false, true]);
});

it('writes a pairing before any statement that is queued after it', async () => {
  const pairings = (await openDeviceAlone()).container.get(DevicePairingService);
  const writing = pairings.setShouldAutoconnect(1, 'trainer', true);
  // The write is deliberately not awaited yet: the order of the queue alone must let this read
  // find the new value.
  expect(await pairings.fetch({ filter: { memberId: 1 } })).toMatchObject([{ autoconnect: true }]);
  await writing;
});

it('keeps a pairing whose write a reload has cut off', async () => {
  const { container } = await openDeviceAlone();
  const notes = new Map<string, string>();
  const repository = container.get(DevicePairingRepository);
  class WithNotes extends DevicePairingService {
    constructor() {
      super(repository, notes);
    }
  }
  const openPage = () => container.build(WithNotes);
  // Only the first update hangs, so the first service never reaches the line that deletes its
  // note. Later updates run normally.
  vi.spyOn(repository, 'executeUpdate').mockReturnValueOnce(new Promise(() => {}));
  void openPage().setShouldAutoconnect(1, 'trainer', true);

  const pairings = openPage();
  expect((await pairings.getDeviceSetting(2, 'trainer')).autoconnect).toBe(false);
  // The note says "true", so this read first repeats the lost write and then removes the note,
  // which leaves a size of 0.
  expect((await pairings.getDeviceSetting(1, 'trainer')).autoconnect).toBe(true);
  expect([await pairings.fetch({ filter: { memberId: 1 } }), notes.size]).toMatchObject([[{ autoconnect: true }], 0]);
});
