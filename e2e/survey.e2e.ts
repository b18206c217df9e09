import { SHORT_WORKOUT, shortenWorkout } from '@testing/shortWorkout';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { Application, type Screen, signIn } from './application';
import { button } from './controls';
import { closePanel, openDevices, pairTestDevice } from './devices';
import { chooseFromWorkoutMenu, finishTour, leaveSurvey, loadWorkout } from './player';

let application: Application;
beforeAll(async () => {
  shortenWorkout();
  application = await Application.start();
});
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

const LONG = { timeout: 120_000 };

/** The short course comes with the first synchronisation, which ends with the survey's tables. */
async function signInAndPair(screen: Screen, username: string): Promise<Page> {
  const page = await (await application.newDevice(screen)).open();
  const requests = vi.spyOn(application.service.faults, 'take').mockClear();
  await signIn(page, username);
  await expect.poll(() => requests.mock.calls, { timeout: 60_000 }).toContainEqual(['GET', 'v1/surveyresponses']);
  await openDevices(page);
  await pairTestDevice(page, 'Trainer');
  return page;
}

async function rideToTheEnd(page: Page): Promise<void> {
  await loadWorkout(page, SHORT_WORKOUT.name);
  await finishTour(page);
  await chooseFromWorkoutMenu(page, 'Toggle Turbo Mode');
}

async function answer(page: Page, option: string): Promise<void> {
  await page.getByRole('radio', { name: option, exact: true }).click();
  await button(page, 'Submit').click();
}

test('a rider who passes says how it felt, and sees the level rise', LONG, async () => {
  const page = await signInAndPair('phone', 'robin');
  await rideToTheEnd(page);

  await page.getByText('How did this effort feel?').waitFor();
  await answer(page, 'Hard');
  await page.getByText('Your Rungmarks Increased!').waitFor();
  expect(await page.getByTestId('mainLevel').innerText()).toMatch(/^3\.0\s.*\sVO2 Max \(\+2\)$/);
  await leaveSurvey(page);
});

test('a rider whose trainer falls short is asked why, and gains nothing', LONG, async () => {
  const page = await signInAndPair('tablet', 'noor');
  await page.getByTestId('devicesFoundLabel').dblclick();
  await page.getByTestId('deviceCardSimTrainer').click();
  await page.getByTestId('classificationPicker').click();
  await page.getByRole('radio', { name: 'Fail' }).click();
  await button(page, 'Update Device').click();
  await closePanel(page);
  await rideToTheEnd(page);

  await page.getByText('Nice job on pushing through!').waitFor();
  await answer(page, 'Intensity');
  await page.getByText('Your Rungmarks Are Up-to-Date').waitFor();
  expect(await page.getByTestId('mainLevel').innerText()).toMatch(/^1\.0\s.*\sVO2 Max \(±0\)$/);
  await leaveSurvey(page);
});
