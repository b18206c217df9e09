/*
 * Accepts a detected FTP on a calendar that already holds a ramp test, after a first detection
 * request that fails. The page must report that the test was replaced, and the service must hold
 * both the new value and where it came from. Each test gets an application of its own, because the
 * rides prepared for detection change its data.
 */
import { FitnessThresholdSource as Source } from '@app/core/enumerations';
import { planRampTest, trainForDetection } from '@testing/detections';
import { robin } from '@testing/service';
import { afterEach, beforeEach, test } from 'vitest';
import { Application, signIn } from './application';
import { openCalendar } from './calendar';
import { button } from './controls';
import { eventually } from './eventually';

let application: Application;
beforeEach(async () => {
  application = await Application.start();
  await trainForDetection(application.service);
});
// Stops the application even when putting the devices away fails.
afterEach(() => application.putDevicesAway().finally(() => application.stop()));

const onService = () => application.service.accounts.members.get(robin.member.Id);

test('a detected FTP takes the place of a planned test', async () => {
  planRampTest(application.service, 'test', 1);
  // Refuses the first request only, which is why `Try Again` is pressed below.
  application.service.faults.set('v1/kestrel/detection', { status: 500, times: 1 });
  const page = await (await application.newDevice('tablet')).open();
  // Nobody has answered the surveys of these rides, so the calendar may ask for them at any moment.
  await page.addLocatorHandler(page.getByText('Missed Survey'), () => button(page, 'Skip').click());
  await signIn(page);
  await openCalendar(page);
  await button(page, 'Kestrel Detection').click();
  await button(page, 'Try Again').click();
  await button(page, 'Accept FTP (260)').click();
  await page.getByText('We have replaced your Ramp Test').waitFor();
  await button(page, 'Finish').click();
  await button(page, 'Kestrel Detection').waitFor({ state: 'detached' });
  await eventually(onService).toMatchObject({ Ftp: 260, FtpSource: Source.AcceptedAiDetection });
});
