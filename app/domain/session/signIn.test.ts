import { utcNow } from '@app/core/dates/DateTime';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { MemberSettingRepository, SymptomTrackingRepository } from '@app/data/repositories/plainRepositories';
import { BrowserSecureStore } from '@platform/secure-store/BrowserSecureStore';
import { readRawEntries } from '@platform/secure-store/readRawEntries';
import { hashPassword } from '@service/accounts/password';
import { type RunningService, startService } from '@service/startService';
import { newTestDisk, openTestDevice, type TestDisk } from '@testing/testDevice';
import { IDBFactory } from 'fake-indexeddb';
import { when } from 'mobx';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MenstrualCycleTrackingEditingService } from '../cycle/MenstrualCycleTrackingEditingService';
import { FlowTypes } from '../cycle/symptoms';
import { MemberApi } from '../member/MemberApi';
import { MemberSyncService } from '../member/MemberSyncService';
import { OfflineAllowance } from '../member/OfflineAllowance';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { serverUnavailable } from './LoginService';

const PASSWORD = 'up-the-long-hill';
let service: RunningService;
let disk: TestDisk;

const open = (on = disk) => openTestDevice(service.apiAddress, on);
const stored = async (on = disk) => Promise.all(['username', 'password', 'memberId'].map((key) => on.secrets.get(key)));
const nothing = [null, null, null];
const refused = 'You were logged out. Your username or password may have changed.';

beforeEach(async () => {
  service = await startService({ port: 0 });
  disk = await newTestDisk();
});
afterEach(() => service.stop());

describe('a sign-in', () => {
  it('with the right password lasts over a restart', async () => {
    const first = await open();
    expect(await first.login.autoLogIn()).toBe(false);
    expect(await first.login.login('robin', PASSWORD)).toBe(true);
    expect(first.members.current).toMatchObject({ id: 1001, firstName: 'Robin', ftp: 245 });
    expect(await stored()).toEqual(['robin', PASSWORD, '1001']);

    const second = await open();
    expect(await second.login.autoLogIn()).toBe(true);
    expect(second.members.current?.lastName).toBe('Alder');
  });

  it("is announced when the rider's settings are there", async () => {
    const first = await open();
    await first.login.login('robin', PASSWORD);
    await first.settings.addOrUpdate(MemberSettingKey.CrashedRideId, 'ride');
    const { login, settings } = await open();
    const seen = when(() => login.isLoggedIn).then(() => settings.value(MemberSettingKey.CrashedRideId));
    await login.login('robin', PASSWORD);
    expect(await seen).toBe('ride');
  });

  it('has the plan checked for adaptations again, also when the rider types the password', async () => {
    const { login, settings } = await open();
    const isChecked = () => settings.value(MemberSettingKey.HasCalledInitialAdaptCheck);
    await login.login('robin', PASSWORD);
    await settings.addOrUpdate(MemberSettingKey.HasCalledInitialAdaptCheck, true);
    await login.logout();
    const seen = when(() => login.isLoggedIn).then(isChecked);
    await login.login('robin', PASSWORD);
    expect(await seen).toBe(false);
  });

  it('finds the rider again on a device that has lost its database', async () => {
    await (await open()).login.login('robin', PASSWORD);
    const { login, members } = await open({ ...(await newTestDisk()), secrets: disk.secrets });
    expect([await login.autoLogIn(), members.current?.firstName]).toEqual([true, 'Robin']);
  });

  it('takes names and passwords in any script, and colons', async () => {
    const model = {
      ...service.accounts.members.get(1001)!,
      Id: 7,
      Username: 'jürgen',
      Email: 'łukasz@velantor.example',
    };
    service.accounts.add(model, hashPassword('grün: 坂を上る 🚵'));
    const { login } = await open();
    expect(await login.login('Jürgen', 'grün: 坂を上る 🚵')).toBe(true);
    await login.logout();
    expect(await login.login('łukasz@velantor.example', 'grün: 坂を上る 🚵')).toBe(true);
  });

  it('that is refused leaves nothing behind', async () => {
    const { login, client } = await open();
    expect(await login.login('robin', 'wrong')).toBe(false);
    expect(login.error).toMatchObject({ response: { status: 401 } });
    expect([await stored(), client.authToken]).toEqual([nothing, null]);
  });

  it('that fails keeps what was stored, and says why', async () => {
    const { login, client } = await open();
    await login.login('robin', PASSWORD);
    const token = client.authToken;
    service.faults.set('GET v4/members', { status: 500 });
    await login.login('noor', 'down-the-far-side');
    expect(login.error).toMatchObject({ response: { status: 500 } });

    const { defaults } = client.uncachedInstance;
    const { timeout } = defaults;
    defaults.timeout = 50;
    service.faults.set('GET v4/members', { hangs: true });
    await login.login('noor', 'down-the-far-side');
    expect(login.error).toMatchObject({ code: 'ECONNABORTED' });
    defaults.timeout = timeout;

    service.faults.set('GET v4/members', { status: 200, body: { Id: 7 } });
    await login.login('noor', 'down-the-far-side');
    expect(login.error?.message).toBe('Something went wrong, please try again.');
    expect([await stored(), client.authToken]).toEqual([['robin', PASSWORD, '1001'], token]);
  });

  it('goes on with the stored rider when the web service is silent at the start', async () => {
    await (await open()).login.login('robin', PASSWORD);
    for (const fault of [{ disconnects: true }, { status: 503 }, { hangs: true }]) {
      service.faults.set('GET v4/members', fault);
      const { login, members } = await open();
      login.patienceAtStart = 50;
      expect(await login.autoLogIn()).toBe(true);
      expect(members.current?.firstName).toBe('Robin');
    }
  });

  it('signs the stored rider in although the disk of the device is full', async () => {
    await (await open()).login.login('robin', PASSWORD);
    service.accounts.update(1001, { FirstName: 'Bo' });
    await disk.database.executeSql(
      "CREATE TRIGGER full BEFORE INSERT ON MemberSetting BEGIN SELECT RAISE (ABORT, 'full'); END",
    );
    const { login, members } = await open();
    expect(await login.autoLogIn()).toBe(true);
    expect(members.current?.firstName).toBe('Robin');
  });
});

