import type { CourseInterval } from '@app/formats/workout-file/WorkoutFile';
import { makeAutoObservable } from 'mobx';
import { type RecordedTick, ticksBetween, totalPower } from './RecordedTick';

const MINUTE = 60;
/** A ramp test puts the FTP at this share of the best minute. */
const RAMP_TEST_SHARE = 0.75;
/** The warm-up and the first step. A test that ends sooner says nothing about the rider's limit. */
const SHORTEST_RAMP_TEST = 360;
/** A test effort counts when this share of its seconds has a power reading, which forgives short dropouts. */
const LEAST_COVERAGE = 0.9;

export function isFtpValid(ftp: number | null | undefined): ftp is number {
  return typeof ftp === 'number' && ftp >= 1 && ftp <= 1000;
}

export function isEnoughDataForRampTestCalculation(recorded: readonly RecordedTick[]): boolean {
  return (recorded.at(-1)?.ticks ?? 0) >= SHORTEST_RAMP_TEST && recorded.filter(({ power }) => power).length >= MINUTE;
}

/** Gives 0, which is no valid FTP, for less than a minute of riding. */
export function calculateFtpFromRampTest(recorded: readonly RecordedTick[]): number {
  return recorded.reduce((best, _, index) => Math.max(best, ftpOfMinuteBefore(recorded, index + 1)), 0);
}

/** A ramp test cannot be sought, so sixty entries are sixty seconds. */
function ftpOfMinuteBefore(recorded: readonly RecordedTick[], end: number): number {
  if (end < MINUTE) return 0;
  return Math.round((RAMP_TEST_SHARE * totalPower(recorded.slice(end - MINUTE, end))) / MINUTE);
}

/** The mean power of the test efforts times the workout's multiplier. An effort that was cut short is left out. */
export function calculateFtpFromNonRampTest(
  ftpMultiplier: number,
  testIntervals: readonly CourseInterval[],
  recorded: readonly RecordedTick[],
): { readonly ftpRec: number | null; readonly log: string | null } {
  if (testIntervals.length === 0) return { ftpRec: null, log: null };
  const seconds = testIntervals.flatMap(({ start, end }) => {
    const measured = ticksBetween(recorded, start + 1, end).filter(({ power }) => power !== null);
    return measured.length >= (end - start) * LEAST_COVERAGE ? measured : [];
  });
  if (seconds.length === 0) return { ftpRec: null, log: 'No test interval was ridden through with power.' };

  const meanPower = totalPower(seconds) / seconds.length;
  const ftp = Math.round(meanPower * ftpMultiplier);
  return {
    ftpRec: isFtpValid(ftp) ? ftp : null,
    log: `Mean power ${meanPower.toFixed(1)} W over ${seconds.length} s, multiplier ${ftpMultiplier}, FTP ${ftp} W.`,
  };
}

/** The FTP that the ramp test would yield if it ended now. Observable. */
export class RampTestRollingFtpSuggestionCalculator {
  suggestedFtp: number | null = null;
  ftpFinalized = false;

  private best = 0;

  constructor() {
    makeAutoObservable(this);
  }

  /** Only the newest minute can have changed the result. */
  onTick(recorded: readonly RecordedTick[]): void {
    this.suggest(Math.max(this.best, ftpOfMinuteBefore(recorded, recorded.length)));
  }

  onTicksAltered(recorded: readonly RecordedTick[]): void {
    this.suggest(calculateFtpFromRampTest(recorded));
  }

  setFinalFtp(ftp: number): void {
    this.ftpFinalized = true;
    this.suggestedFtp = ftp;
  }

  private suggest(ftp: number): void {
    if (this.ftpFinalized) return;
    this.best = ftp;
    this.suggestedFtp = isFtpValid(ftp) ? ftp : null;
  }
}
