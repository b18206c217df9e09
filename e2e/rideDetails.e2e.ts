/*
 * Plays two riders' dealings with a recorded ride through a real page, against the service that
 * the shared `application` holds. Each test puts its ride into the service before a device opens,
 * so the synchronisation after signing in brings it to the calendar. From there the steps build on
 * one another: each starts from the screen that the one before has left. What the screen claims is
 * then compared with the service, so a change that never got beyond the device fails the test.
 */
import { workoutCatalogue } from '@service/catalogue/workouts';
import { Diary } from '@service/sample/Diary';
import { giveYearOfTraining } from '@service/sample/yearOfTraining';
import { activitiesOf } from '@service/tables/Activity';
import { noor, robin } from '@testing/service';
import { readFile } from 'node:fs/promises';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, signIn } from './application';
import { openCalendar, untilSynchronised } from './calendar';
import { button } from './controls';
import { eventually } from './eventually';
import { chooseFromWorkoutMenu } from './player';
import { ridesOnService, secondsRidden } from './rides';

/**
 * One application serves both tests, and the devices are put away after each. If the start fails,
 * this stays undefined, hence the `?.` when it is stopped.
 */
let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

it('a rider reads, rates, shares, corrects, unmatches, matches and deletes a ride', async () => {
  const { service } = application;
  // The seeding yields one ride and one planned activity. Later steps rely on that: the card and
  // the radio button are found without saying which one is meant.
  giveYearOfTraining(service, robin.member.Id, { rides: 1, plannedActivities: 1, days: 1 });
  const owner = { data: service.data, memberId: robin.member.Id };
  // Within this test it hides the imported function of the same name. It reads the table itself on
  // each call, so it can be polled.
  const ridesOnService = () => activitiesOf(owner).all();
  // The rider has skipped most of the workout.
  const [ride] = ridesOnService();
  // 420 seconds are 7 minutes, which is the 00:07:00 that the share dialog must show further down.
  activitiesOf(owner).set(ride!.id, { ...ride!, activeDuration: 420 });
  const page = await (await application.newDevice('tablet')).open();
  await signIn(page);
  await openCalendar(page);
  await untilSynchronised(page);
  const card = page.getByTestId('workoutRecordCard');
  await card.click();

  const chart = page.getByRole('slider', { name: 'Ride chart' });
  // One press of PageUp leads to 00:05:00, which is 300 seconds and so still within the 420 that
  // were ridden.
  await chart.press('PageUp');
  expect(await chart.getAttribute('aria-valuetext')).toMatch(/^Time 00:05:00, Target \d+%, Power \d+\/\d+, HR \d+/);

  await button(page, /^Survey: /).click();
  await page.getByRole('radio', { name: 'All Out', exact: true }).click();
  await button(page, 'Save').click();
  await button(page, 'Survey: All Out').waitFor();

  await button(page, 'Share Workout').click();
  await page.getByRole('dialog', { name: 'Share Ride' }).getByText('00:07:00').waitFor();
  // The wait for the download starts before the click, since an event that fires before anyone
  // listens would be missed.
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, 'Save Picture').click()]);
  const png = await readFile(await download.path());
  // A PNG starts with 8 bytes of signature, then 4 of length and 4 of chunk type. The width
  // follows at byte 16 and the height at byte 20, both big-endian.
  expect([png.readUInt32BE(16), png.readUInt32BE(20)]).toEqual([1080, 1350]);

  await button(page, 'Edit Workout').click();
  // A refused value must leave the form open, as the next lines correct it in the same field.
  await page.getByTestId('ftpInput').fill('0');
  await button(page, 'Save').click();
  await page.getByText('FTP must be greater than 0').waitFor();
  await page.getByTestId('ftpInput').fill('300');
  await page.getByTestId('descriptionInput').fill('The fan was off.');
  await button(page, 'Save').click();
  await page.getByTestId('rideDetails').getByText('The fan was off.').waitFor();
  // The service is read once, without polling, so the row has to be changed by the time the
  // details show the note. The array also demands that there is still exactly one ride.
  expect(ridesOnService()).toMatchObject([{ ftp: 300, notes: 'The fan was off.' }]);
  // Until the form has been answered, it would ask whether to discard the changes.
  await page.getByTestId('savedMessage').waitFor();
  await page.keyboard.press('Escape');

  await button(page, 'Change Association').click();
  await page.getByRole('radio', { name: 'Mark as unplanned ride' }).click();
  await button(page, 'Match').click();
  // A click needs exactly one match, so this passes only if the single planned activity is all
  // that is offered.
  await page.getByRole('radio').click();
  await button(page, 'Change Association').waitFor();

  await button(page, 'Delete Workout').click();
  await page.getByTestId('confirmButton').click();
  await page.getByText('Workout Deleted from Calendar').waitFor();
  await card.waitFor({ state: 'detached' });
  // The card's disappearance says nothing about the service, so its table is polled until the row
  // is gone as well.
  await eventually(ridesOnService).toEqual([]);
});

it('a rider resumes a ride where it was cut short, and keeps it when they discard what they have added', async () => {
  const owner = { data: application.service.data, memberId: noor.member.Id };
  const diary = new Diary(owner, noor.member);
  const workout = workoutCatalogue().workouts.get(20402)!;
  // The ride stops at second 600, and the player must start from that same number after resuming.
  diary.rideIndoors(diary.timeOf(-1, 18), workout, { until: 600 });
  const page = await (await application.newDevice('phone')).open();
  await signIn(page, 'noor');
  await openCalendar(page);
  await untilSynchronised(page);

  await page.getByTestId('workoutRecordCard').click();
  await button(page, 'Workout Tools').click();
  await page.getByRole('menuitem', { name: 'Resume Ride' }).click();
  expect(await secondsRidden(page)).toBe(600);

  await chooseFromWorkoutMenu(page, 'End Workout');
  await button(page, 'Discard & Close').click();
  // Discarding is asked about a second time, and the question has to say that the earlier part is
  // kept.
  await page.getByText('What you saved before stays.').waitFor();
  await button(page, 'Discard').click();
  await page.getByTestId('workoutRecordCard').waitFor();
  await untilSynchronised(page);
  // One ride means that the old one was not deleted and that resuming did not leave a second one
  // beside it.
  expect(await ridesOnService(application, noor, workout.id)).toHaveLength(1);
});