describe('a member who was asked for ahead', () => {
  const openAhead = async () => {
    const device = await open();
    const requests = vi.spyOn(service.faults, 'take');
    const count = () => requests.mock.calls.filter(([, path]) => path === 'v4/members').length;
    await device.credentials.init();
    device.container.get(MemberApi).askAhead();
    await expect.poll(count).toBe(1);
    return { ...device, count };
  };
  beforeEach(async () => void (await (await open()).login.login('robin', PASSWORD)));

  it('serves the sign-in at the start, and nothing after it', async () => {
    const { login, members, container, count } = await openAhead();
    expect([await login.autoLogIn(), members.current?.firstName, count()]).toEqual([true, 'Robin', 1]);
    service.accounts.update(1001, { FirstName: 'Bo' });
    await container.get(MemberSyncService).sync();
    expect([members.current?.firstName, count()]).toEqual(['Bo', 2]);
  });

  it('is refused only when the sign-in comes to it, which tells why', async () => {
    service.faults.set('GET v4/members', { status: 401 });
    const { login, client, count } = await openAhead();
    await client.get('v1/ping');
    expect(await stored()).toEqual(['robin', PASSWORD, '1001']);
    expect([await login.autoLogIn(), login.error?.message, count()]).toEqual([false, refused, 1]);
  });

  it('is asked for again when the network failed at first', async () => {
    service.faults.set('GET v4/members', { disconnects: true, times: 1 });
    const { login, online, client, count } = await openAhead();
    await client.get('v1/ping');
    expect([await login.autoLogIn(), online.isOnline, count()]).toEqual([true, true, 2]);
  });

  it('is dropped when somebody else signs in', async () => {
    const { login, members } = await openAhead();
    await login.login('noor', 'down-the-far-side');
    expect(members.current?.firstName).toBe('Noor');
  });
});

