// The resources with which riders build and edit their plans.

import { CustomPlanVolume } from '@app/core/enumerations';
import { preciseRound, sum } from '@app/core/tools/numbers';
import { isDeepStrictEqual } from 'node:util';
import { addDays, dayIn, todayOf, writtenDay } from '../calendar/days';
import { adaptedPlan, toPlanModel } from '../catalogue/Plan';
import { workoutCatalogue } from '../catalogue/workouts';
import { levelsOf } from '../levels/updateLevels';
import { integerText, list, orNull, record, text, textId } from '../server/input';
import { type Answer, found, type Resource, type ServiceRequest } from '../server/Resource';
import { inAskedCase, synchronised } from '../synchronisation/synchronised';
import { activitiesOf } from '../tables/Activity';
import { plannedActivitiesOf } from '../tables/PlannedActivity';
import { addPlan, planToAdd, wholePlanAnswer } from './addPlan';
import { basisOf, beginAtExperience, raceBefore } from './basis';
import { blocksOf } from './blocks';
import { changePlan, changesAnswer, joinChanges, type PlanChanges } from './changePlan';
import { currentPlans, type CustomPlan, customPlansOf, isAdHoc, overlaps, planForRace, withInput } from './CustomPlan';
import { draftPlan, isRide } from './draftPlan';
import {
  afterRiddenWeeks,
  withBlockOf,
  withChangesOnBlocks,
  withRace,
  withRacesAsOn,
  withStart,
  withTriathlonMasters,
} from './editPlan';
import {
  claimEvents,
  racesOnCalendar,
  readSentEvents,
  saveSentEvents,
  timeOffSince,
  toEventModels,
  withoutZone,
} from './planEvents';
import { eventsOf, type PlanInput, readPlanInput } from './planInput';
import { idIn, planPhasesOf } from './planRows';
import { toInputModel, toPreview } from './preview';

const readEdit = record({ input: readPlanInput, editPhaseDate: orNull(writtenDay) });
const readNewId = record({ customPlanId: orNull(textId) });
const readName = record({ updatedName: text(500) });
const readStarts = list(record({ id: textId, start: writtenDay }), 100);

const RECENT_WEEKS = 6;
const VOLUMES = [
  { volume: CustomPlanVolume.Low, hours: 3.5 },
  { volume: CustomPlanVolume.Mid, hours: 5 },
  { volume: CustomPlanVolume.High, hours: 9 },
];
const LAST_DAY = '9999-12-31T00:00:00.000Z';

const sentInput = ({ body }: ServiceRequest) => readEdit(body).input;
const planWithId = (request: ServiceRequest, id: unknown) =>
  found(customPlansOf(request).get(textId(id, 'customPlanId')), 'plan');
const namedPlan = (request: ServiceRequest) => planWithId(request, request.query.get('customPlanId'));
const answer = (request: ServiceRequest, ...changes: PlanChanges[]) => ({
  body: changesAnswer(request, joinChanges(...changes)),
});

/** Makes a handler that changes the named plan. */
const editing = (edit: (plan: CustomPlan, request: ServiceRequest) => CustomPlan) => (request: ServiceRequest) => {
  const plan = namedPlan(request);
  return answer(request, changePlan(request, plan, edit(plan, request)));
};

/** Lays the input out as saving it would. The id is that of the edited plan, or the one that a new plan will get. */
function preview(request: ServiceRequest): Answer {
  const input = readPlanInput(request.body);
  const edited = customPlansOf(request).get(request.query.get('customPlanId') ?? '');
  const plan = edited
    ? withBasis(request, edited, withInput(edited, afterRiddenWeeks(edited, input, todayOf(request))))
    : planToAdd(request, input).plan;
  return { body: toPreview(draftPlan(plan), input) };
}

/**
 * An edited plan keeps the levels for which it was made, unless the rider names another experience. It follows what has
 * become of the race before it, and with another start that can be another race.
 */
function withBasis(request: ServiceRequest, before: CustomPlan, after: CustomPlan): CustomPlan {
  const { input } = after;
  const basis =
    input.experienceLevel === before.input.experienceLevel
      ? { ...before.basis, raceBefore: raceBefore(request, input) }
      : basisOf(request, input);
  return { ...after, basis };
}

/** A wizard gives its plan an id, so that a second attempt after a lost answer changes the plan that the first has made. */
function save(request: ServiceRequest): Answer {
  const input = sentInput(request);
  const { customPlanId } = readNewId(request.body);
  if (customPlanId && customPlansOf(request).get(customPlanId)) {
    update({ ...request, query: new URLSearchParams({ customPlanId }) });
    return { body: wholePlanAnswer(request, customPlansOf(request).get(customPlanId)!) };
  }
  saveSentEvents(request, readSentEvents(request.body));
  const plan = addPlan(request, input, customPlanId ?? undefined);
  claimEvents(request, plan);
  return { body: wholePlanAnswer(request, plan) };
}

