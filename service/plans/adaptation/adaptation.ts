// The resources with which a plan adapts to the rider's rides and time off.

import { HIATUS_TYPES } from '@app/core/enumerations';
import { type Annotation, annotationsOf } from '../../calendar/annotations';
import { NO_ID } from '../../calendar/changes';
import { addDays, todayOf } from '../../calendar/days';
import { flag, integer, integerText, list, matching, or, record, textId } from '../../server/input';
import { type Answer, found, Refusal, type Resource, type ServiceRequest } from '../../server/Resource';
import { tablePerMember } from '../../store/Store';
import { storeRow } from '../../synchronisation/rows';
import { keepAdaptation, lastAdaptationOf } from '../adaptationHistory';
import { blocksOf } from '../blocks';
import { changePlan, changesAnswer, joinChanges, type PlanChanges } from '../changePlan';
import { currentPlans, customPlansOf, groupAround, newsBeginsOf } from '../CustomPlan';
import type { Proposal } from '../layOut';
import { claimEvents, withoutZone } from '../planEvents';
import { vacationOf } from '../planInput';
import { overriding } from '../proposeChanges';
import { adaptLevels, openSessionsOf } from './adaptLevels';
import { type Adaptation, proposeAdaptation, withTimeOff } from './proposeAdaptation';

/**
 * Sent to the device as a bare number. Missed workouts take precedence: RebuildPlan is the answer
 * when an adaptation exists but its missed list is empty, and None when there is no adaptation at
 * all.
 */
enum AdaptationType {
  None = 0,
  MissedWorkouts = 1,
  RebuildPlan = 2,
}

/** By plan: the fingerprint of the adaptation that was last offered. */
const offersOf = tablePerMember<string>('OfferedAdaptation');

/**
 * A body without this list means that no deletion is held back.
 */
const readAcceptance = record({ deletedWorkoutsToKeep: or(list(textId, 1000), []) });
/** False when the rider wants to train on during the time off. */
const readTimeOffAnswer = record({ adaptAroundVacation: or(flag, true) });
/**
 * Admits the two exact words, so that a misspelt value cannot pass for either an update or a
 * deletion.
 */
const readIsUpdate = matching(/^(true|false)$/, 'true or false');

const idsOf = (rows: readonly { readonly id: string }[]) => rows.map(({ id }) => id);
const namedPlan = (request: ServiceRequest) => found(customPlansOf(request).get(request.parameters.id!), 'plan');
const namedTimeOff = (request: ServiceRequest) => found(annotationsOf(request).get(request.parameters.id!), 'time off');
const answer = (request: ServiceRequest, ...changes: PlanChanges[]): Answer => ({
  body: changesAnswer(request, joinChanges(...changes)),
});
/**
 * Puts annotation ids into the shape of plan changes with no sessions in it, so that joinChanges
 * can merge them with what the plans return.
 */
const annotationChanges = (changed: readonly string[], deleted: readonly string[] = []): PlanChanges => ({
  saved: [],
  deleted: [],
  annotations: { changed, deleted },
});

/**
 * Two proposals count as the same when these fields agree in the same order. The ids of saved
 * sessions are part of it, so proposing again from unchanged data has to yield the same ids, or no
 * offer could be accepted. A change in another field of a session leaves the offer standing.
 */
const fingerprintOf = ({ saved, deleted }: Proposal) =>
  JSON.stringify([saved.map(({ id, date, name, workoutId }) => [id, date, name, workoutId]), idsOf(deleted)]);

/** The end of the block that holds the last change. Devices show the days up to it. */
function phaseEndOf({ after, changes }: Adaptation): string {
  // Needs at least one saved or deleted session. Dates are compared as text. With blocks ending on
  // the 7th and the 14th and a last change on the 10th, the result is the 14th; if no block
  // reaches that far, it is the date of the last change itself.
  const dates = [...changes.saved, ...changes.deleted].map(({ date }) => date).toSorted();
  const last = dates.at(-1)!;
  return blocksOf(after.input).find(({ end }) => end >= last)?.end ?? last;
}

function status(request: ServiceRequest): Answer {
  // Plans with nothing to adapt drop out, and the first of the rest is the one offered. Its
  // fingerprint is stored so that accept can tell whether the rider is agreeing to what was shown.
  const [adaptation] = currentPlans(request).flatMap((plan) => proposeAdaptation(request, plan) ?? []);
  if (adaptation) offersOf(request).set(adaptation.before.id, fingerprintOf(adaptation.changes));
  return describe(request, adaptation ?? null);
}

/**
 * Changes nothing in the store, which lets both the status and the overview use it. Without an
 * adaptation it still fills each field, with empty lists, zero or null.
 */
function describe(request: ServiceRequest, adaptation: Adaptation | null): Answer {
  const { saved = [], deleted = [] } = adaptation?.changes ?? {};
  const updated = new Date().toISOString();
  const stamped = saved.map((activity) => ({ ...activity, updated }));
  // Without an adaptation this also comes out as RebuildPlan, which is why the body checks for an
  // adaptation again before using it.
  const type = adaptation?.missed.length ? AdaptationType.MissedWorkouts : AdaptationType.RebuildPlan;
  return {
    body: {
      ...changesAnswer(request, { ...annotationChanges([]), saved: stamped, deleted }),
      CustomPlanId: adaptation?.before.id ?? NO_ID,
      AdaptationType: adaptation ? type : AdaptationType.None,
      EnergySystems: adaptation?.zones ?? [],
      PendingActivities: idsOf([...saved, ...deleted]),
      PhaseEndDate: adaptation ? withoutZone(phaseEndOf(adaptation)) : null,
      SkippedWorkoutCount: adaptation?.missed.length ?? 0,
      DeletedPlannedActivitiesRampTestDays: idsOf(deleted),
    },
  };
}