describe('without the web service', () => {
  const lose = () => service.faults.set('*', { disconnects: true });
  const rewind = (device: Awaited<ReturnType<typeof open>>, hours: number) =>
    device.container.get(MemberSettingRepository).update({
      id: MemberSettingKey.OfflineLogin,
      memberId: 1001,
      updated: utcNow().subtract(hours, 'hours'),
    });

  it('only the last rider signs in, by name or address, for thirty days', async () => {
    await (await open()).login.login('robin', PASSWORD);
    lose();
    const device = await open();
    await device.credentials.init();
    const { login } = device;
    for (const [name, password] of [
      ['robin', 'wrong'],
      ['noor', 'down-the-far-side'],
    ] as const) {
      expect(await login.login(name, password)).toBe(false);
      expect(login.error?.message).toBe(serverUnavailable);
    }
    expect(await login.login('Robin@Velantor.example', PASSWORD)).toBe(true);

    await rewind(device, 30 * 24 + 23);
    expect(await login.login('ROBIN', PASSWORD)).toBe(true);
    await rewind(device, 31 * 24);
    const later = await open();
    later.online.setServerIsAvailable(false);
    expect(await later.login.autoLogIn()).toBe(false);
    expect(later.login).toMatchObject({
      shareWithSupport: true,
      error: { message: 'Offline mode not allowed please contact support' },
    });

    service.faults.clear();
    expect(await (await open()).login.autoLogIn()).toBe(true);
    lose();
    expect(await (await open()).login.autoLogIn()).toBe(true);
  });

  it.each([403, 404, 421, 429, 500])('the stored rider comes in while something answers %i', async (status) => {
    await (await open()).login.login('robin', PASSWORD);
    service.faults.set('GET v4/members', { status });
    const device = await open();
    expect(await device.login.autoLogIn()).toBe(true);
    expect([device.members.current?.firstName, device.login.error]).toEqual(['Robin', null]);

    const typed = await open();
    await typed.credentials.init();
    expect(await typed.login.login('robin', 'wrong')).toBe(false);
    expect(typed.login.error).toMatchObject({ response: { status } });
    expect(await typed.login.login('robin', PASSWORD)).toBe(true);
  });

  it('the stored rider comes in for thirty days while it answers with errors of its own', async () => {
    await (await open()).login.login('robin', PASSWORD);
    service.faults.set('GET v4/members', { status: 500 });
    const device = await open();
    expect(await device.login.autoLogIn()).toBe(true);
    await rewind(device, 31 * 24);
    const later = await open();
    expect([await later.login.autoLogIn(), later.login.shareWithSupport]).toEqual([false, true]);

    service.faults.clear();
    expect(await (await open()).login.autoLogIn()).toBe(true);
  });

  it('the days count anew once it is back', async () => {
    const { login, online, container } = await open();
    await login.login('robin', PASSWORD);
    online.setConnectionAvailable(false);
    await login.login('robin', PASSWORD);
    const allowance = container.get(OfflineAllowance);
    expect(await allowance.getMarker(1001)).not.toBeNull();
    online.setConnectionAvailable(true);
    await vi.waitFor(async () => expect(await allowance.getMarker(1001)).toBeNull());
  });

  it('the days count anew at any answer about the rider, also after a start that only an error has met', async () => {
    await (await open()).login.login('robin', PASSWORD);
    service.faults.set('GET v4/members', { status: 500 });
    const { login, container } = await open();
    expect(await login.autoLogIn()).toBe(true);
    const allowance = container.get(OfflineAllowance);
    expect(await allowance.getMarker(1001)).not.toBeNull();
    service.faults.clear();
    await container.get(MemberSyncService).trySync();
    expect(await allowance.getMarker(1001)).toBeNull();
  });

  it('the last rider comes in where the browser cannot read the password, and is asked for it later', async () => {
    const secrets = { ...disk.secrets, get: () => Promise.reject(new Error('broken')) };
    await (await open()).login.login('robin', PASSWORD);
    lose();
    const { login, members, online } = await open({ ...disk, secrets });
    expect([await login.autoLogIn(), members.current?.firstName]).toEqual([true, 'Robin']);

    service.faults.clear();
    online.setConnectionAvailable(true);
    await vi.waitFor(() => expect(login.isLoggedIn).toBe(false));
    expect(login.error?.message).toContain('Log in again');
    lose();
    expect(await (await open({ ...disk, secrets })).login.autoLogIn()).toBe(false);
  });

  it('nobody signs in after a sign-out', async () => {
    const { login, online } = await open();
    await login.login('robin', PASSWORD);
    await login.logout();
    lose();
    expect(await login.login('robin', PASSWORD)).toBe(false);
    expect(login.error?.message).toBe(serverUnavailable);
    online.setConnectionAvailable(true);
    expect(login.error).toBeNull();
  });
});

