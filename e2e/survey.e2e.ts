import { FitnessThresholdSource } from '@app/core/enumerations';
import { plannedActivitiesOf } from '@service/calendar/PlannedActivity';
import { ownerOn, planAhead, uploadRide, daysAgo } from '@testing/detections';
import { robin } from '@testing/service';
import { SHORT_WORKOUT, shortenWorkout } from '@testing/shortWorkout';
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Application, type Device, type Screen, signIn } from './application';
import { openCalendar } from './calendar';
import { button } from './controls';
import { closePanel, openDevices, pairTestDevice } from './devices';
import { eventually } from './eventually';
import { reach } from './keyboard';
import { chooseFromWorkoutMenu, finishTour, leaveSurvey, loadWorkout } from './player';
import { secondsRidden } from './rides';

let application: Application;
beforeAll(shortenWorkout);
beforeEach(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway().finally(() => application.stop()));

const NEXT_WORKOUT = { id: 20103, name: 'Flat Horizon' };

/** The short course comes with the first synchronisation, which ends with the survey's tables. */
async function signInAndPair(
  screen: Screen,
  username: string,
  open = (device: Device) => device.open(),
): Promise<Page> {
  const page = await open(await application.newDevice(screen));
  const requests = vi.spyOn(application.service.faults, 'take').mockClear();
  await signIn(page, username);
  const hasAsked = () => requests.mock.calls.some(([, resource]) => resource === 'v1/surveyresponses');
  await expect.poll(hasAsked, { timeout: 180_000 }).toBe(true);
  await openDevices(page);
  await pairTestDevice(page, 'Trainer');
  return page;
}

/** Opens the application in a browser whose text is twice as large as usual. */
async function openWithLargeText({ context, address }: Device): Promise<Page> {
  const page = await context.newPage();
  const debugging = await context.newCDPSession(page);
  await debugging.send('Page.setFontSizes', { fontSizes: { standard: 32, fixed: 26 } });
  await page.goto(address);
  return page;
}

/** On the devices screen. */
async function editTrainer(page: Page, edit: () => Promise<void>): Promise<void> {
  await page.getByTestId('devicesFoundLabel').dblclick();
  await page.getByTestId('deviceCardSimTrainer').click();
  await edit();
  await button(page, 'Update Device').click();
  await closePanel(page);
}

async function rideToTheEnd(page: Page): Promise<void> {
  await finishTour(page);
  await chooseFromWorkoutMenu(page, 'Toggle Turbo Mode');
}

async function answer(page: Page, option: string): Promise<void> {
  await page.getByRole('radio', { name: option, exact: true }).click();
  await button(page, 'Submit').click();
}

test('a rider passes a planned workout, sees the level rise, and finds the ride in its place', async () => {
  // A workout that is ridden early moves to the day of the ride, so midnight cannot come between the two.
  planAhead(application.service, SHORT_WORKOUT.id, 'planned', 2);
  const page = await signInAndPair('phone', 'robin');
  await openCalendar(page);
  const plan = page.getByTestId('plannedActivityCard');
  await plan.click();
  await button(page, 'Load Workout').click();
  await rideToTheEnd(page);

  await page.getByText('How did this effort feel?').waitFor();
  await answer(page, 'Hard');
  await page.getByText('Your Rungmarks Increased!').waitFor();
  expect(await page.getByTestId('mainLevel').innerText()).toMatch(/^3\.0\s.*\sVO2 Max \(\+2\)$/);
  await leaveSurvey(page);

  await button(page, 'Survey: Hard').waitFor();
  await button(page, 'Change Association').waitFor();
  await page.keyboard.press('Escape');
  await page.getByTestId('rideDetails').waitFor({ state: 'detached' });
  await page.getByTestId('workoutRecordCard').getByText('+ 2.0').waitFor();
  await plan.or(page.getByTestId('largeWorkoutCard')).waitFor({ state: 'detached' });
  await eventually(
    () => plannedActivitiesOf(ownerOn(application.service)).get('planned')?.workoutRecordId,
  ).toBeTruthy();
});

