// Moves the coming workouts of a zone up or down. The README states the rules.

import {
  CyclingRungmarkChangeReasonSimplified as Reason,
  ProgressionId,
  SurveyOptionKind as Answer,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { preciseRound, sumBy } from '@app/core/tools/numbers';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { isOpenerTypeId } from '@app/core/training/workoutIds';
import { daysBetween, type Rider, todayOf } from '../../calendar/days';
import { REASONS } from '../../catalogue/surveyOptions';
import { doneWorkouts } from '../../levels/doneWorkouts';
import { FAILURES, levelAfterFtpChange, type ScoredRide } from '../../levels/Ledger';
import { levelsOf } from '../../levels/updateLevels';
import type { Unstamped } from '../../synchronisation/rows';
import { knownSince } from '../../tables/arrivals';
import { ftpCorrectionSince, ftpHistory } from '../../tables/measurements';
import { isDone, plannedActivitiesOf, type PlannedActivity } from '../../tables/PlannedActivity';
import { answerKnownSince } from '../../tables/Survey';
import type { CustomPlan } from '../CustomPlan';
import { draftPlan, isRide } from '../draftPlan';
import { idIn } from '../planRows';
import { type OpenSession, moveRides, workoutOf } from './moveRides';

const LEAST_SHIFT = 0.25;
/** After easier workouts, those of later weeks rise at least this much a week, or several changes would flatten them. */
const LEAST_RISE = 0.2;
const STEP_AFTER_FAILURE = -1;
/** Workouts below this level are too short to train with. */
const LEAST_AFTER_FAILURE = 1.5;
const STEP_AFTER_EASY_RIDE = 1;
/** How far the workouts of a taper lie from the last ones before it. */
const STEP_IN_TAPER = -1;
/** How far from the rider's level the next workout may lie, and where it is put when it does not. */
const PRODUCTIVE = { below: 0.5, above: 1, step: 0.4 };
/** An FTP that is higher by this factor costs a level. */
const CLEAR_CORRECTION = 1.05;

export function openSessionsOf(rider: Rider, plan: CustomPlan): OpenSession[] {
  const { sessions, dropped } = draftPlan(plan);
  return [...sessions, ...dropped].flatMap((session) => {
    const stored = plannedActivitiesOf(rider).get(idIn(plan, session.key));
    return stored && !isDone(stored) ? { session, stored } : [];
  });
}

interface News {
  /** The instant after which rides and changes of level count. */
  readonly since: string;
  readonly missed: readonly Unstamped<PlannedActivity>[];
}

/** The plan with the levels of its basis corrected, the zones in which they were, and the workouts that change. */
export function adaptLevels(rider: Rider, plan: CustomPlan, open: readonly OpenSession[], news: News) {
  const coming = comingHardRides(rider, open, news);
  const rides = doneWorkouts(rider).filter(({ keepScore }) => keepScore);
  const correction = ftpCorrectionSince(rider, news.since);
  // Before the first ride, a new FTP lowers no level.
  const firstRecorded = rides.find(({ workoutRecordId }) => workoutRecordId);
  const hasLostLevels = ftpRises(rider).some(
    ({ since, known }) => known > news.since && firstRecorded && firstRecorded.date < since,
  );
  const isHigher = correction >= CLEAR_CORRECTION || hasLostLevels;
  // What was missed can be planned again.
  const calendar = plannedActivitiesOf(rider)
    .all()
    .filter(({ id }) => !news.missed.some((missed) => missed.id === id));
  const levels = { ...plan.basis.levels };
  const zones: ProgressionId[] = [];
  const saved: Unstamped<PlannedActivity>[] = [];
  for (const zone of PROGRESSION_ORDER) {
    const ofZone = coming.filter(({ stored }) => workoutOf(stored)?.progressionId === zone);
    const next = ofZone.find(({ session }) => session.week.kind === 'load')?.stored;
    if (!next) continue;
    const ridden = rides.filter(({ workout }) => workout.zone === zone);
    const level = levelsOf(rider).get(zone)?.rungmark ?? 1;
    const isTooEasy = correction <= 1 / CLEAR_CORRECTION && levelOf(next) < level - PRODUCTIVE.below;
    const isTooHard = isHigher && levelOf(next) > level + PRODUCTIVE.above;
    // A workout that was picked for another FTP is judged as if it fitted the rider.
    const planned = isTooEasy || isTooHard ? level + PRODUCTIVE.step : levelOf(next);
    const wanted = wantedLevel(rider, { zone, level, planned, ridden }, news);
    const changes = moveZone(ofZone, next, wanted, [...calendar, ...saved]);
    if (changes.length === 0) continue;
    levels[zone] = preciseRound((levels[zone] ?? 1) + meanChange(ofZone, changes), 1);
    zones.push(zone);
    saved.push(...changes);
  }
  return { plan: zones.length > 0 ? { ...plan, basis: { ...plan.basis, levels } } : plan, zones, saved };
}

const levelOf = (activity: Unstamped<PlannedActivity>) => workoutOf(activity)!.rungmark!;

/** The hard rides whose workouts have a level to move, the earliest first. */
function comingHardRides(rider: Rider, open: readonly OpenSession[], { missed }: News): OpenSession[] {
  const today = todayOf(rider);
  return open
    .filter(
      ({ session, stored }) => isRide(session) && session.isHard && stored.date >= today && !missed.includes(stored),
    )
    .filter(({ stored }) => ![undefined, null, ProgressionId.Endurance].includes(workoutOf(stored)?.progressionId))
    .toSorted((a, b) => a.stored.date.localeCompare(b.stored.date));
}

interface ZoneState {
  readonly zone: ProgressionId;
  /** The rider's. */
  readonly level: number;
  /** The level of the next workout. */
  readonly planned: number;
  /** The rides of the zone, the earliest first. */
  readonly ridden: readonly ScoredRide[];
}

/** The level that the next workout of a zone should have. */
function wantedLevel(rider: Rider, state: ZoneState, { since, missed }: News): number {
  const { zone, level, planned, ridden } = state;
  const own = levelsOf(rider).get(zone);
  // A plan's workouts are picked for the level with which the rider begins, so that is no news.
  const hasMoved =
    !!own && own.reason !== Reason.Initial && knownSince(rider, own.workoutRecordId, own.changed) > since;
  const isOff = planned > level + PRODUCTIVE.above || planned < level - PRODUCTIVE.below;
  const wanted = afterNewRides(rider, state, since) ?? (hasMoved && isOff ? level + PRODUCTIVE.step : planned);
  const last = ridden.at(-1);
  const firstMissed = missed
    .filter(({ date }) => !last || date > last.date)
    .map(workoutOf)
    // What lies below the rider's level has been passed before, and an opener is meant to lie there.
    .find((workout) => workout?.progressionId === zone && !isOpenerTypeId(workout.type) && workout.rungmark! > level);
  return Math.min(wanted, firstMissed?.rungmark ?? Infinity);
}

/** The lowest level to which the new rides of a zone lead. Undefined when they went as they were meant to. */
function afterNewRides(rider: Rider, { level, planned, ridden }: ZoneState, since: string): number | undefined {
  const isNews = ({ date, workoutRecordId }: ScoredRide) =>
    knownSince(rider, workoutRecordId, date) > since || answerKnownSince(rider, workoutRecordId ?? '') > since;
  // An illness says nothing against what the ride before it has shown.
  const lastTelling = ridden.findLastIndex((ride) => !wasSpoilt(ride));
  const judgements = ridden
    .slice(Math.max(0, lastTelling))
    .filter(isNews)
    .flatMap((ride) => afterRide(atPresentFtp(rider, ride), level, planned) ?? []);
  return judgements.length > 0 ? Math.min(...judgements) : undefined;
}

/** The new FTPs that are higher than the one before. */
function ftpRises(rider: Rider) {
  const ftps = ftpHistory(rider);
  return ftps
    .map(({ value: to, since, entries }, position) => {
      const from = ftps[position - 1]?.value ?? to;
      return { from, to, since, known: knownSince(rider, entries[0]!.id, since) };
    })
    .filter(({ from, to }) => to > from);
}

/** At a higher FTP, a workout of the same power would have a lower level. */
function atPresentFtp(rider: Rider, ride: ScoredRide): ScoredRide {
  const level = ftpRises(rider)
    .filter(({ since }) => since > ride.date)
    .reduce((each, { from, to }) => levelAfterFtpChange(each, from, to), ride.workout.level);
  return { ...ride, workout: { ...ride.workout, level } };
}

/** Gives the rides of a zone other workouts, so that the next one comes to the wanted level. */
function moveZone(
  rides: readonly OpenSession[],
  next: PlannedActivity,
  wanted: number,
  calendar: readonly Unstamped<PlannedActivity>[],
): Unstamped<PlannedActivity>[] {
  const shift = wanted - levelOf(next);
  if (Math.abs(shift) < LEAST_SHIFT) return [];
  // A ride that fits already keeps its level. The plan's levels go up and down within a week, so moving all rides by
  // the same amount would move some too far.
  const targetOf = (level: number, date: string) => {
    const weeks = daysBetween(next.date, date) / 7;
    return shift > 0
      ? Math.min(level + shift, Math.max(level, wanted + PRODUCTIVE.step * weeks))
      : Math.max(level + shift, Math.min(level, wanted + LEAST_RISE * weeks));
  };
  const mostRise = Math.max(0, shift);
  const isLoad = ({ session }: OpenSession) => session.week.kind === 'load';
  // Each ride often takes up the workout of the next one, or of the one before, which must have given it up by then.
  const inTurn = shift > 0 ? rides.toReversed() : rides;
  const changes = moveRides(inTurn.filter(isLoad), { targetOf, mostRise }, calendar);
  // A taper stays easier than the weeks before it, which can rarely move by the whole shift.
  const moved = rides.filter(isLoad).map(({ stored }) => changes.find(({ id }) => id === stored.id) ?? stored);
  const taperTargetOf = (level: number, date: string) => {
    const last = moved.findLast((load) => load.date < date);
    const highest = last ? levelOf(last) + STEP_IN_TAPER : level;
    return Math.min(targetOf(level, date), shift > 0 ? Math.max(level, highest) : highest);
  };
  const taper = inTurn.filter((ride) => !isLoad(ride));
  return [...changes, ...moveRides(taper, { targetOf: taperTargetOf, mostRise }, [...calendar, ...changes])];
}

/** By how much the changes move the level of a zone's rides, those that stay included. */
function meanChange(rides: readonly OpenSession[], changes: readonly Unstamped<PlannedActivity>[]): number {
  const former = rides.map(({ stored }) => stored).filter(({ id }) => changes.some((change) => change.id === id));
  return (sumBy(changes, levelOf) - sumBy(former, levelOf)) / rides.length;
}

const TOO_MUCH = [Answer.Intensity, Answer.Fatigue];

/** Given up for a reason that tells nothing of the rider's level. */
const wasSpoilt = ({ answer }: ScoredRide) => REASONS.some((reason) => reason === answer) && !TOO_MUCH.includes(answer);

/** The level that the next workout should have after this ride. Undefined when the ride went as it was meant to. */
function afterRide(ride: ScoredRide, level: number, planned: number): number | undefined {
  const { workout, outcome, answer } = ride;
  const base = Math.max(workout.level, level);
  if (wasSpoilt(ride)) return Math.min(planned, base);
  // Many riders always record a little less than the targets, so the power tells only what they don't.
  const isUnanswered = answer === Answer.None;
  if (TOO_MUCH.includes(answer) || (isUnanswered && FAILURES.includes(outcome)))
    return Math.min(planned, Math.max(LEAST_AFTER_FAILURE, base + STEP_AFTER_FAILURE));
  const wasEnough = [Answer.VeryHard, Answer.AllOut].includes(answer);
  const hasStruggled = isUnanswered && outcome === Outcome.Struggle;
  if (wasEnough || hasStruggled || outcome === Outcome.CutShort) return Math.min(planned, base);
  const wasEasy = (answer === Answer.Easy && !FAILURES.includes(outcome)) || outcome === Outcome.SuperPass;
  const wasNearLevel = workout.level >= level - PRODUCTIVE.below;
  return wasEasy && wasNearLevel ? Math.max(planned, base + STEP_AFTER_EASY_RIDE) : undefined;
}