describe('a sign-out', () => {
  it('by the web service leads to the login screen, which tells why', async () => {
    const { login, shown, client } = await open();
    await login.login('robin', PASSWORD);
    service.faults.set('GET v1/timezones', { status: 401 });
    await client.get('v1/timezones').catch(() => undefined);
    expect([login.isLoggedIn, shown.at(-1), await stored()]).toEqual([false, ['login'], nothing]);
    expect(login.error?.message).toBe(refused);
  });

  it('that happened while the application was closed is told at the start', async () => {
    await (await open()).login.login('robin', PASSWORD);
    service.accounts.changePassword(1001, PASSWORD, 'another');
    const { login } = await open();
    expect([await login.autoLogIn(), login.error?.message, await stored()]).toEqual([false, refused, nothing]);
  });

  it.each(['before', 'during'])(
    'is told at the start also when it is another request that is refused, %s the sign-in',
    async (time) => {
      await (await open()).login.login('robin', PASSWORD);
      service.faults.set('GET v1/timezones', { status: 401 });
      service.faults.set('GET v4/members', { delay: 100 });
      const { login, client, credentials } = await open();
      await credentials.init();
      const signingIn = time === 'during' && login.autoLogIn();
      await client.get('v1/timezones').catch(() => undefined);
      expect([await (signingIn || login.autoLogIn()), login.error?.message]).toEqual([false, refused]);
    },
  );

  it('tells when the device does not forget', async () => {
    const secrets = { ...disk.secrets, remove: () => Promise.reject(new Error('broken')) };
    const { login, client } = await open({ ...disk, secrets });
    await login.login('robin', PASSWORD);
    await expect(login.logout()).rejects.toThrow('still stored');
    expect([login.isLoggedIn, client.authToken]).toEqual([false, null]);
  });

  it('is not undone by an answer that comes late', async () => {
    const { login, credentials } = await open();
    service.faults.set('GET v4/members', { delay: 100 });
    const signingIn = login.login('robin', PASSWORD);
    await vi.waitFor(() => expect(login.status).toBe('pending'));
    void login.logout();
    expect([await signingIn, credentials.memberId, await stored()]).toEqual([false, null, nothing]);
  });

  it('hides everything from the next rider', async () => {
    const { login, settings, members, sync, bus } = await open();
    const ids: unknown[] = [];
    bus.subscribe(MessageTypes.DidLogin, ({ id }) => ids.push([id, members.current?.id]));
    await login.login('robin', PASSWORD);
    await settings.addOrUpdate(MemberSettingKey.GenderCustomText, 'mine alone');
    await members.update({ firstName: 'Bo' });
    await login.logout();
    expect(settings.value(MemberSettingKey.GenderCustomText)).toBeNull();

    await login.login('noor', 'down-the-far-side');
    await settings.reload();
    await sync.syncMember();
    expect(settings.value(MemberSettingKey.GenderCustomText)).toBeNull();
    expect([members.current?.firstName, members.roles.isAdmin, ids]).toEqual([
      'Noor',
      true,
      [
        [1001, 1001],
        [1002, 1002],
      ],
    ]);
    expect(service.accounts.members.get(1002)).toMatchObject({ FirstName: 'Noor', Ftp: 198 });
  });

  it('drops the answers that were still to come', async () => {
    const { login, container } = await open();
    await login.login('robin', PASSWORD);
    service.faults.set('PUT v1/symptomtracking', { delay: 500 });
    const arrivals = vi.spyOn(service.faults, 'take');
    const form = { trackingDate: utcNow(), flow: FlowTypes.light, symptoms: [] };
    const saving = container.get(MenstrualCycleTrackingEditingService).addSymptom(form, { ...form, flow: 0 });
    const outcome = expect(saving).rejects.toThrow('Request failed');
    await expect.poll(() => arrivals.mock.calls).toContainEqual(['PUT', 'v1/symptomtracking']);
    await login.logout();
    await login.login('noor', 'down-the-far-side');
    await outcome;
    expect(await disk.database.readStatement('SELECT id FROM SymptomTracking')).toHaveLength(0);
    expect(service.data.table('SymptomTracking/1001').all()).toHaveLength(1);
  });

  it('leaves the tracked days of a cycle to their rider, and to nobody else', async () => {
    const { login, container } = await open();
    const days = container.get(SymptomTrackingRepository);
    const trackedAs = async (name: string, password: string) => {
      await login.login(name, password);
      return (await days.all()).map(({ id, periodFlowId }) => [id, periodFlowId]);
    };
    await login.login('robin', PASSWORD);
    await days.save({ id: 1, date: utcNow(), periodFlowId: FlowTypes.light, symptoms: [], updated: utcNow() });
    await login.logout();
    expect(await trackedAs('robin', PASSWORD)).toEqual([[1, FlowTypes.light]]);
    expect(await trackedAs('noor', 'down-the-far-side')).toEqual([]);
    // Another rider may have signed in just when the web service had lost its data.
    expect(await trackedAs('robin', PASSWORD)).toEqual([[1, FlowTypes.light]]);
  });
});

