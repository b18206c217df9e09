/*
 * Runs the login view model against a service started for the tests and checks what the rider
 * would read. The tests share that service, while `openScreen` gives each one a new device and
 * disk. Faults are set on the service before the login and cleared afterwards, so that the next
 * case starts without them.
 */
import type { Fault } from '@service/server/Faults';
import { type RunningService, startService } from '@service/startService';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { LoginViewModel } from './LoginViewModel';

let service: RunningService;
beforeAll(async () => {
  // Port 0 lets the operating system choose a free port.
  service = await startService({ port: 0 });
});
afterAll(() => service.stop());

async function openScreen(fault: Fault = {}) {
  const device = await openTestDevice(service.apiAddress, await newTestDisk());
  // A short limit of 300 ms, so that the case of a hanging server ends quickly in a time-out.
  if (fault.hangs) device.client.uncachedInstance.defaults.timeout = 300;
  const screen = device.container.build(LoginViewModel);
  screen.updateUsername('robin');
  screen.updatePassword('up-the-long-hill');
  return { ...device, screen };
}

it.each<[string, Fault]>([
  ['The username or password you entered is incorrect. Please try again.', { status: 401 }],
  [
    'Trouble connecting to Velantor. Check your network. Click here to email support for assistance.',
    { disconnects: true },
  ],
  ['Unexpected Error', { status: 500 }],
  ['Something went wrong, please try again.', { status: 403 }],
  ['Velantor is not answering. Please try again in a moment.', { status: 503 }],
  ['Velantor is not answering. Please try again in a moment.', { hangs: true }],
])('says "%s"', async (text, fault) => {
  service.faults.set('GET v4/members', fault);
  const { screen, shown } = await openScreen(fault);
  // Not awaited yet: the next line checks the state during the attempt.
  const signingIn = screen.login();
  expect([screen.loginButtonText, screen.canLogIn, screen.errorMessage]).toEqual(['Logging In', false, '']);
  await signingIn;
  expect([screen.loginButtonText, screen.canLogIn, screen.errorMessage, shown]).toEqual(['Log In', true, text, []]);
  service.faults.clear();
});

it('leads on once the rider is signed in', async () => {
  const { screen, shown } = await openScreen();
  // The trailing blank must not prevent the login.
  screen.updateUsername('robin ');
  await screen.login();
  expect([screen.errorMessage, shown]).toEqual(['', [['onboarding']]]);
  screen.updatePassword('');
  expect(screen.canLogIn).toBe(false);
});