test('a rider whose trainer falls short is asked why, and gains nothing', async () => {
  const page = await signInAndPair('tablet', 'noor');
  await editTrainer(page, async () => {
    await page.getByTestId('classificationPicker').click();
    await page.getByRole('radio', { name: 'Fail' }).click();
  });
  await loadWorkout(page, SHORT_WORKOUT.name);
  await rideToTheEnd(page);

  // This rider has early access to the newer surveys, which first ask how the ride felt.
  await page.getByText('How did this effort feel?').waitFor();
  await page.getByRole('radio', { name: /^Hard,/ }).click();
  await page.getByText('Nice job on pushing through!').waitFor();
  await answer(page, 'Intensity');
  await page.getByText('Your Rungmarks Are Up-to-Date').waitFor();
  expect(await page.getByTestId('mainLevel').innerText()).toMatch(/^1\.0\s.*\sVO2 Max \(±0\)$/);
  await leaveSurvey(page);
  await button(page, 'Survey: Too Intense').waitFor();
});

test('a ramp test ends in a new FTP, which lowers the levels and sets the next workout', async () => {
  // This ride gives the rider a level to lose, and is too old for its survey to be missed.
  await uploadRide(application.service, { DateTime: daysAgo(5) });
  const page = await signInAndPair('tablet', 'robin');
  await editTrainer(page, async () => {
    await page.getByText('Static', { exact: true }).click();
    await page.getByRole('textbox', { name: 'Power', exact: true }).fill('400');
  });
  await loadWorkout(page, 'Ramp Test');
  // The test trainer's rider is pedalling, which answers the intro and begins the test.
  await rideToTheEnd(page);
  // A test counts from the end of its first step.
  await expect.poll(() => secondsRidden(page), { timeout: 180_000 }).toBeGreaterThan(360);
  await button(page, 'pause workout').click();
  for (const name of ['End Test', 'Accept FTP (300)', 'End Test']) await button(page, name).click();

  await button(page, 'Close').click();
  await button(page, 'See My New Levels').click();
  await page.getByText('Your New Rungmarks').waitFor();
  await button(page, 'Got It!').click();
  await page.getByTestId('rideDetails').waitFor();
  await eventually(() => application.service.accounts.members.get(robin.member.Id)).toMatchObject({
    Ftp: 300,
    FtpSource: FitnessThresholdSource.AcceptedRampTestResult,
  });

  await page.keyboard.press('Escape');
  await loadWorkout(page, SHORT_WORKOUT.name);
  await page.getByTestId('targetStat').getByText('330').waitFor();
});

test('with text at 200 %, a rider rides, answers the survey and plans a workout by keys alone', async () => {
  const page = await signInAndPair('phone', 'robin', openWithLargeText);
  const press = async (control: string | Locator, way?: 'ArrowDown' | 'Shift+Tab') => {
    await reach(page, typeof control === 'string' ? button(page, control) : control, way);
    await page.keyboard.press('Enter');
  };
  const choice = (name: string) => page.getByRole('radio', { name, exact: true });
  const openWorkout = async (name: string) => {
    // Tab alone would lead on through the endless calendar.
    await press('Open menu', 'Shift+Tab');
    await press(page.getByRole('navigation').getByRole('link', { name: 'Workouts', exact: true }));
    await reach(page, page.getByRole('searchbox'));
    await page.keyboard.type(name);
    await press(page.getByTestId('workoutCard').filter({ hasText: name }));
  };

  await openWorkout(SHORT_WORKOUT.name);
  for (const name of ['Load Workout', 'Show Me', 'Next', 'Got it', 'Elevated Motivation', 'Workout Menu'])
    await press(name);
  await press(page.getByRole('menuitem', { name: 'Toggle Turbo Mode' }), 'ArrowDown');
  await reach(page, choice('Easy'));
  await press(choice('Hard'), 'ArrowDown');
  await press('Submit');
  await press('Next');
  await page.getByTestId('rideDetails').waitFor();
  await page.keyboard.press('Escape');

  await openWorkout(NEXT_WORKOUT.name);
  await press('Schedule');
  await press('Add to Calendar');
  const planned = () => plannedActivitiesOf(ownerOn(application.service)).all();
  await eventually(() => planned().map(({ workoutId }) => workoutId)).toContain(NEXT_WORKOUT.id);
});
