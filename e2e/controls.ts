import type { Page } from 'playwright-core';

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

/** Screens and panels that lie beneath others keep their controls, so this presses the newest match. */
export const press = (page: Page, name: string) => button(page, name).last().click();

/** Opens the main menu and follows one of its links. */
export async function openSection(page: Page, name: string): Promise<void> {
  await button(page, 'Open menu').click();
  await page.getByRole('navigation').getByRole('link', { name, exact: true }).click();
}
