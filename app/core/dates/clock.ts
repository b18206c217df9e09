import { browserNotes } from '@platform/notes/browserNotes';
import moment from 'moment';

const TOLERANCE = 5000;
const SECOND = 1000;
const DAY = 86_400_000;
const NOTE = 'clock-correction';

/** In milliseconds. The rider sees this time on the device. It never jumps because of what the web service says. */
export const deviceTime = (): number => Date.now();

/**
 * Gives a function that tells the milliseconds since now. On some systems the browser's own timer stands still while the
 * device sleeps, and the device's clock may be set meanwhile, so the longer time counts.
 */
export function startStopwatch(): () => number {
  const [start, deviceStart] = [performance.now(), deviceTime()];
  return () => Math.max(performance.now() - start, deviceTime() - deviceStart);
}

/**
 * The present in milliseconds, by the one clock of the application: the device's, corrected by the web service's. Every
 * `moment()` reads it too.
 */
export const presentTime = (): number => moment.now();

/** By how many milliseconds the application's clock is ahead of the device's. */
export const clockCorrection = (): number => toSeconds(presentTime() - deviceTime());

/** The correction holds until the web service tells another time, also after a restart. */
export function setClockCorrection(milliseconds: number): void {
  const correction = toSeconds(milliseconds);
  Object.assign(moment, { now: () => deviceTime() + correction });
}

/**
 * Sets the clock by a time that the web service told at some moment of the request. On a slow connection that may be a
 * minute ago, which says nothing about the clocks. Returns whether the clock was wrong.
 */
export function followServiceTime(told: number, requestDuration = 0): boolean {
  const ahead = told - presentTime();
  const error = ahead > 0 ? ahead : Math.min(0, ahead + requestDuration);
  const isWrong = Math.abs(error) > TOLERANCE;
  if (isWrong) setClockCorrection(clockCorrection() + error);
  browserNotes.set(NOTE, `${clockCorrection()} ${told}`);
  return isWrong;
}

/** For the start, which may have no network. */
export function restoreClock(): void {
  const [correction = 0, told = 0] = (browserNotes.get(NOTE) ?? '').split(' ').map(Number);
  const device = deviceTime();
  const corrected = device + correction;
  // The device's clock may have been set right meanwhile, or have lost the time. No time before the last known one is
  // possible, and a clock that was days behind is right once it has passed that.
  const candidates = correction > DAY ? [device, corrected] : [corrected, device];
  const present = candidates.find((time) => time > told - TOLERANCE) ?? told;
  if (present) setClockCorrection(present - device);
}

function toSeconds(milliseconds: number): number {
  return Math.round(milliseconds / SECOND) * SECOND;
}
