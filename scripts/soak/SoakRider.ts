import type { RunningService } from '@service/startService';
import { robin } from '@testing/service';
import assert from 'node:assert/strict';
import { setTimeout as pause } from 'node:timers/promises';
import { signIn, waitUntilKept } from '../../e2e/application';
import { button } from '../../e2e/controls';
import { openDevices, pairTestDevice } from '../../e2e/devices';
import { chooseFromWorkoutMenu, finishTour, loadWorkout } from '../../e2e/player';
import { ridesOnService, secondsRidden } from '../../e2e/rides';
import { MortalBrowser } from './MortalBrowser';

export const MOMENTS = ['riding', 'saving', 'uploading'] as const;
export type Moment = (typeof MOMENTS)[number];

export interface Outcome {
  readonly ride: 'resumed' | 'kept';
  /** How many seconds the recovered ride was behind the last second that the screen had shown. */
  readonly secondsLost: number;
}

const WORKOUT = { name: 'Ridge Walk', id: 20402 };
const UPLOADS = ['PUT v4/workoutrecords', 'POST v4/workoutrecords'];
/** The service delays uploads by this many milliseconds, so that some complete after the browser has been killed. */
const UPLOAD_DELAY = 100;

const upTo = (milliseconds: number) => pause(Math.random() * milliseconds);

async function until(what: string, holds: () => Promise<boolean> | boolean): Promise<void> {
  for (const deadline = Date.now() + 90_000; !(await holds()); await pause(100))
    assert(Date.now() < deadline, `Waited in vain until ${what}`);
}

/** Rides one workout after another in a browser that is killed again and again. */
export class SoakRider {
  private isRiding = true;
  /** The rides that the service has been seen to hold, each with the second that it must reach. */
  private readonly finished = new Map<string, number>();

  private constructor(
    private readonly service: RunningService,
    private readonly profile: string,
    public browser: MortalBrowser,
  ) {}

  static async arrive(service: RunningService, profile: string): Promise<SoakRider> {
    const first = await MortalBrowser.open(profile, service.address);
    await signIn(first.page);
    await waitUntilKept(first.page);
    await openDevices(first.page);
    await pairTestDevice(first.page, 'Trainer');
    await loadWorkout(first.page, WORKOUT.name);
    await finishTour(first.page);
    for (const upload of UPLOADS) service.faults.set(upload, { delay: UPLOAD_DELAY });
    return new SoakRider(service, profile, first);
  }

  get rides(): number {
    return this.finished.size;
  }

  /** Throws when the ride has not come through whole. */
  async crash(moment: Moment): Promise<Outcome> {
    await this.ride();
    const kill = await this.browser.aim();
    await this.reach(moment);
    await kill();
    const { secondsShown } = this.browser;

    this.browser = await MortalBrowser.open(this.profile, this.service.address);
    this.isRiding = await this.answerOfferToResume(moment);
    const seconds = this.isRiding ? await this.resumedAt() : await this.checkUpload(secondsShown - 1);
    assert(seconds >= secondsShown - 1, `The screen showed second ${secondsShown}, the ride ends at ${seconds}`);
    return { ride: this.isRiding ? 'resumed' : 'kept', secondsLost: Math.max(0, secondsShown - seconds) };
  }

  /** Saves the ride that is under way, so that it is checked on the service too. */
  async finish(): Promise<void> {
    if (!this.isRiding) return;
    await this.ride();
    await this.askToSave();
    await button(this.browser.page, 'Save & Close').click();
    await this.checkUpload(this.browser.secondsShown);
  }

  private async ride(): Promise<void> {
    const { page } = this.browser;
    if (!this.isRiding) await loadWorkout(page, WORKOUT.name);
    const start = await secondsRidden(page);
    // One second may be lost, so a ride that had only one more could not show a loss.
    await until('the clock runs', () => this.browser.secondsShown > start + 2);
  }

  private async reach(moment: Moment): Promise<void> {
    const { page } = this.browser;
    if (moment === 'riding') return upTo(3000);
    await this.askToSave();
    if (moment === 'saving') {
      await button(page, 'Save & Close').dispatchEvent('click');
      return upTo(250);
    }
    await Promise.all([
      page.waitForRequest((request) => request.method() !== 'GET' && request.url().endsWith('v4/workoutrecords')),
      button(page, 'Save & Close').click(),
    ]);
    await upTo(2 * UPLOAD_DELAY);
  }

  private async askToSave(): Promise<void> {
    await chooseFromWorkoutMenu(this.browser.page, 'End Workout');
    await button(this.browser.page, 'Save & Close').waitFor();
  }

  /** The rider usually resumes a ride that was interrupted, and never one that had been saved. */
  private async answerOfferToResume(moment: Moment): Promise<boolean> {
    const { page } = this.browser;
    const offer = page.getByText('Resume Workout?');
    await page.getByRole('banner').or(offer).first().waitFor();
    if (moment === 'riding') await offer.waitFor();
    else await until('the ride is offered or uploaded', async () => (await offer.isVisible()) || this.hasNewRide());
    const goesOn = moment === 'riding' && Math.random() < 0.8;
    if (goesOn) await button(page, 'Resume').click();
    else await page.addLocatorHandler(offer, () => button(page, 'Close').click());
    return goesOn;
  }

  /** The first time that the clock shows. The test trainer's rider goes on pedalling, so the ride resumes at once. */
  private async resumedAt(): Promise<number> {
    await until('the clock shows', () => this.browser.firstSecondShown !== null);
    return this.browser.firstSecondShown!;
  }

  private async hasNewRide(): Promise<boolean> {
    return (await this.served()).length > this.finished.size;
  }

  /**
   * Gives the last second of the one ride that is new on the service. A resumed ride is there already as it was at the
   * crash before, so this waits until it has reached the given second.
   */
  private async checkUpload(reaches: number): Promise<number> {
    const newRides = async () => (await this.served()).filter(({ id }) => !this.finished.has(id));
    await until(`the service has the ride up to second ${reaches}`, async () =>
      (await newRides()).some(({ data }) => data.workoutDataPoints.length > reaches),
    );
    const [ride, ...others] = await newRides();
    assert.equal(others.length, 0, 'One ride has become several');
    this.finished.set(ride!.id, reaches);

    for (const { id, data } of await this.served()) {
      const ticks = data.workoutDataPoints.map(({ t }) => t);
      assert.deepEqual(ticks, [...ticks.keys()], 'A second is missing or doubled');
      assert(ticks.length > this.finished.get(id)!, 'An earlier ride has become shorter');
    }
    return ride!.data.workoutDataPoints.length - 1;
  }

  private served() {
    return ridesOnService({ service: this.service }, robin, WORKOUT.id);
  }
}
