/*
 * Follows one rider through the activity panel, from the calendar to the details and back. The
 * activities are written straight into the service's data before the page opens, so they arrive
 * with the sign-in. The run is read, edited, matched with a plan and deleted, and the swim is
 * opened and rated, with single failures of the service placed in between. Results are checked on
 * the page and, after the first edit, in the service's tables as well.
 */
import { ActivityType } from '@app/core/enumerations';
import { Diary } from '@service/sample/Diary';
import { activitiesOf } from '@service/tables/Activity';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, signIn } from './application';
import { openCalendar } from './calendar';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
// Also fails the test if a page logged an unexpected warning or error.
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

it('a rider reads, edits, matches and deletes a run, and opens and rates a swim after a failure', async () => {
  const { data, accounts, faults } = application.service;
  // The Id of the rider whom signIn uses by default.
  const owner = { data, memberId: 1001 };
  const diary = new Diary(owner, accounts.members.get(owner.memberId)!);
  const run = diary.run(diary.timeOf(0, 1), 'Morning run', 2);
  const swim = diary.swim(diary.timeOf(0, 2), 'Early swim', [100, 200]);
  diary.plan(0, { type: ActivityType.Running, name: 'Easy jog', duration: 1800 });

  const page = await (await application.newDevice('phone')).open();
  // Takes the last match, since a button of the same name may also exist beneath the open panel.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const card = (name: string) => page.getByTestId('activityCard').filter({ hasText: name });
  // Polls, because the figures change as the recording loads or an edit is applied.
  const stat = (label: string) =>
    expect.poll(() => page.getByTestId(`stat:${label}`).textContent(), { timeout: 60_000 });
  await signIn(page);
  await openCalendar(page);

  await card('Morning run').click();
  await page.getByRole('dialog', { name: 'Morning run' }).waitFor();
  await stat('Distance').toBe('2 km');
  const chart = page.getByRole('slider', { name: 'Activity chart' });
  // Moves the slider to the end of the run, where the distance read out has to be the full 2.00
  // km.
  await chart.press('End');
  expect(await chart.getAttribute('aria-valuetext')).toMatch(
    /Pace \d:\d\d \/km, HR \d+, Cadence 1\d\d spm.* 2\.00 km$/,
  );

  await press('Edit Activity');
  await page.getByTestId('nameInput').fill('Round the lake');
  await page.getByTestId('tssInput').fill('77');
  await press('Save');
  await page.getByText('Saved').waitFor();
  await page.keyboard.press('Escape');
  await stat('TSS').toBe('77');
  expect(activitiesOf(owner).get(run.id)).toMatchObject({ tss: 77, outsideInfo: { workoutName: 'Round the lake' } });

  await press('Match');
  await page.getByRole('dialog').last().getByText('Easy jog').click();
  // The planned 1800 seconds, shown as half an hour.
  await page.getByTestId('association').getByText('00:30:00').waitFor();

  // Fails one request only: the first pass of the loop meets the error banner, and the second
  // deletes the run.
  faults.set(`DELETE v1/activities/${run.id}`, { status: 500, times: 1 });
  for (const banner of ['An error occurred while deleting', 'Running Activity Deleted from Calendar']) {
    await press('Delete Activity');
    await page.getByTestId('confirmButton').click();
    await page.getByText(banner).waitFor();
  }
  // With the run gone, the plan it was matched with stands in the calendar as a card of its own
  // again.
  await page.getByTestId('plannedActivityCard').filter({ hasText: 'Easy jog' }).waitFor();
  expect(await card('Round the lake').count()).toBe(0);
  // The card that opened the panel is gone, so the keyboard goes on from the list around it.
  await page.getByRole('region', { name: 'Calendar' }).and(page.locator(':focus')).waitFor();

  faults.set(`GET v1/activities/${swim.id}`, { status: 500, times: 1 });
  await card('Early swim').click();
  await page.getByText('The recording could not be loaded').waitFor();
  // The duration is known even though the recording failed to load.
  await stat('Duration').not.toBe('00:00:00');
  await press('Try Again');
  // The two parts of 100 and 200 together, available only after the second attempt.
  await stat('Distance').toBe('300 meters');

  await press('Edit Activity');
  await page.getByTestId('tssInput').fill('33');
  await press('Save');
  await stat('TSS').toBe('33');
});
