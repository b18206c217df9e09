import { activitiesOf } from '@service/activities/Activity';
import { giveYearOfTraining } from '@service/sample/yearOfTraining';
import { settingsOf } from '@service/settings/settings';
import { robin } from '@testing/service';
import { readFile } from 'node:fs/promises';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, signIn } from './application';
import { openCalendar, untilSynchronised } from './calendar';
import { button } from './player';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

it('a rider looks at a ride, shares it, corrects it, unpairs it and deletes it', { timeout: 120_000 }, async () => {
  const { service } = application;
  giveYearOfTraining(service, robin.member.Id, { rides: 1, plannedActivities: 1, days: 1 });
  const owner = { data: service.data, memberId: robin.member.Id };
  const ridesOnService = () => activitiesOf(owner).all();
  // The calendar would otherwise ask for the ride's survey first.
  const { id: value, updated } = ridesOnService()[0]!;
  settingsOf(owner).set('dismissSurvey', { id: 'dismissSurvey', value, updated });
  const page = await (await application.newDevice('tablet')).open();
  await signIn(page);
  await openCalendar(page);
  await untilSynchronised(page);
  const card = page.getByTestId('workoutRecordCard');
  await card.click();

  const chart = page.getByRole('slider', { name: 'Ride chart' });
  await chart.press('PageUp');
  expect(await chart.getAttribute('aria-valuetext')).toMatch(/^Time 00:05:00, Target \d+%, Power \d+\/\d+, HR \d+/);

  await button(page, 'Share Workout').click();
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, 'Save Picture').click()]);
  const png = await readFile(await download.path());
  expect([png.readUInt32BE(16), png.readUInt32BE(20)]).toEqual([1080, 1350]);

  await button(page, 'Edit Workout').click();
  await page.getByTestId('ftpInput').fill('0');
  await button(page, 'Save').click();
  await page.getByText('FTP must be greater than 0').waitFor();
  await page.getByTestId('ftpInput').fill('300');
  await page.getByTestId('descriptionInput').fill('The fan was off.');
  await button(page, 'Save').click();
  await page.getByTestId('rideDetails').getByText('The fan was off.').waitFor();
  expect(ridesOnService()).toMatchObject([{ ftp: 300, notes: 'The fan was off.' }]);
  await page.keyboard.press('Escape');

  await button(page, 'Change Association').click();
  await page.getByRole('radio', { name: 'Mark as unplanned ride' }).click();
  await page.getByText('No associated ride...').waitFor();

  await button(page, 'Delete Workout').click();
  await page.getByTestId('confirmButton').click();
  await page.getByText('Workout Deleted from Calendar').waitFor();
  await card.waitFor({ state: 'detached' });
  expect(ridesOnService()).toEqual([]);
});
