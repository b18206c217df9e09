import moment from 'moment';

const TOLERANCE = 5000;
const SECOND = 1000;

/** In milliseconds. The rider sees this time on the device. It never jumps because of what the web service says. */
export const deviceTime = (): number => Date.now();

/**
 * The present in milliseconds, by the one clock of the application: the device's, corrected by the web service's. Every
 * `moment()` reads it too.
 */
export const presentTime = (): number => moment.now();

/** By how many milliseconds the application's clock is ahead of the device's. */
export const clockCorrection = (): number => toSeconds(presentTime() - deviceTime());

/** The correction holds until the web service tells another time. */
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
  return isWrong;
}

function toSeconds(milliseconds: number): number {
  return Math.round(milliseconds / SECOND) * SECOND;
}
