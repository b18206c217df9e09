export const COUNT_UP_MILLISECONDS = 3200;

/** When each step of the reveal begins, in milliseconds after it is first shown. */
export interface RevealSchedule {
  readonly title: number;
  readonly countUp: number;
  /** Only a rise is celebrated. */
  readonly confetti: number | null;
  readonly changeLine: number;
  readonly buttons: number;
}

export function scheduleNewFtpReveal(currentFtp: number, suggestedFtp: number): RevealSchedule {
  const title = 500;
  const countUp = title + 250;
  const confetti = suggestedFtp > currentFtp ? countUp + 2480 : null;
  const changeLine = (confetti ?? countUp) + 1800;
  return { title, countUp, confetti, changeLine, buttons: changeLine + 1200 };
}
