/*
 * Follows a new rider from pairing a device to a finished ride on the service. On the way it
 * reloads the page in the middle of the workout, and checks that resuming loses nothing that had
 * already been written. Turbo mode and a seek then shorten the rest of the ride.
 */
import { robin } from '@testing/service';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Application, reload, signIn } from './application';
import { button, openSection } from './controls';
import { closePanel } from './devices';
import { eventually } from './eventually';
import { chooseFromWorkoutMenu, finishTour, loadWorkout } from './player';
import { ridesOnService, secondsRidden, secondsWritten, watchFileWrites } from './rides';

const RIDGE_WALK = 20402;

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterAll(() => application?.stop());

test('the first ride goes as the README describes it', async () => {
  const device = await application.newDevice('phone');
  await watchFileWrites(device.context);
  const page = await device.open();
  await signIn(page);
  await openSection(page, 'Devices');
  await page.getByText('0 Found').dblclick();
  await button(page, 'Add Device').click();
  await page.getByRole('switch').first().click();
  await closePanel(page);
  await button(page, 'Pair Device').click();

  await loadWorkout(page, 'Ridge Walk');
  await finishTour(page);
  await eventually(() => secondsRidden(page)).toBeGreaterThan(3);
  // Registered before the reload, because a dialog raised by it would otherwise have no one to
  // accept it.
  page.once('dialog', (dialog) => void dialog.accept());
  // A lower bound: what is written by now must survive, and more may be written before the page
  // goes.
  const reloadedAt = await secondsWritten(page);
  await reload(page);
  await button(page, 'Resume').click();
  expect(await secondsRidden(page)).toBeGreaterThanOrEqual(reloadedAt);

  await chooseFromWorkoutMenu(page, 'Toggle Turbo Mode');
  await eventually(() => secondsRidden(page)).toBeGreaterThan(60);
  await button(page, 'pause workout').click();
  const line = page.getByTestId('seekCursor');
  const { width, height } = (await line.boundingBox())!;
  // The middle of the line lies far beyond the minute ridden, so the seconds must pass 1000.
  await line.click({ position: { x: width / 2, y: height / 2 } });
  await eventually(() => secondsRidden(page)).toBeGreaterThan(1000);
  await button(page, 'End Workout').click();
  await button(page, 'Save & Close').click();
  // Polled because the ride may arrive after the panel closes. A duplicate upload would fail the
  // length of one.
  await eventually(() => ridesOnService(application, robin, RIDGE_WALK)).toHaveLength(1);
});
