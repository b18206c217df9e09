/*
 * Takes one rider through the account section and compares what the page shows with what the
 * service has stored. The steps build on each other: the reloads come after the password was
 * changed, so they show that the rider stays signed in. `application.service` is at hand in the
 * test itself, so `stored` reads the member directly.
 */
import { noor } from '@testing/service';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Application, reload, signIn } from './application';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterAll(() => application?.stop());

it('a rider edits the account, stays signed in through a new password, name and address, and disconnects a service', async () => {
  // It is a function so that each check sees the member as it is at that moment.
  const stored = () => application.service.accounts.members.get(noor.member.Id);
  const device = await application.newDevice('tablet');
  const page = await device.open();
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();
  const choose = async (entry: string) => {
    await press('Open menu');
    await page.getByRole('navigation').getByText(entry, { exact: true }).click();
  };
  await signIn(page, 'noor');
  await choose('Account');

  await page.getByTestId('ftpInput').fill('9999');
  await page.keyboard.press('Tab');
  await page.getByText('FTP must be between 1 - 1000').waitFor();
  // A value out of range must be refused at once, without the question that a valid change raises.
  expect(await page.getByText('Manually Change FTP?').count()).toBe(0);
  // Leaving the field by Tab or by Back must both raise the question, and Escape must bring the
  // old value back.
  for (const leave of [() => page.keyboard.press('Tab'), () => page.goBack()]) {
    await page.getByTestId('ftpInput').fill('333');
    await leave();
    await page.getByText('Manually Change FTP?').waitFor();
    await page.keyboard.press('Escape');
    await page.getByText('Manually Change FTP?').waitFor({ state: 'detached' });
    expect(await page.getByTestId('ftpInput').inputValue()).toBe(String(noor.member.Ftp));
  }
  await page.getByTestId('firstNameInput').fill('Nora');
  await page.keyboard.press('Tab');
  // The name is saved, while the 333 that was declined twice must not travel along with it.
  await vi.waitFor(() => expect(stored()).toMatchObject({ FirstName: 'Nora', Ftp: noor.member.Ftp }), 60_000);

  await press('Password');
  // With `:focus` in the selector, this also requires that the dialog puts the focus into its
  // first field.
  await page.locator('[data-testid=currentPasswordInput]:focus').fill(noor.password);
  await page.getByTestId('newPasswordInput').fill('downhill');
  await page.getByTestId('confirmNewPasswordInput').fill('downhill');
  await press('Update');
  await page.getByRole('dialog').getByText('Saved').waitFor();

  // The second round reloads after the username has changed, so it tests the session under the new
  // name. A username of digits must stay text: the number 2024 would not match '2024'.
  for (const [field, value] of Object.entries({ Username: '2024', Email: 'nora@velantor.example' })) {
    await reload(page);
    await choose('Account');
    await press(new RegExp(`^${field}:`));
    await page.getByTestId(`new${field}Input`).fill(value);
    await press('Update');
    await page.getByRole('dialog').getByText('Saved').waitFor();
    expect(stored()).toMatchObject({ [field]: value });
  }

  await page.keyboard.press('Escape');
  await page.getByTestId('newEmailInput').waitFor({ state: 'detached' });
  await choose('Activity Sync');
  await press(/^Strava.*Connected$/);
  await press('Disconnect');
  await page.getByTestId('confirmButton').click();
  await page.getByText('Manage Settings').waitFor();
  // Only the service that was disconnected may go, and the other stays.
  expect(stored()?.ConnectedProviders).toEqual(['Dropbox']);
  expect(device.complaints).toEqual([]);
});
