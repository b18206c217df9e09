/*
 * Takes a rider through setting up ANT+ with a scripted USB stick in place of a real one. The
 * stick's script is bundled on the spot and put into the page before the application loads. From
 * there the test enters the network key, connects the stick, pairs its trainer and reads the
 * measurements, then reloads to see what was remembered.
 */
import { TEST_NETWORK_KEY } from '@testing/ant/ScriptedStick';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { afterAll, afterEach, beforeAll, it } from 'vitest';
import { Application, reload, signIn } from './application';
import { closePanel, openDevices } from './devices';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/**
 * Bundles the script in memory into a single self-running function, because an init script cannot
 * import modules.
 */
async function stickScript(): Promise<string> {
  const entry = fileURLToPath(new URL('ant/plugStickIn.ts', import.meta.url));
  const built = await build({
    configFile: false,
    logLevel: 'error',
    resolve: { tsconfigPaths: true },
    build: { write: false, lib: { entry, formats: ['iife'], name: 'stick' } },
  });
  // Vite returns one result, a list or a watcher. Flattening joins the first two, and a watcher
  // has no output and is refused.
  const [bundle] = [built].flat();
  if (!bundle || !('output' in bundle)) throw new Error('The scripted stick was not built');
  return bundle.output[0].code;
}

it('asks for the network key, opens a stick on a press, and shows the watts of its trainer', async () => {
  const phone = await application.newDevice('phone');
  // Must come before the page opens, as the script replaces navigator.usb.
  await phone.context.addInitScript(await stickScript());
  const page = await phone.open();
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  await signIn(page);
  await openDevices(page);

  await press('Set Up ANT+');
  await page.getByText('The ANT+ network key is missing').waitFor();
  await page.getByTestId('antNetworkKeyInput').fill(TEST_NETWORK_KEY);
  await press('Save Key');
  await page.getByTestId('antSearchButton').last().click();
  await page.getByText('ANT+ Connected').waitFor();
  await closePanel(page);
  await page.getByTestId('pairDeviceButtonANT+ Trainer').click();
  // The power that the script gives its trainer.
  await page.getByTestId('ANT+ TrainerWattsCard').getByText('237').waitFor();
  // The cadence shows once the trainer has been asked for its make and has answered.
  await page
    .getByTestId(/CadenceCard$/)
    .getByText('90')
    .waitFor();

  // The key is remembered. The scripted stick forgets that it was chosen.
  await reload(page);
  await openDevices(page);
  await page.getByTestId('antSearchButton').last().click();
  await page.getByText('Smart Trainer #4711').waitFor();
});