function updateBlock(request: ServiceRequest, plan: CustomPlan, sent: PlanInput, day: string): Answer {
  const block = found(
    blocksOf(plan.input).find(({ start, end }) => start <= day && day <= end),
    'block',
  );
  const resets = (each: string) => block.start <= each && each <= block.end;
  const edited = withBlockOf(plan, sent, block);
  const after = withInput(edited, afterRiddenWeeks(plan, edited.input, todayOf(request)));
  return answer(request, changePlan(request, plan, after, { resets }));
}

function update(request: ServiceRequest): Answer {
  const before = namedPlan(request);
  const { input, editPhaseDate } = readEdit(request.body);
  if (editPhaseDate) return updateBlock(request, before, input, editPhaseDate);

  const events = readSentEvents(request.body);
  const changed = saveSentEvents(request, events);
  const sent = withChangesOnBlocks(withInput(before, afterRiddenWeeks(before, input, todayOf(request))));
  // After a race was edited on the calendar, a device sends the plan back as it is, without any event.
  const isSentBack =
    Object.values(events).flat().length === 0 && isDeepStrictEqual(eventsOf(input), eventsOf(before.input));
  const edited = isSentBack ? withRacesAsOn(racesOnCalendar(request), sent) : sent;
  const after = withBasis(request, before, edited);
  if (input.experienceLevel !== before.input.experienceLevel) beginAtExperience(request, input);
  const marks = { saved: [], deleted: [], annotations: { changed, deleted: [] } };
  return answer(request, changePlan(request, before, after), claimEvents(request, after), marks);
}

/** Where an adaptation or the rider has put another workout on the calendar, that one is shown. */
function fetchPlan(request: ServiceRequest): Answer {
  const plan = namedPlan(request);
  const draft = draftPlan(plan);
  const sessions = draft.sessions.map((session) => {
    const stored = plannedActivitiesOf(request).get(idIn(plan, session.key));
    const workout = workoutCatalogue().workouts.get(stored?.workoutId ?? 0);
    return workout && isRide(session) ? { ...session, workout } : session;
  });
  const own = eventsOf(plan.input).flatMap(({ id, stageEventId }) => stageEventId ?? id);
  const races = racesOnCalendar(request).filter(({ id, plannedActivityGroupId: group }) => own.includes(group ?? id));
  const { events: Events, stageEvents: StageEvents } = toEventModels(request, races);
  // Plans were once stored with changes that had stayed behind when the start was moved.
  const Input = toInputModel(withChangesOnBlocks(plan).input);
  return { body: { ...toPreview({ ...draft, sessions }, plan.input), Input, Events, StageEvents } };
}

function fetchAdHocPlan(request: ServiceRequest): Answer {
  const groupId = textId(request.query.get('plannedActivityGroupId'), 'plannedActivityGroupId');
  const { id, input } = found(
    customPlansOf(request)
      .all()
      .find((plan) => isAdHoc(plan) && plan.plannedActivityGroupId === groupId),
    'plan',
  );
  return { body: { CustomPlanId: id, Input: toInputModel(input) } };
}

function moveStarts(request: ServiceRequest): Answer {
  // To lay a plan out takes time, so each is moved only once.
  const starts = new Map(readStarts(request.body).map(({ id, start }) => [id, start]));
  const changes = [...starts].map(([id, start]) => {
    const plan = planWithId(request, id);
    const moved = withBasis(request, plan, withStart(plan, start));
    // A plan that was made today may change its past days too, because the rider never trained by them.
    const today = todayOf(request);
    return changePlan(request, plan, moved, { from: plan.created === today ? '' : today });
  });
  return answer(request, ...changes);
}

function addRace(request: ServiceRequest): Answer {
  const id = textId(request.query.get('plannedActivityId'), 'plannedActivityId');
  const race = found(plannedActivitiesOf(request).get(id), 'planned activity');
  const before = found(planForRace(request, race), 'plan');
  const ridden = withInput(before, afterRiddenWeeks(before, before.input, todayOf(request)));
  const after = withBasis(request, before, withRace(ridden, race));
  const { body } = answer(request, changePlan(request, before, after), claimEvents(request, after));
  return { body: { ...body, CustomPlanId: after.id } };
}

function existingEvents(request: ServiceRequest): Answer {
  const start = dayIn(request, 'startDate');
  const races = racesOnCalendar(request);
  const begun = new Set(races.flatMap(({ date, plannedActivityGroupId: group }) => (date < start && group) || []));
  const coming = races.filter(({ date, plannedActivityGroupId: group }) => date >= start && !begun.has(group ?? ''));
  const { events: Events, stageEvents: StageEventModels } = toEventModels(request, coming);
  return { body: { Events, StageEventModels } };
}

