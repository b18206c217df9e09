/*
 * Runs the settings against a real service on this machine, started once for all the tests and
 * stopped after them. Those that need a device open one on a new disk, so no stored rows pass
 * between them. They do sign in as the same rider at the same service, which is why each works on
 * settings of its own.
 */
import { setClockCorrection } from '@app/core/dates/clock';
import { type RunningService, startService } from '@service/startService';
import { rowsOf, untilIdle } from '@testing/synchronisation';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { getMemberSettingSyncIds, isSynchronized, MemberSettingKey } from './MemberSettingKey';

let service: RunningService;
beforeAll(async () => {
  service = await startService({ port: 0 });
});
afterAll(() => service.stop());

it('gives defaults, and keeps what is false or empty', async () => {
  const { login, settings, trackedActions } = await openTestDevice(service.apiAddress, await newTestDisk());
  // Nobody is signed in yet, so addOrUpdate has no memberId and returns without storing.
  await settings.addOrUpdate(MemberSettingKey.HasCalledInitialAdaptCheck, false);
  await login.login('robin', 'up-the-long-hill');
  expect([settings.value(MemberSettingKey.ShowAdaptPlan), settings.updated(MemberSettingKey.ShowAdaptPlan)]).toEqual([
    true,
    null,
  ]);

  const changes = () => trackedActions.filter(({ action }) => action === 'MemberSettingChanged').length;
  // The default is true. The first false is a change, the second equals what is stored, null
  // clears it and the last false sets it again, which makes three changes.
  for (const value of [false, false, null, false]) await settings.addOrUpdate(MemberSettingKey.ShowAdaptPlan, value);
  expect([settings.value(MemberSettingKey.ShowAdaptPlan), changes()]).toEqual([false, 3]);
  await settings.addOrUpdate(MemberSettingKey.CrashedRideId, 'a ride');
  await settings.addOrUpdate(MemberSettingKey.CrashedRideId, undefined);
  expect(settings.value(MemberSettingKey.CrashedRideId)).toBeNull();

  // @ts-expect-error A misspelt setting fails the type check,
  expect(settings.value('ShowAdaptPlam')).toBeNull();
  // @ts-expect-error and so does a text in a switch.
  await settings.addOrUpdate(MemberSettingKey.ShowAdaptPlan, 'yes');
});

it('ends at the last of several quick changes, and shows each at once', async () => {
  const device = await openTestDevice(service.apiAddress, await newTestDisk());
  const { login, settings } = device;
  await login.login('robin', 'up-the-long-hill');
  const key = MemberSettingKey.isDlEnabled;
  const shown: boolean[] = [];
  // Reads the setting again before the write has finished, so shown proves that a choice is
  // visible at once. The next press then toggles that choice, not the stored row.
  const press = () => {
    const isStored = settings.addOrUpdate(key, !settings.value(key));
    shown.push(settings.value(key));
    return isStored;
  };
  await Promise.all([press(), press(), press(), press()]);
  expect([...shown, settings.value(key)]).toEqual([false, true, false, true, true]);
  // The column holds JSON text, hence 'true' in quotes.
  expect(await rowsOf(device, `SELECT value FROM MemberSetting WHERE id = '${key}'`)).toEqual([{ value: 'true' }]);
});

it('sends the last change under a clock that is months behind', async () => {
  const device = await openTestDevice(service.apiAddress, await newTestDisk());
  const { login, settings, sync } = device;
  await login.login('robin', 'up-the-long-hill');
  const key = MemberSettingKey.WorkoutInstructionTextSize;
  await settings.addOrUpdate(key, 'large');
  // The value 'large' must have been sent under the right clock first, so that its stamp lies
  // ahead of the changes that follow.
  await untilIdle(device);

  // In milliseconds, this is about 116 days.
  setClockCorrection(-1e10);
  // With sync off both changes wait on the device, and syncMember has to send the later one.
  for (const size of ['small', 'x-large'] as const) await settings.addOrUpdate(key, size, { sync: false });
  await sync.syncMember();
  expect(settings.value(key)).toBe('x-large');
});

it('keeps the settings of this device out of what is synchronised', () => {
  const ids = getMemberSettingSyncIds();
  expect(ids).toContain('kestrelDelay');
  // The second id is built from a prefix at run time, and must be refused like a fixed one.
  const ofDevice = [MemberSettingKey.CrashedRideId, `${MemberSettingKey.RungmarkProjectionsPrefix}1`];
  expect(ofDevice.filter((id) => isSynchronized(id) || ids.includes(id))).toEqual([]);
});
