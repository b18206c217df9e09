/*
 * Runs several workers side by side, each with its own folder, service and rider, which draw kills
 * from one shared counter until it reaches the limit. Outcomes are tallied by their text. A worker
 * that catches a failure returns false while the others go on, and the totals are printed when all
 * have ended.
 */
import { startService } from '@service/startService';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PAGES } from '../../e2e/application';
import { MOMENTS, SoakRider } from './SoakRider';

/** Shares the kills among several browsers, each with a service of its own. Returns whether no ride was lost or cut. */
export async function soak(kills: number, browsers: number): Promise<boolean> {
  const outcomes = new Map<string, number>();
  let begun = 0;
  let rides = 0;

  async function killAgainAndAgain(): Promise<boolean> {
    const folder = await mkdtemp(join(tmpdir(), 'velantor-soak-'));
    const service = await startService({ staticFolder: PAGES, dataFile: join(folder, 'service.sqlite') });
    const rider = await SoakRider.arrive(service, join(folder, 'profile'));
    try {
      while (begun < kills) {
        // Nothing is awaited between the check and this step, so two workers cannot take the same
        // number or go past the limit.
        const number = ++begun;
        const moment = MOMENTS[Math.floor(Math.random() * MOMENTS.length)]!;
        const { ride, secondsLost } = await rider.crash(moment);
        const outcome = `killed while ${moment}: ${ride}, ${secondsLost} s lost`;
        outcomes.set(outcome, (outcomes.get(outcome) ?? 0) + 1);
        console.log(`${String(number).padStart(4)}  ${outcome}`);
      }
      await rider.finish();
    } catch (failure) {
      console.error(`The profile, the service's data and a screenshot stay in ${folder}\n`, failure);
      // An error from the screenshot is dropped, so that this worker still returns false instead
      // of rejecting the Promise.all below.
      await rider.browser.page.screenshot({ path: join(folder, 'screen.png') }).catch(() => {});
      return false;
    } finally {
      rides += rider.rides;
      await rider.browser.close();
      await service.stop();
    }
    // A failure has returned by now, so its folder is kept.
    await rm(folder, { recursive: true, force: true });
    return true;
  }

  const results = await Promise.all(Array.from({ length: browsers }, killAgainAndAgain));
  console.log(`\n${rides} rides reached the service, each once and without a gap.`);
  for (const outcome of [...outcomes.keys()].sort())
    console.log(`${String(outcomes.get(outcome)).padStart(4)} x ${outcome}`);
  const failures = results.filter((held) => !held).length;
  if (failures) console.error(`${failures} of ${browsers} browsers stopped at a failure.`);
  return failures === 0;
}
