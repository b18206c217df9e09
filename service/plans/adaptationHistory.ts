// What each accepted adaptation did to a plan, as its rider can look it up.

import { mapify } from '@app/core/tools/collections';
import { randomUUID } from 'node:crypto';
import { calendarAnswer } from '../calendar/changes';
import type { Rider } from '../calendar/days';
import { toPascalCase } from '../server/keyCase';
import { found, type Resource, type ServiceRequest } from '../server/Resource';
import { type Owner, tablePerMember } from '../store/Store';
import type { Unstamped } from '../synchronisation/rows';
import { plannedActivitiesOf, type PlannedActivity } from '../tables/PlannedActivity';
import { customPlansOf } from './CustomPlan';
import type { Proposal } from './layOut';

type Version = Pick<PlannedActivity, 'date' | 'name' | 'workoutId'>;

interface AcceptedAdaptation {
  readonly id: string;
  readonly customPlanId: string;
  readonly date: string;
  readonly changes: readonly {
    readonly plannedActivityId: string;
    /** Null for an activity that was added. */
    readonly from: Version | null;
    /** Null for an activity that was removed. */
    readonly to: Version | null;
  }[];
}

const historyOf = tablePerMember<AcceptedAdaptation>('AdaptationHistory');

const versionOf = ({ date, name, workoutId }: Unstamped<PlannedActivity>): Version => ({ date, name, workoutId });

/** To be called before the changes are made. */
export function keepAdaptation(request: ServiceRequest, customPlanId: string, { saved, deleted }: Proposal): void {
  const storedVersion = (id: string) => {
    const stored = plannedActivitiesOf(request).get(id);
    return stored ? versionOf(stored) : null;
  };
  const changes = [
    ...saved.map((each) => ({ plannedActivityId: each.id, from: storedVersion(each.id), to: versionOf(each) })),
    ...deleted.map((each) => ({ plannedActivityId: each.id, from: versionOf(each), to: null })),
  ];
  const id = randomUUID();
  historyOf(request).set(id, { id, customPlanId, date: new Date().toISOString(), changes });
}

/** What the last accepted adaptation of the plan has changed, as the calendar holds it now. */
export function lastAdaptationOf(owner: Owner, planId: string) {
  const last = historyOf(owner)
    .all()
    .findLast(({ customPlanId }) => customPlanId === planId);
  if (!last) return undefined;
  const activities = plannedActivitiesOf(owner);
  const ids = last.changes.map(({ plannedActivityId }) => plannedActivityId);
  const { Activities, Annotations } = calendarAnswer(
    owner,
    ids.flatMap((id) => activities.get(id) ?? []),
    {},
  );
  return { Activities: { AddedOrModified: Activities, Deleted: ids.filter((id) => !activities.get(id)) }, Annotations };
}

/** Tells whether a planned activity is as an accepted adaptation has left it. */
export function adaptedActivities(owner: Owner): (planned: Unstamped<PlannedActivity>) => boolean {
  const changes = historyOf(owner)
    .all()
    .flatMap((adaptation) => adaptation.changes);
  const lastOf = mapify(changes, ({ plannedActivityId }) => plannedActivityId);
  return ({ id, workoutId, name }) => {
    const to = lastOf.get(id)?.to;
    return to?.workoutId === workoutId && to.name === name;
  };
}

/** The workouts that accepted adaptations have put on the calendar since a day, even if they have left it again. */
export const workoutsAcceptedSince = (rider: Rider, day: string): (number | null)[] =>
  historyOf(rider)
    .all()
    .filter(({ date }) => date >= day)
    .flatMap(({ changes }) => changes.map(({ to }) => to?.workoutId ?? null));

function history(request: ServiceRequest, { id, activityId }: { id?: string; activityId?: string }) {
  if (id !== undefined) found(customPlansOf(request).get(id), 'plan');
  const adaptations = historyOf(request)
    .all()
    .filter(({ customPlanId }) => id === undefined || customPlanId === id)
    .map(({ changes, ...rest }) => ({
      ...rest,
      changes: changes.filter(({ plannedActivityId }) => !activityId || plannedActivityId === activityId),
    }))
    .filter(({ changes }) => changes.length > 0)
    .toSorted((one, other) => other.date.localeCompare(one.date));
  return { body: request.wantsCamelCase ? adaptations : toPascalCase(adaptations) };
}

export const adaptationHistoryResources: readonly Resource[] = [
  { path: 'v1/customplans/history', get: (request) => history(request, {}) },
  { path: 'v1/customplans/:id/history', get: (request) => history(request, request.parameters) },
  { path: 'v1/customplans/:id/history/:activityId', get: (request) => history(request, request.parameters) },
];