it('leaves no secret in readable form: not in the store, the database, a log or a tracked action', async () => {
  vi.stubGlobal('indexedDB', new IDBFactory());
  const printed: unknown[] = [];
  for (const method of ['debug', 'log', 'warn', 'error'] as const) {
    vi.spyOn(console, method).mockImplementation((...values) => void printed.push(...values));
  }
  const device = await openTestDevice(service.apiAddress, { ...disk, secrets: new BrowserSecureStore() });
  await device.login.login('robin', PASSWORD);
  const token = device.client.authToken!;
  await device.members.update({ firstName: 'Bo' });
  service.faults.set('*', { status: 500 });
  await device.login.login('robin', `${PASSWORD}!`);
  vi.restoreAllMocks();

  const tables = await disk.database.readStatement("SELECT name FROM sqlite_master WHERE type = 'table'");
  const rows = await Promise.all(
    tables.map(({ name }) => disk.database.readStatement(`SELECT * FROM [${String(name)}]`)),
  );
  const asText = (value: unknown) =>
    JSON.stringify(value, (_, one) =>
      typeof one === 'bigint' ? String(one) : one instanceof Error ? Object.assign({ text: String(one) }, one) : one,
    );
  const left = [
    asText(rows.map((result) => [...result])),
    asText(printed),
    device.logs.join(),
    asText(device.trackedActions),
    (await readRawEntries()).bytes,
  ];
  expect(left.every((text) => text.length > 50)).toBe(true);
  for (const text of left) {
    expect(text).not.toContain(PASSWORD);
    expect(text).not.toContain(token);
  }
});