/** If another device has accepted an offer since, this one gets its changes. */
function accept(request: ServiceRequest): Answer {
  const plan = namedPlan(request);
  const offered = offersOf(request).get(plan.id);
  // A pending offer takes precedence over the history. Since adapt forgets the offer, a repeated
  // request lands here and gets the recorded changes instead of adapting the plan twice.
  const accepted = offered ? undefined : lastAdaptationOf(request, plan.id);
  if (accepted) return { body: accepted };
  const kept = new Set<string>(readAcceptance(request.body).deletedWorkoutsToKeep);
  const adaptation = proposeAdaptation(request, plan);
  // The proposal is worked out afresh and must match the offer. With neither an offer nor a
  // history, offered is undefined, equals no fingerprint, and the request is refused.
  if (!adaptation || fingerprintOf(adaptation.changes) !== offered)
    throw new Refusal(409, 'The adaptation that was offered no longer holds');
  return adapt(request, adaptation, kept);
}

function adapt(
  request: ServiceRequest,
  { before: plan, after, changes }: Adaptation,
  kept = new Set<string>(),
): Answer {
  // Sessions the rider keeps are taken out after the fingerprint check, so keeping some does not
  // invalidate the offer. If a, b and c were to go and b is kept, a and c are deleted, and the
  // same reduced list goes into the history and the plan.
  const deleted = changes.deleted.filter(({ id }) => !kept.has(id));
  keepAdaptation(request, plan.id, { ...changes, deleted });
  const stored = changePlan(request, plan, after, { changes: { ...changes, deleted } });
  const claimed = claimEvents(request, after);
  newsBeginsOf(request).set(plan.id, new Date().toISOString());
  offersOf(request).forget(plan.id);
  return answer(request, stored, claimed);
}

/**
 * Lays every plan around the time off as it stands now. Time off that is deleted, or has become a note, no longer keeps
 * its days free of training.
 */
function followTimeOff(request: ServiceRequest, annotation: Annotation, { isDeleted = false } = {}): Answer {
  const { id } = annotation;
  const { adaptAroundVacation } = readTimeOffAnswer(request.body);
  const isTimeOff = !isDeleted && HIATUS_TYPES.includes(annotation.typeId);
  // Null tells withTimeOff that this id no longer stands for time off.
  const timeOff = isTimeOff ? { ...vacationOf(annotation), adaptAroundVacation } : null;
  const changes = currentPlans(request).map((plan) => changePlan(request, plan, withTimeOff(plan, id, timeOff)));
  if (isDeleted) {
    annotationsOf(request).delete(id);
    return answer(request, ...changes, annotationChanges([], [id]));
  }
  storeRow<Annotation>(annotationsOf(request), { ...annotation, plannedActivityGroupId: groupAround(request, id) });
  return answer(request, ...changes, annotationChanges([id]));
}

function skip(request: ServiceRequest): Answer {
  if (!request.accounts.members.get(request.memberId)?.Roles.includes('Admin'))
    throw new Refusal(403, 'Only an administrator can skip days of a plan');
  const before = namedPlan(request);
  const days = integer(1, 7)(integerText(request.parameters.days, 'days'), 'days');
  const today = todayOf(request);
  const open = openSessionsOf(request, before);
  const coming = open.map(({ stored }) => stored).filter(({ date }) => date >= today);
  // The range starts today and excludes its end: 3 days from the 10th covers the 10th, 11th and
  // 12th. Open sessions before today are not counted as missed here, though adaptLevels still
  // receives them.
  const missed = coming.filter(({ date }) => date < addDays(today, days));
  const { plan: after, saved } = adaptLevels(request, before, open, { since: new Date().toISOString(), missed });
  const changes = overriding({ saved, deleted: [] }, { saved: [], deleted: missed });
  return answer(request, changePlan(request, before, after, { changes }));
}

export const adaptationResources: readonly Resource[] = [
  { path: 'v1/customplans/adapt/status', get: status },
  { path: 'v1/customplans/adapt/vacation/:id', put: (request) => followTimeOff(request, namedTimeOff(request)) },
  {
    path: 'v1/customplans/adapt/vacation/:id/revert',
    put: (request) => {
      const isDeleted = readIsUpdate(request.query.get('isUpdate'), 'isUpdate') === 'false';
      // Answered as a successful deletion without touching the plans, so a repeat is harmless. An
      // update has no such shortcut and must find its time off.
      const id = request.parameters.id!;
      // Another device may have deleted it, or the first answer was lost.
      if (isDeleted && !annotationsOf(request).get(id)) return answer(request, annotationChanges([], [id]));
      return followTimeOff(request, namedTimeOff(request), { isDeleted });
    },
  },
  { path: 'v1/customplans/:id/adapt', put: accept },
  {
    path: 'v1/customplans/:id/adapt/overview',
    // Stores no fingerprint, so looking at the overview does not make an offer that accept would
    // recognise.
    get: (request) => describe(request, proposeAdaptation(request, namedPlan(request))),
  },
  {
    // Missed workouts and time off are answered together in any case, so the last part of the path changes nothing.
    path: 'v1/customplans/:id/adapt/multiple/:value',
    // Applies whatever is proposed at this moment, without comparing it to an offer and with no
    // deletions held back. When there is nothing to adapt, the answer carries no changes.
    put: (request) => {
      const adaptation = proposeAdaptation(request, namedPlan(request));
      return adaptation ? adapt(request, adaptation) : answer(request);
    },
  },
  { path: 'v1/customplans/:id/skip/:days', put: skip },
];
