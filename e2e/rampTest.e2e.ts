import { FitnessThresholdSource } from '@app/core/enumerations';
import { uploadRide, daysAgo } from '@testing/detections';
import { robin } from '@testing/service';
import { SHORT_WORKOUT, shortenWorkout } from '@testing/shortWorkout';
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { Application } from './application';
import { button } from './controls';
import { editTrainer } from './devices';
import { eventually } from './eventually';
import { loadWorkout } from './player';
import { secondsRidden } from './rides';
import { rideToTheEnd, signInAndPair } from './shortRides';

let application: Application;
beforeAll(shortenWorkout);
beforeEach(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway().finally(() => application.stop()));

test('a ramp test ends in a new FTP, which lowers the levels and sets the next workout', async () => {
  // This ride gives the rider a level to lose, and is too old for its survey to be missed.
  await uploadRide(application.service, { DateTime: daysAgo(5) });
  const page = await signInAndPair(application, 'tablet', 'robin');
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
