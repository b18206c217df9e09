/*
 * Checks against a test service that a rider can change name, address or password without being
 * signed out. Each test signs in through signIn, makes the change and then reads the device's
 * credentials or its stored member. Faults set on the service, an interceptor and replaced
 * MemberApi calls bring about the refusals and lost answers.
 */
import { noor, robin, serviceForEachTest } from '@testing/service';
import { openTestDevice, restart } from '@testing/testDevice';
import { AxiosError } from 'axios';
import { expect, it, vi } from 'vitest';
import { MemberApi } from '../member/MemberApi';
import { CredentialChanges } from './CredentialChanges';

const { current } = serviceForEachTest();

/**
 * The password is fixed to that of robin, so the name must be one that robin signs in with: the
 * username or the address.
 */
async function signIn(name = 'robin') {
  const device = await openTestDevice(current.service.apiAddress);
  await device.login.login(name, robin.password);
  return { device, changes: device.container.get(CredentialChanges) };
}

// The last two columns are the username and password expected afterwards, gathered in `next`. The
// address row signs in by address, because only then does a new address replace the stored
// username.
it.each<[string, string, (changes: CredentialChanges) => Promise<void>, string, string]>([
  ['name', 'robin', (changes) => changes.saveNewUsername('12345'), '12345', robin.password],
  ['address', robin.member.Email, (changes) => changes.saveNewEmail('r@x.org'), 'r@x.org', robin.password],
  ['password', 'robin', (changes) => changes.saveNewPassword(robin.password, 'down'), 'robin', 'down'],
])('the rider stays signed in with a new %s, also after a restart and offline', async (_, old, change, ...next) => {
  const { device, changes } = await signIn(old);
  await change(changes);
  await device.sync.syncMember();
  expect([device.credentials.username, device.credentials.password]).toEqual(next);
  expect((await restart(device)).login.isLoggedIn).toBe(true);

  // With the service out of reach, this restart has to sign in from what the device has stored.
  current.service.faults.set('*', { disconnects: true });
  const offline = await restart(device);
  expect(offline.login.isLoggedIn).toBe(true);
  expect(offline.online.isOnline).toBe(false);
  offline.network.setConnected(false);
});

it('a request that is refused before the answer to the change arrives signs nobody out', async () => {
  const { device, changes } = await signIn();
  const refused = vi.fn();
  // The interceptor runs before changePassword resolves. The service already has the new password
  // then, while the device still sends the old one.
  device.client.cachedInstance.interceptors.response.use(async (response) => {
    if (response.config.url === 'v1/passwordchange') await device.client.get('v4/members', {}, false).catch(refused);
    return response;
  });
  await changes.saveNewPassword(robin.password, 'down');
  expect(refused).toHaveBeenCalledOnce();
  expect(device.credentials).toMatchObject({ isAuthorized: true, password: 'down' });
});

it('a change holds although its answer is lost', async () => {
  const { device, changes } = await signIn();
  const api = device.container.get(MemberApi);
  const lost = new AxiosError('Network Error', AxiosError.ERR_NETWORK);
  const { changePassword, changeEmail } = api;
  const lose = () => Promise.reject(lost);
  // The real call finishes first, so the service has the change and only the caller sees a
  // failure.
  vi.spyOn(api, 'changePassword').mockImplementationOnce((...sent) => changePassword.apply(api, sent).then(lose));
  await changes.saveNewPassword(robin.password, 'down');
  await device.sync.syncMember();
  expect(device.credentials).toMatchObject({ isAuthorized: true, password: 'down' });

  // Robin signs in by username, so the old credentials still work. The change is recognised by the
  // new address in the synchronised member.
  vi.spyOn(api, 'changeEmail').mockImplementationOnce((sent) => changeEmail.call(api, sent).then(lose));
  await changes.saveNewEmail('r@x.org');
  expect(device.members.current?.email).toBe('r@x.org');

  // Here nothing is sent. The synchronisation succeeds with 'down', which shows that the password
  // is unchanged, so the failure reaches the caller.
  vi.spyOn(api, 'changePassword').mockImplementationOnce(lose);
  await expect(changes.saveNewPassword('down', 'up')).rejects.toThrow('An error has occurred');
  expect(device.credentials).toMatchObject({ isAuthorized: true, password: 'down' });
});

it('a change that is refused says why, and leaves the credentials alone', async () => {
  const { device, changes } = await signIn();
  await expect(changes.saveNewUsername('noor')).rejects.toThrow('That username is already taken.');
  await expect(changes.saveNewEmail(noor.member.Email)).rejects.toThrow('Email is already in use');
  await expect(changes.saveNewPassword('wrong', 'down')).rejects.toThrow('Password could not be changed');
  current.service.faults.set('POST v1/passwordchange', { status: 500 });
  await expect(changes.saveNewPassword(robin.password, 'down')).rejects.toThrow('An error has occurred');
  expect(device.credentials).toMatchObject({ username: 'robin', password: robin.password });
  expect(device.logs.join()).not.toContain(robin.password);
});
