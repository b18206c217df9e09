import { utcNow } from '@app/core/dates/DateTime';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { type RunningService, startService } from '@service/startService';
import { newTestDisk, openTestDevice, restart } from '@testing/testDevice';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

let folder: string;
let service: RunningService;

const start = (port = 0) => startService({ port, dataFile: join(folder, 'data.json') });
const signIn = async (disk?: Awaited<ReturnType<typeof newTestDisk>>) => {
  const device = await openTestDevice(service.apiAddress, disk ?? (await newTestDisk()));
  await device.login.login('robin', 'up-the-long-hill');
  return device;
};
const robin = () => service.accounts.members.get(1001)!;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'velantor-sync-'));
  service = await start();
});
afterEach(async () => {
  await service.stop();
  await rm(folder, { recursive: true });
});

it('keeps what two devices change in different fields', async () => {
  const [phone, tablet] = [await signIn(), await signIn()];
  const later = { timestamp: utcNow().add(30, 'seconds') };
  await tablet.members.updateWithCompositePromises({ isMetric: false }, { sync: false }).save;
  await phone.members.update({ firstName: 'Bo' }, later);
  await tablet.members.updateFtp(260, 4, true);
  await phone.sync.syncMember();

  const both = { firstName: 'Bo', isMetric: false, ftp: 260, lastName: 'Alder' };
  expect(phone.members.current).toMatchObject(both);
  expect(tablet.members.current).toMatchObject(both);
  expect(robin()).toMatchObject({ FirstName: 'Bo', IsMetric: false, Ftp: 260 });
});

it('lets a rider go on while a synchronisation writes', async () => {
  const [phone, tablet] = [await signIn(), await signIn()];
  await tablet.members.update({ lastName: 'Hale', isPrivate: true });
  service.faults.set('PUT v4/members', { delay: 150 });
  const sending = phone.members.update({ firstName: 'Bo' });
  await vi.waitFor(() => expect(phone.logs.join()).toContain('sending FirstName'));
  await phone.members.updateWithCompositePromises({ lastName: 'Beck' }, { sync: false }).save;
  await sending;
  expect(phone.members.current).toMatchObject({ lastName: 'Beck', isPrivate: true });
  await phone.sync.syncMember();
  expect(robin()).toMatchObject({ FirstName: 'Bo', LastName: 'Beck', IsPrivate: true });
});

it('sends by itself what was changed while the web service was away, also after a restart', async () => {
  const disk = await newTestDisk();
  const first = await signIn(disk);
  const { port } = service;
  await service.stop();

  await first.members.update({ firstName: 'Bo' });
  await first.settings.addOrUpdate(MemberSettingKey.PedalToExtendWorkout, true);
  const second = await restart(first);
  expect(second.login.isLoggedIn).toBe(true);
  expect([second.members.current?.firstName, second.online.isOnline]).toEqual(['Bo', false]);

  service = await start(port);
  await vi.waitFor(() => expect(robin().FirstName).toBe('Bo'), 8000);
  const kept = () =>
    service.data.table<{ value: unknown }>('MemberSetting/1001').get(MemberSettingKey.PedalToExtendWorkout)?.value;
  await vi.waitFor(() => expect(kept()).toBe(true), 8000);
}, 20_000);

it('brings settings to the other device when it becomes active', async () => {
  const [phone, tablet] = [await signIn(), await signIn()];
  await phone.settings.addOrUpdate(MemberSettingKey.WorkoutInstructionTextSize, 'large');
  await phone.settings.addOrUpdate(MemberSettingKey.CurrentAppVersion, '1.0');
  await vi.waitFor(() => expect(service.data.table('MemberSetting/1001').all()).toHaveLength(1));
  await tablet.bus.publish({ type: MessageTypes.AppActivated });
  await vi.waitFor(() => expect(tablet.settings.value(MemberSettingKey.WorkoutInstructionTextSize)).toBe('large'));
  expect(tablet.settings.value(MemberSettingKey.CurrentAppVersion)).toBeNull();
});

it('keeps the settings when an answer comes without them', async () => {
  const { settings, sync, logs } = await signIn();
  service.faults.set('PUT v1/membersettings', { status: 200, times: 1 });
  await settings.addOrUpdate(MemberSettingKey.WorkoutInstructionTextSize, 'large');
  expect(await sync.syncMember()).toBe(true);
  expect(settings.value(MemberSettingKey.WorkoutInstructionTextSize)).toBe('large');
  service.faults.set('GET v1/membersettings', { status: 200 });
  await sync.syncMember();
  expect(logs.join()).toContain('Sync command failed MemberSettingSyncCommand');
  expect(settings.value(MemberSettingKey.WorkoutInstructionTextSize)).toBe('large');
});

it('keeps a change that the web service refuses, and signs the rider in all the same', async () => {
  const disk = await newTestDisk();
  service.faults.set('PUT v4/members', { status: 500 });
  await (await signIn(disk)).members.update({ firstName: 'Bo' });
  const device = await signIn(disk);
  expect([device.login.isLoggedIn, device.members.current?.firstName, robin().FirstName]).toEqual([
    true,
    'Bo',
    'Robin',
  ]);
  service.faults.clear();
  await device.sync.syncMember();
  expect(robin().FirstName).toBe('Bo');
});
