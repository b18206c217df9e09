/*
 * Answers requests that concern several calendar entries at once: adding a catalogue plan,
 * deleting a group, and saving a stage race. A group id is shared by activities, annotations and
 * perhaps a plan, so a deletion goes through these in turn and decides for each whether it goes or
 * stays without the group. The answers carry the changed annotations, so that the device can
 * follow.
 */
import {
  CustomPlanDiscipline,
  CustomPlanExperienceLevel,
  FtpEvaluationMode,
  HIATUS_TYPES,
} from '@app/core/enumerations';
import { planById } from '../../assets/plans/catalogue';
import { type Annotation, annotationsOf } from '../calendar/annotations';
import {
  activitiesInGroup,
  calendarAnswer,
  deletePlannedActivities,
  NO_ID,
  savePlannedActivity,
} from '../calendar/changes';
import { addDays, mondayOf, writtenDay } from '../calendar/days';
import { readRace, saveStageRace } from '../calendar/stageRaces';
import { addPlan, wholePlanAnswer } from '../plans/addPlan';
import { customPlansOf, groupAround, planWithout, raceOffer } from '../plans/CustomPlan';
import { claimEvents, timeOffSince } from '../plans/planEvents';
import { readPlanInput, readTrainingDays } from '../plans/planInput';
import { updatePlanPhases } from '../plans/planRows';
import { flag, integer, or, readOwnRow, record, textId } from '../server/input';
import { type Answer, found, type Resource, type ServiceRequest } from '../server/Resource';
import { storeRow } from '../synchronisation/rows';
import { isDone, plannedActivitiesOf } from '../tables/PlannedActivity';

const readScheduling = record({
  planId: integer(),
  /** Any day of the first week. */
  startingWeek: writtenDay,
  trainingDays: readTrainingDays,
  adaptForHiatus: or(flag, false),
  ftpEvaluationMode: or(integer(0, 1), FtpEvaluationMode.Automatic),
});

/** Puts a plan of the catalogue on the calendar, as an ad hoc plan. */
function addCataloguePlan(request: ServiceRequest): Answer {
  const { planId, startingWeek, trainingDays, adaptForHiatus, ftpEvaluationMode } = readOwnRow(request, readScheduling);
  const { name, weeks, volume, isMasters } = found(planById(planId), 'plan');
  const startDate = mondayOf(startingWeek);
  // The end is the Monday of the last week, not its last day: a plan of 12 weeks ends 77 days
  // after its start.
  const input = readPlanInput({
    name,
    startDate,
    adHocPlanId: planId,
    discipline: CustomPlanDiscipline.AdHocPlan,
    experienceLevel: CustomPlanExperienceLevel.Mid,
    defaultVolume: volume,
    useMastersPlan: isMasters,
    noGoalEvents: { end: addDays(startDate, 7 * (weeks.length - 1)) },
    defaultTrainingDays: trainingDays,
    vacations: adaptForHiatus ? timeOffSince(request, startDate) : [],
    ftpEvaluationMode,
  });
  const plan = addPlan(request, input);
  claimEvents(request, plan);
  return { body: wholePlanAnswer(request, plan) };
}

/** Removes a plan, a stage race or a triathlon. Races, time off and what was done stay when their plan is removed. */
function deleteGroup(request: ServiceRequest): Answer {
  const groupId = textId(request.query.get('groupId'), 'groupId');
  // Read before anything is deleted, since the answer below still needs the first activity to find
  // the plan that it belonged to.
  const activities = activitiesInGroup(request, groupId);
  const plans = customPlansOf(request);
  const plan = plans.all().find(({ plannedActivityGroupId }) => plannedActivityGroupId === groupId);
  // Only a plan spares what is done. In a group without a plan, such as a stage race, done
  // activities go as well.
  deletePlannedActivities(request, plan ? activities.filter((activity) => !isDone(activity)) : activities);
  if (plan) {
    plans.delete(plan.id);
    updatePlanPhases(request);
    // What is still there may point to the plan by its id, by the group or by both, and either is
    // enough to be cut loose. An activity in a different group, such as a stage of a race within
    // the plan, loses the plan but keeps that group.
    for (const kept of plannedActivitiesOf(request).all()) {
      const { customPlanId, plannedActivityGroupId: group } = kept;
      if (customPlanId !== plan.id && group !== groupId) continue;
      savePlannedActivity(request, {
        ...kept,
        customPlanId: null,
        plannedActivityGroupId: group === groupId ? null : group,
      });
    }
  }
  const annotations = annotationsOf(request);
  // This list is taken once, before time off gets another group below. The last loop therefore
  // still sees the rows as they were, and tells by type which to delete.
  const ofGroup = annotations.all().filter(({ plannedActivityGroupId }) => plannedActivityGroupId === groupId);
  const timeOff = ofGroup.filter(({ typeId }) => HIATUS_TYPES.includes(typeId));
  for (const annotation of timeOff) {
    // Another plan may keep the same days free.
    const plannedActivityGroupId = groupAround(request, annotation.id);
    // Time off is stored again rather than deleted, with the group found for it or none.
    storeRow<Annotation>(annotations, { ...annotation, plannedActivityGroupId });
  }
  for (const { id, typeId } of ofGroup) if (!HIATUS_TYPES.includes(typeId)) annotations.delete(id);
  const { Annotations } = calendarAnswer(request, [], { changed: timeOff.map(({ id }) => id) });
  // The id offers to adapt the plan that has lost a race.
  const planId = plan ? null : (activities[0]?.customPlanId ?? planWithout(request, groupId));
  // After a plan is deleted there is none to adapt, so the answer holds NO_ID. Otherwise the plan
  // of the first activity counts, and the search by group is used only when that gives nothing.
  return { body: { Annotations, CustomPlanId: planId ?? NO_ID } };
}

export const plannedActivityGroups: Resource = {
  path: 'v2/plannedactivitygroups',
  post: addCataloguePlan,
  delete: deleteGroup,
};

export const stageRaces: Resource = {
  path: 'v1/calendarscheduling/stage-race',
  put: (request) => {
    const sent = readOwnRow(request, readRace);
    // A device sends stages without their plan.
    const planOf = (id: string) => plannedActivitiesOf(request).get(id)?.customPlanId ?? null;
    // The plan is looked up in the stored rows, so this has to come before the save. A stage that
    // is new has no row yet and gets null.
    const activities = sent.activities.map((stage) => ({ ...stage, customPlanId: planOf(stage.id) }));
    const { stages, mark } = saveStageRace(request, { ...sent, activities });
    // The mark of the race is named as changed, so that its annotation is part of the answer along
    // with the stages.
    return { body: { ...calendarAnswer(request, stages, { changed: [mark.id] }), ...raceOffer(request, stages) } };
  },
};
