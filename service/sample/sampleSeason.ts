import { annotationsOf } from '../calendar/annotations';
import { updateLevels } from '../levels/updateLevels';
import { customPlansOf } from '../plans/CustomPlan';
import { updatePlanPhases } from '../plans/planRows';
import type { ServiceRequest } from '../server/Resource';
import type { Owner, Store } from '../store/Store';
import { activitiesOf, activityMetricsOf } from '../tables/Activity';
import { thresholdsOf, biometricsOf } from '../tables/measurements';
import { plannedActivitiesOf } from '../tables/PlannedActivity';
import { deleteRecording, recordingsOf } from '../tables/Recording';
import { classificationsOf, surveyResponsesOf } from '../tables/Survey';
import { favoritesOf } from '../workouts/workoutFavorites';
import { sampleRiders } from './sampleRiders';

/** A row that has changed several times at once is stamped some seconds ahead. */
const AHEAD = 10_000;

const NO_SEASON = '';
/** By member: the time up to which rows are the invented season's. Data of earlier versions may lack it. */
const seasonsOf = (data: Store) => data.table<string>('SampleSeason');

export function noteSampleSeason({ data, memberId }: Owner, hasSeason: boolean): void {
  seasonsOf(data).set(memberId, hasSeason ? new Date(Date.now() + AHEAD).toISOString() : NO_SEASON);
}

/**
 * False while what was invented for other data makes way for the season that this data has. Devices bring both together
 * when the data comes to its place only after a new service has been used there.
 */
export const takesInvented = ({ data, memberId }: Owner): boolean => seasonsOf(data).get(memberId) === NO_SEASON;

/** By member: whether a device has the season. */
const fetchedSeasonsOf = (data: Store) => data.table<true>('FetchedSampleSeason');

export function noteSeasonFetched({ data, memberId }: Owner): void {
  const fetched = fetchedSeasonsOf(data);
  if (seasonsOf(data).get(memberId) && !fetched.get(memberId)) fetched.set(memberId, true);
}

/**
 * An invented season makes way for a real one. What the rider has added to it or changed since then stays. So does the
 * whole season in a backup, or in data that has come back, because it is the one that the rider's devices have.
 */
export function removeSampleSeason(request: ServiceRequest, knownMark: string): void {
  const { data, memberId, accounts } = request;
  const end = seasonsOf(data).get(memberId);
  const isTheirs = fetchedSeasonsOf(data).get(memberId) || data.history.isRelatedTo(knownMark);
  if (!end || (isTheirs && !data.history.isFirstRun)) return;
  seasonsOf(data).set(memberId, NO_SEASON);
  const tables = [
    activitiesOf,
    activityMetricsOf,
    annotationsOf,
    plannedActivitiesOf,
    classificationsOf,
    surveyResponsesOf,
    thresholdsOf,
    biometricsOf,
  ];
  for (const tableOf of tables) {
    const table = tableOf(request);
    // An invented season that a device has from other data shares some ids with this one.
    for (const { id, updated } of table.all()) if (updated <= end) table.forget(id);
  }
  for (const id of recordingsOf(request).keys()) if (!activitiesOf(request).get(id)) deleteRecording(request, id);
  const groups = new Set(
    annotationsOf(request)
      .all()
      .map(({ plannedActivityGroupId }) => plannedActivityGroupId),
  );
  for (const plan of customPlansOf(request).all()) {
    if (!groups.has(plan.plannedActivityGroupId)) customPlansOf(request).delete(plan.id);
  }
  // Favourites are known by their workouts. With the oldest stamp, the rider's own choice replaces each of them.
  for (const favorite of favoritesOf(request).all()) {
    if (favorite.updated <= end) favoritesOf(request).set(favorite.id, { ...favorite, value: false, updated: OLDEST });
  }
  const { member } = sampleRiders.find((rider) => rider.member.Id === memberId)!;
  if (accounts.members.get(memberId)!.Updated <= end) accounts.members.set(memberId, member);
  updatePlanPhases(request);
  updateLevels(request);
}

const OLDEST = new Date(0).toISOString();
