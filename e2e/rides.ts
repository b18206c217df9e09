import { type robin, tokenOf } from '@testing/service';
import type { BrowserContext, Page } from 'playwright-core';
import type { Application } from './application';

export const secondsOf = (clock: string) => clock.split(':').reduce((sum, part) => 60 * sum + Number(part), 0);

export async function secondsRidden(page: Page): Promise<number> {
  return secondsOf((await page.getByTestId('totalTimeStat').textContent())!);
}

/** Marks the document as `data-writing` while the storage worker has file calls to answer. Call it before a page opens. */
export async function watchFileWrites(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    const post = Worker.prototype.postMessage;
    const mark = (isWriting: boolean) => document.documentElement.toggleAttribute('data-writing', isWriting);
    let latestId: number | undefined;
    Worker.prototype.postMessage = function (this: Worker, ...args: [message: { id?: number; name?: string }]) {
      const [{ id, name }] = args;
      if (name === 'runFiles') {
        latestId = id;
        mark(true);
        this.addEventListener('message', function onAnswer(this: Worker, { data }) {
          if (data.id !== id) return;
          this.removeEventListener('message', onAnswer);
          if (id === latestId) mark(false);
        });
      }
      post.apply(this, args);
    };
  });
}

/**
 * Reads the clock at a moment when no write is under way, so all its seconds must be on the disk. The screen never waits
 * for the disk, and is ahead of it for as long as a write takes. It needs `watchFileWrites`.
 */
export async function secondsWritten(page: Page): Promise<number> {
  const clock = await page.waitForFunction(
    () => document.querySelector('html:not([data-writing]) [data-testid=totalTimeStat]')?.textContent,
  );
  return secondsOf((await clock.jsonValue())!);
}

interface ServedRide {
  readonly id: string;
  /** Each point has its tick in `t` and its watts in `w`. */
  readonly data: { readonly workoutDataPoints: readonly { readonly t: number; readonly w: number | null }[] };
  readonly motivation: number | null;
}

export async function ridesOnService(
  { service }: Pick<Application, 'service'>,
  { member, password }: typeof robin,
  workoutId: number,
): Promise<ServedRide[]> {
  const response = await fetch(`${service.apiAddress}v4/workoutrecords?workoutIds=${workoutId}`, {
    headers: { Authorization: `Basic ${tokenOf(member.Username, password)}`, 'Velantor-JsonFormat': 'camel-case' },
  });
  return response.json();
}
