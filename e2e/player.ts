import type { Page } from 'playwright-core';
import { button, openSection } from './controls';

export async function openLibrary(page: Page): Promise<void> {
  await openSection(page, 'Workouts');
}

/** Opens the player through the menu and the library. */
export async function loadWorkout(page: Page, name: string): Promise<void> {
  await openLibrary(page);
  await page.getByRole('searchbox').fill(name);
  await page.getByTestId('workoutCardTitle').getByText(name, { exact: true }).click();
  await button(page, 'Load Workout').click();
  await page.getByTestId('workoutPlayer').waitFor();
}

/** A member sees the tour at the first visit only. */
export async function finishTour(page: Page): Promise<void> {
  for (const name of ['Show Me', 'Next', 'Got it']) await button(page, name).click();
}

export async function chooseFromWorkoutMenu(page: Page, item: string): Promise<void> {
  await button(page, 'Workout Menu').click();
  await page.getByRole('menuitem', { name: item }).click();
}

/** Goes from the levels that follow a survey's answer to the calendar. */
export async function leaveSurvey(page: Page): Promise<void> {
  const calendar = page.getByTestId('calendarList');
  const close = page.getByRole('region', { name: 'Post Workout Survey' }).getByRole('button', { name: 'Close' });
  await button(page, 'Next').click();
  // "Workout Complete!" comes in between when the detection check was not answered in time.
  await close.or(calendar).first().waitFor();
  if (await close.isVisible()) await close.click();
  await calendar.waitFor();
}
