/*
 * Takes one new account through sign-in, profile, introduction slides and open tasks to a
 * recommended workout, then loads that workout offline. The steps build on each other, so each
 * waits for a text or control that the step before brings up. The saved member is compared in the
 * test service before the network is cut.
 */
import { sam } from '@testing/service';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { Application, completeAccount, enterCredentials, reload, waitUntilKept } from './application';
import { button } from './controls';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
// If the start failed there is no application to stop, and the optional call keeps a second error
// from joining the first.
afterAll(() => application?.stop());

it('leads a new rider from the sign-in to a suggested workout, which loads without a network too', async () => {
  const device = await application.newDevice('phone', { serviceWorkers: 'allow', timezoneId: 'Pacific/Auckland' });
  const page = await device.open();
  await enterCredentials(page, 'sam');
  await button(page, 'Continue').click();
  for (const missing of ['FTP must be', 'Weight must be', 'Please choose your date of birth'])
    await page.getByText(missing).waitFor();
  await completeAccount(page);

  for (const slide of ['Pair Your Devices', 'Ride the Right Workout']) {
    await page.getByRole('heading', { name: slide }).waitFor();
    await button(page, 'Next').click();
  }
  await button(page, 'Finish').click();

  await button(page, 'Browse Plans').click();
  await page.getByText('Individual Training Phases').waitFor();
  await page.goBack();
  // Waiting for the count to fall from 3 to 2 to 1 keeps a click from hitting a list that still
  // shows the task just skipped.
  for (const remaining of ['3 more tasks', '2 more tasks', '1 more task']) {
    await page.getByText(`${remaining} to complete`).waitFor();
    await button(page, /^Skip/).first().click();
  }

  const recommended = page.getByTestId('suggestion').filter({ hasText: 'Recommended' });
  await recommended.waitFor();
  const saved = {
    Ftp: 230,
    FtpSource: 6,
    WeightKg: 68.5,
    DateOfBirth: '1992-03-04T00:00:00.000Z',
    TzdbIdentifier: 'Pacific/Auckland',
    IsOnboardingComplete: true,
  };
  await vi.waitFor(() => expect(application.service.accounts.members.get(sam.member.Id)).toMatchObject(saved), 60_000);

  await waitUntilKept(page);
  await device.context.setOffline(true);
  await reload(page);
  await recommended.getByRole('button').click();
  await button(page, 'Load Workout').click();
  await page.getByTestId('workoutPlayer').waitFor();
});
