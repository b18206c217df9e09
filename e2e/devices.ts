import type { Page } from 'playwright-core';
import { button, openSection } from './controls';

export type TestDeviceKind = 'Trainer' | 'SpeedCadence' | 'Power' | 'HeartRate';

/** Opens the devices screen through the menu. */
export async function openDevices(page: Page): Promise<void> {
  await openSection(page, 'Devices');
  await page.getByTestId('devicesFoundLabel').waitFor();
}

/** On the devices screen: adds one test device of each kind, switches it on and pairs it. Robin and Noor may do that. */
export async function pairTestDevice(page: Page, ...kinds: TestDeviceKind[]): Promise<void> {
  await page.getByTestId('devicesFoundLabel').dblclick();
  for (const kind of kinds) {
    await page.getByTestId('uiTestShortcutButton').click();
    await page.getByTestId(`${kind}Button`).click();
    await page.getByTestId(`deviceToggleSim${kind}`).click();
  }
  await closePanel(page);
  for (const kind of kinds) await page.getByTestId(`pairDeviceButtonSim${kind}`).click();
  for (const kind of kinds)
    await page
      .getByTestId(new RegExp(`^Sim${kind}.+Card$`))
      .first()
      .waitFor();
}

/** On the devices screen, once the trainer is paired. */
export async function editTrainer(page: Page, edit: () => Promise<void>): Promise<void> {
  await page.getByTestId('devicesFoundLabel').dblclick();
  await page.getByTestId('deviceCardSimTrainer').click();
  await edit();
  await button(page, 'Update Device').click();
  await closePanel(page);
}

/** Closes the one side panel that is open, on a phone or a tablet. */
export async function closePanel(page: Page): Promise<void> {
  const button = page.getByTestId(/^(leftArrowIcon|primaryButton)$/).last();
  await button.click();
  await page.getByTestId('sidePanelScrollView').waitFor({ state: 'detached' });
}