/** The volume whose hours a week, as the wizard names them, come nearest to what the rider has done of late. */
function recommendVolume(request: ServiceRequest) {
  const since = addDays(todayOf(request), -7 * RECENT_WEEKS);
  const recent = activitiesOf(request)
    .all()
    .filter(({ dateTime }) => dateTime >= since);
  const hoursPerWeek = sum(recent.map(({ duration }) => duration)) / 3600 / RECENT_WEEKS;
  const distance = ({ hours }: { hours: number }) => Math.abs(hours - hoursPerWeek);
  const { volume } = VOLUMES.toSorted((one, other) => distance(one) - distance(other))[0]!;
  return { Volume: volume, HoursPerWeek: preciseRound(hoursPerWeek, 1) };
}

/** The earliest plan that has not ended and has a day in the span. */
const planIn = (request: ServiceRequest, from: string, to: string) =>
  currentPlans(request).find((plan) => overlaps(plan, from, to));

const toListModel = ({ id, plannedActivityGroupId, input, end }: CustomPlan) => ({
  id,
  plannedActivityGroupId,
  name: input.name,
  start: withoutZone(input.startDate),
  end: withoutZone(end),
  discipline: input.discipline,
  experienceLevel: input.experienceLevel,
  volume: input.defaultVolume,
  autoUpdateApplied: false,
  adHocPlanId: input.adHocPlanId,
});

/** A plan of the catalogue with workouts at the rider's levels. */
function fetchCataloguePlan(request: ServiceRequest): Answer {
  const levels = levelsOf(request);
  const plan = adaptedPlan(integerText(request.parameters.id, 'id'), (zone) => levels.get(zone)?.rungmark ?? 1);
  return { body: inAskedCase(request, toPlanModel(plan)) };
}

export const blueprintResources: readonly Resource[] = [
  { path: 'v2/plans/adapted-ad-hoc-plan/:id', get: fetchCataloguePlan },
  { path: 'v1/customplans/current', get: (request) => ({ body: currentPlans(request).map(toListModel) }) },
  {
    path: 'v1/customplans/overlapping-plan',
    get: (request) => ({
      body: { CustomPlanId: planIn(request, dayIn(request, 'startDate'), dayIn(request, 'endDate'))?.id ?? null },
    }),
  },
  synchronised('v1/customplanphases', planPhasesOf),
  { path: 'v2/blueprint/preview', post: preview },
  { path: 'v2/blueprint/custom-plan/', post: save },
  { path: 'v2/blueprint/custom-plan', get: fetchPlan, put: update },
  { path: 'v2/blueprint/ad-hoc-plan', get: fetchAdHocPlan, put: update },
  { path: 'v2/blueprint/recommended-volume', get: (request) => ({ body: recommendVolume(request) }) },
  {
    // An ad hoc plan cannot take over days of a plan that was built for the rider.
    path: 'v2/blueprint/check-custom-plan-modification',
    get: (request) => {
      const from = dayIn(request, 'afterAndIncluding');
      const to = request.query.has('endDate') ? dayIn(request, 'endDate') : LAST_DAY;
      const isCustom = (plan: CustomPlan) => !isAdHoc(plan) && overlaps(plan, from, to);
      return { body: { WouldDisableModification: currentPlans(request).some(isCustom) } };
    },
  },
  {
    path: 'v2/blueprint/toggle-masters',
    put: editing((plan, request) => withInput(plan, { useMastersPlan: sentInput(request).useMastersPlan })),
  },
  {
    path: 'v2/blueprint/reapply-tri-masters-plan',
    put: editing((plan, request) => withTriathlonMasters(plan, sentInput(request).useMastersPlan, todayOf(request))),
  },
  {
    // A rider who changes both the name and the mode sends only this request.
    path: 'v2/blueprint/ftp-evaluation-mode',
    put: editing((plan, request) => {
      const { name, ftpEvaluationMode } = sentInput(request);
      return withInput(plan, { name, ftpEvaluationMode });
    }),
  },
  {
    path: 'v2/blueprint/custom-plan-name',
    post: editing((plan, { body }) => withInput(plan, { name: readName(body).updatedName })),
  },
  { path: 'v2/blueprint/start-date', post: moveStarts },
  { path: 'v2/blueprint/add-race', put: addRace },
  { path: 'v2/blueprint/existing-events', get: existingEvents },
  {
    path: 'v2/blueprint/existing-vacations',
    get: (request) => ({ body: timeOffSince(request, dayIn(request, 'startDate')).map(({ id }) => ({ Id: id })) }),
  },
];
