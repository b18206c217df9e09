// Joins all that calls for a change of a plan. The README states the rules.

import { HIATUS_TYPES, type ProgressionId } from '@app/core/enumerations';
import { annotationsOf } from '../../calendar/annotations';
import { addDays, dayOf, localTime, type Rider, todayOf } from '../../calendar/days';
import type { ServiceRequest } from '../../server/Resource';
import { settingsOf } from '../../settings/settings';
import type { Unstamped } from '../../synchronisation/rows';
import { plannedActivitiesOf, type PlannedActivity } from '../../tables/PlannedActivity';
import { type CustomPlan, newsBeginsOf, overlaps, withInput } from '../CustomPlan';
import { isLongBreak, lastEasyDayAfter } from '../dayRules';
import type { Proposal } from '../layOut';
import { type Vacation, vacationOf } from '../planInput';
import { activitiesOfPlan } from '../planRows';
import { overriding, proposeChanges } from '../proposeChanges';
import { adaptLevels, openSessionsOf } from './adaptLevels';
import { easeDays } from './easeDays';
import { isForTheRoad } from './moveRides';
import { offerTest } from './offerTest';

/** An offer whose first change lies further ahead would tell the rider nothing about the coming training. */
const LATEST_START = 28;

export interface Adaptation {
  readonly before: CustomPlan;
  readonly after: CustomPlan;
  readonly changes: Proposal;
  readonly zones: readonly ProgressionId[];
  readonly missed: readonly Unstamped<PlannedActivity>[];
}

const latest = (...times: readonly string[]) => times.reduce((one, other) => (one > other ? one : other));

/** When the rider last skipped an adaptation, or an empty text. */
function lastSkippedAt(request: ServiceRequest): string {
  const dismissal = settingsOf(request).get('DismissAdaptPlan');
  return dismissal?.value ? dismissal.updated : '';
}

/** The plan laid around this time off, in place of what it knew under the same id. Null takes the time off out. */
export function withTimeOff(plan: CustomPlan, id: string, timeOff: Vacation | null): CustomPlan {
  const others = plan.input.vacations.filter((each) => each.id !== id);
  const isInside = timeOff && overlaps(plan, timeOff.startDate, timeOff.endDate);
  return withInput(plan, { vacations: isInside ? [...others, timeOff] : others });
}

/**
 * Whether the rider has said of all these days how the plan is to follow them. Devices ask that of whoever changes time
 * off to which the plan was adapted, if it begins on another day, or if training lies in what is left of it.
 */
function isAnswered(rider: Rider, { input }: CustomPlan, { id, startDate, endDate }: Vacation, saved: string): boolean {
  const known = input.vacations.find((each) => each.id === id);
  const takesTraining = plannedActivitiesOf(rider)
    .all()
    .some(({ customPlanId, date }) => customPlanId && date >= latest(startDate, saved) && date <= endDate);
  const wasAsked = known?.adaptAroundVacation && (known.startDate !== startDate || takesTraining);
  return !!known && (wasAsked || (known.startDate <= startDate && endDate <= known.endDate));
}

/** What the plan would have held during the long breaks that have ended since a day. */
function lostToBreaks(rider: Rider, plan: CustomPlan, firstDay: string): Unstamped<PlannedActivity>[] {
  const breaks = plan.input.vacations.filter(
    (each) =>
      each.adaptAroundVacation && isLongBreak(each) && each.endDate >= firstDay && each.endDate < todayOf(rider),
  );
  if (breaks.length === 0) return [];
  return activitiesOfPlan(plan).dropped.filter(
    ({ id, date }) =>
      breaks.some(({ startDate, endDate }) => startDate <= date && date <= endDate) &&
      !plannedActivitiesOf(rider).get(id),
  );
}

/** Null when the plan can stay as it is. Nothing is stored. */
export function proposeAdaptation(request: ServiceRequest, before: CustomPlan): Adaptation | null {
  const today = todayOf(request);
  const open = openSessionsOf(request, before);
  const skippedAt = lastSkippedAt(request);
  // The oldest time stamp among the coming sessions tells when the plan was put on the calendar.
  const [madeAt] = open.flatMap(({ stored }) => (stored.date >= today ? stored.updated : [])).toSorted();
  if (!madeAt) return null;
  const since = latest(newsBeginsOf(request).get(before.id) ?? madeAt, skippedAt);
  const firstDay = dayOf(localTime(request, since));
  const missed = [
    ...lostToBreaks(request, before, firstDay),
    ...open
      .map(({ stored }) => stored)
      .filter((planned) => planned.date >= firstDay && planned.date < today && !isForTheRoad(planned)),
  ].toSorted((a, b) => a.date.localeCompare(b.date));

  const { plan, zones, saved } = adaptLevels(request, before, open, { since, missed });
  const after = annotationsOf(request)
    .all()
    .filter(({ typeId, updated }) => HIATUS_TYPES.includes(typeId) && updated > since)
    .map((annotation) => ({ timeOff: vacationOf(annotation), saved: dayOf(localTime(request, annotation.updated)) }))
    .filter(({ timeOff, saved }) => lastEasyDayAfter(timeOff) >= today && !isAnswered(request, before, timeOff, saved))
    .reduce((each, { timeOff }) => withTimeOff(each, timeOff.id, timeOff), plan);
  const forTimeOff = after === plan ? { saved: [], deleted: [] } : proposeChanges(request, plan, after);
  const forFitness = overriding({ saved, deleted: [] }, offerTest(request, before, open, { since, skippedAt }));
  const changes = easeDays(request, open, overriding(forFitness, forTimeOff), {
    since,
    basis: after.basis,
  });
  const isSoon = ({ date }: Unstamped<PlannedActivity>) => date <= addDays(today, LATEST_START);
  // All of this is old news once it is accepted, so an offer that begins soon contains the changes far ahead too.
  const isDue =
    forTimeOff.saved.length + forTimeOff.deleted.length > 0 || [...changes.saved, ...changes.deleted].some(isSoon);
  return isDue ? { before, after, changes, zones, missed } : null;
}
