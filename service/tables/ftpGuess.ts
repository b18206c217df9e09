import { FitnessThresholdSource as Source } from '@app/core/enumerations';
import { DAY } from '../server/input';
import type { Owner } from '../store/Store';
import { activitiesOf, isRide } from './Activity';
import { DETECTIONS, entriesOf, type FitnessThreshold, isCorrectedBy, isEntered, TESTS } from './measurements';

/** What an account is made with, and the rider's answer in the first form. Older accounts tell no source. */
const AT_SIGN_UP = [Source.NotTracked, Source.LegacyApi, Source.SystemOnboarding, Source.ManualOnboarding];
/** A detection that lowers a guess by less than this has found the FTP. */
const STILL_OFF = 0.05;
/** Whoever has trained for so long knows the FTP, whether or not anything has found it. */
const FIRST_WEEKS = 6;
/** After each step towards the FTP, workouts have so long to show that it was wrong. */
const WEEKS_AFTER_STEP = 3;
/** Whoever rides less often trains for longer until then. */
const RIDES_A_WEEK = 2;
const NOT_YET = Date.UTC(9999, 0);
/** A detection that moves the FTP further than this corrects a guess. An estimate moves it by a tenth at most. */
const LONGEST_ESTIMATE = 0.12;

/** A new rider's FTP, which can be far off until something finds it or the first weeks of training are over. */
export interface Guess {
  /** Later than now while the FTP still is a guess, and an empty text where it never was one. */
  readonly until: string;
  /** When the FTP with which the guess ended was entered or found, or an empty text if that was the first one. */
  readonly lastEntry: string;
}

export function guessOf(owner: Owner): Guess {
  const entries = entriesOf(owner);
  const found = entries.findIndex((entry, position) => hasFound(entry, entries[position - 1], entries[position - 2]));
  if (found === 0) return { until: '', lastEntry: '' };
  const rides = activitiesOf(owner)
    .all()
    .filter(isRide)
    .map(({ dateTime }) => Date.parse(dateTime))
    .toSorted((a, b) => a - b);
  let end = endOfTraining(rides, rides[0] ?? 0, FIRST_WEEKS);
  for (const [position, entry] of entries.entries()) {
    const time = Date.parse(entry.updated);
    if (time < end && isStep(entry, entries[position - 1]))
      end = Math.max(end, endOfTraining(rides, time, WEEKS_AFTER_STEP));
  }
  const until = [entries[found]?.updated ?? '9999', new Date(end).toISOString()].toSorted()[0]!;
  // A test that only confirms the FTP has an entry too, but rides before it were at that FTP as well.
  const changes = entries.filter(({ value }, position) => position > 0 && value !== entries[position - 1]!.value);
  return { until, lastEntry: changes.findLast(({ updated }) => updated <= until)?.updated ?? '' };
}

/** When the rider has trained for so many weeks since then. */
function endOfTraining(rides: readonly number[], since: number, weeks: number): number {
  const lastRide = rides.filter((time) => time >= since)[weeks * RIDES_A_WEEK - 1];
  return Math.max(since + weeks * 7 * DAY, lastRide ?? NOT_YET);
}

/** A detection that raises a guess may be far from the FTP still: easy workouts show little of how much is missing. */
function hasFound(entry: FitnessThreshold, before?: FitnessThreshold, beforeThat?: FitnessThreshold): boolean {
  const { source, value } = entry;
  if (!before) return !AT_SIGN_UP.includes(source);
  if (TESTS.includes(source)) return true;
  if (isEntered(source)) return source !== Source.ManualOnboarding && !isCorrectedBy(entry, before);
  const wasStepUp = !!beforeThat && DETECTIONS.includes(before.source) && before.value > beforeThat.value;
  return value < before.value && (wasStepUp || value / before.value > 1 - STILL_OFF);
}

const isStep = ({ source, value }: FitnessThreshold, before?: FitnessThreshold) =>
  !!before && DETECTIONS.includes(source) && Math.abs(value / before.value - 1) > LONGEST_ESTIMATE;

export const isFtpGuess = (owner: Owner): boolean => guessOf(owner).until > new Date().toISOString();
