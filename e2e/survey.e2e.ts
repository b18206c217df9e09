/*
 * Takes two riders through a whole ride and the survey after it, one who passes and one whose
 * trainer falls short. Each journey signs in, loads the short workout, rides it to the end,
 * answers, and then checks the level shown and what the ride remembers of the answer. The workout
 * must be shortened before the first application starts, and each test has an application of its
 * own, so that levels and plans do not carry over.
 */
import { plannedActivitiesOf } from '@service/tables/PlannedActivity';
import { ownerOn, planAhead } from '@testing/detections';
import { SHORT_WORKOUT, shortenWorkout } from '@testing/shortWorkout';
import type { Page } from 'playwright-core';
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { Application } from './application';
import { openCalendar } from './calendar';
import { button } from './controls';
import { editTrainer } from './devices';
import { eventually } from './eventually';
import { leaveSurvey, loadWorkout } from './player';
import { rideToTheEnd, signInAndPair } from './shortRides';

let application: Application;
beforeAll(shortenWorkout);
beforeEach(async () => void (application = await Application.start()));
// The application stops even when putting the devices away fails, and that failure is still
// reported.
afterEach(() => application.putDevicesAway().finally(() => application.stop()));

async function answer(page: Page, option: string): Promise<void> {
  // Without the exact match, an option that merely contains the wanted word would match too.
  await page.getByRole('radio', { name: option, exact: true }).click();
  await button(page, 'Submit').click();
}

test('a rider passes a planned workout, sees the level rise, and finds the ride in its place', async () => {
  // A workout that is ridden early moves to the day of the ride, so midnight cannot come between the two.
  planAhead(application.service, SHORT_WORKOUT.id, 'planned', 2);
  const page = await signInAndPair(application, 'phone', 'robin');
  await openCalendar(page);
  const plan = page.getByTestId('plannedActivityCard');
  await plan.click();
  await button(page, 'Load Workout').click();
  await rideToTheEnd(page);

  await page.getByText('How did this effort feel?').waitFor();
  await answer(page, 'Hard');
  await page.getByText('Your Rungmarks Increased!').waitFor();
  // The level starts at 1.0, as the other journey shows, so a gain of 2 must read 3.0.
  expect(await page.getByTestId('mainLevel').innerText()).toMatch(/^3\.0\s.*\sVO2 Max \(\+2\)$/);
  await leaveSurvey(page);

  await button(page, 'Survey: Hard').waitFor();
  await button(page, 'Change Association').waitFor();
  await page.keyboard.press('Escape');
  await page.getByTestId('rideDetails').waitFor({ state: 'detached' });
  await page.getByTestId('workoutRecordCard').getByText('+ 2.0').waitFor();
  // The locator stands for either card, so the wait ends only when neither is left on the day.
  await plan.or(page.getByTestId('largeWorkoutCard')).waitFor({ state: 'detached' });
  // The page can show the result before the service holds it, so its table is polled. A plan
  // without a record gives no id, and the polling goes on.
  await eventually(
    () => plannedActivitiesOf(ownerOn(application.service)).get('planned')?.workoutRecordId,
  ).toBeTruthy();
});

test('a rider whose trainer falls short is asked why, and gains nothing', async () => {
  const page = await signInAndPair(application, 'tablet', 'noor');
  await editTrainer(page, async () => {
    await page.getByTestId('classificationPicker').click();
    await page.getByRole('radio', { name: 'Fail' }).click();
  });
  await loadWorkout(page, SHORT_WORKOUT.name);
  await rideToTheEnd(page);

  // This rider has early access to the newer surveys, which first ask how the ride felt.
  await page.getByText('How did this effort feel?').waitFor();
  // This option's name goes on after the comma, so only its beginning is matched. Choosing it is
  // enough to move on, without Submit.
  await page.getByRole('radio', { name: /^Hard,/ }).click();
  await page.getByText('Nice job on pushing through!').waitFor();
  await answer(page, 'Intensity');
  await page.getByText('Your Rungmarks Are Up-to-Date').waitFor();
  expect(await page.getByTestId('mainLevel').innerText()).toMatch(/^1\.0\s.*\sVO2 Max \(±0\)$/);
  await leaveSurvey(page);
  await button(page, 'Survey: Too Intense').waitFor();
});
