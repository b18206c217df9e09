import { type robin, tokenOf } from '@testing/service';
import type { Page } from 'playwright-core';
import type { Application } from './application';

export async function secondsRidden(page: Page): Promise<number> {
  const clock = await page.getByTestId('totalTimeStat').textContent();
  return clock!.split(':').reduce((sum, part) => 60 * sum + Number(part), 0);
}

interface ServedRide {
  /** Each point has its tick in `t` and its watts in `w`. */
  readonly data: { readonly workoutDataPoints: readonly { readonly t: number; readonly w: number | null }[] };
  readonly motivation: number | null;
}

export async function ridesOnService(
  { service }: Application,
  { member, password }: typeof robin,
  workoutId: number,
): Promise<ServedRide[]> {
  const response = await fetch(`${service.apiAddress}v4/workoutrecords?workoutIds=${workoutId}`, {
    headers: { Authorization: `Basic ${tokenOf(member.Username, password)}`, 'Velantor-JsonFormat': 'camel-case' },
  });
  return response.json();
}
