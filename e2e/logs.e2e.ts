/*
 * Checks what the logs hold and how they leave the device: through a reload, as a download for
 * support, and as an upload after sign-in. The texts are read from copies of the device's files,
 * from the downloaded zip or from the test service. The tests share one application, so a fault
 * set in the service has to be cleared before the next test signs in.
 */
import { readApplicationLog } from '@service/logs/applicationLogs';
import { strFromU8, unzipSync } from 'fflate';
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, enterCredentials, passwordOf, reload, signIn } from './application';
import { copyFiles } from './deviceData';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

async function readLogs(page: Page): Promise<string> {
  const files = await copyFiles(page);
  // The files are joined in the order of their paths, and the test of line order depends on that.
  const texts = (await files.getFiles('log')).toSorted().map((path) => files.read(path));
  return (await Promise.all(texts)).join('\n');
}

it('loses no line when the page reloads in the middle of writing logs', async () => {
  const device = await application.newDevice('phone');
  const page = await device.open();
  await page.getByTestId('usernameInput').waitFor();
  await page.evaluate(() => {
    // Errors that nobody handles are logged, one line each.
    const logLine = (line: number) => dispatchEvent(new ErrorEvent('error', { message: `<line ${line}>` }));
    for (let line = 0; line < 500; line++) logLine(line);
    // The delay lets evaluate return before the page goes away. The second half is logged in the
    // same task as the reload, which leaves hardly any time to write it down.
    setTimeout(() => {
      for (let line = 500; line < 1000; line++) logLine(line);
      location.reload();
    }, 20);
  });
  await page.waitForEvent('load');
  await page.getByTestId('usernameInput').waitFor();
  const lines = [...(await readLogs(page)).matchAll(/<line (\d+)>/g)].map(([, line]) => Number(line));
  // Comparing the whole list finds lines that are missing, doubled or out of order.
  expect(lines).toEqual(Array.from({ length: 1000 }, (_, line) => line));
});

it('writes down no password and no token', async () => {
  const password = passwordOf('robin');
  const device = await application.newDevice('phone');
  const page = await device.open();
  await enterCredentials(page, 'robin', `${password}-wrong`);
  await page.getByTestId('loginError').waitFor();
  await signIn(page, 'robin');
  // With each request failing, the reload makes the application log errors while it holds a
  // signed-in rider, when secrets could slip into a message.
  application.service.faults.set('*', { status: 500 });
  await reload(page);
  // Either screen will do, since it only matters that the failed start has come to an end.
  await page.getByRole('banner').or(page.getByTestId('loginError')).waitFor();
  application.service.faults.clear();

  const logs = await readLogs(page);
  const kept = logs + (await page.evaluate(() => JSON.stringify([localStorage, sessionStorage])));
  expect(logs).toContain('"robin" (1001) logged in');
  expect(kept).not.toContain(password);
  // Basic authentication sends name and password in base64, so that form is searched for too. The
  // closing equals signs are cut off to find it without padding as well.
  for (const secret of [`robin:${password}`, `robin:${password}-wrong`])
    expect(kept).not.toContain(btoa(secret).replace(/=+$/, ''));
});

it('downloads the logs as a zip and opens a mail, after three presses on the logo', async () => {
  const page = await (await application.newDevice('phone')).open();
  const logo = page.getByRole('link', { name: 'Press three times to share logs with support' });
  await logo.waitFor();
  // The handle refers to the live array in the page, so addresses added later are there when it is
  // read at the end. The replaced window.open notes the address and opens nothing.
  const opened = await page.evaluateHandle(() => {
    const addresses: unknown[] = [];
    window.open = (address) => (addresses.push(address), null);
    return addresses;
  });
  // Waiting begins before the presses, because a download that starts earlier would be missed.
  const downloading = page.waitForEvent('download');
  // Within one task, the presses are quick enough on a busy machine too.
  await logo.evaluate((element: HTMLElement) => [1, 2, 3].forEach(() => element.click()));

  const download = await downloading;
  const logs = Object.values(unzipSync(await readFile(await download.path()))).map((log) => strFromU8(log));
  expect(download.suggestedFilename()).toBe('supportfiles.zip');
  expect(logs.join()).toContain('App Init started.');
  await page.getByText('Your logs were downloaded as supportfiles.zip.').waitFor();
  expect(await opened.jsonValue()).toEqual([expect.stringMatching(/^mailto:.*subject=Share%20App%20Logs/)]);
});

it('sends the finished logs to the web service after the sign-in', async () => {
  const page = await (await application.newDevice('phone')).open();
  // The wait is set up before the sign-in that leads to the upload, and has no time limit of its
  // own.
  const completed = page.waitForResponse('**/v2/applicationlogs/stream-complete', { timeout: 0 });
  await signIn(page, 'noor');
  const { fileName } = (await completed).request().postDataJSON();
  // The page names the file in its closing request, and the archive is then looked up under that
  // name for member 1002.
  const archive = readApplicationLog({ data: application.service.data, memberId: 1002 }, fileName)!;
  expect(
    Object.values(unzipSync(archive))
      .map((log) => strFromU8(log))
      .join(),
  ).toContain('App Init started.');
});
