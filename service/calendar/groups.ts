/*
 * Puts a training plan on the rider's calendar, and takes whole groups off it again. Adding turns
 * the plan's workouts and other activities into dated entries on the weekdays that the rider
 * chose, then adds annotations for the plan's start and for weeks with tips. All these rows share
 * one new `plannedActivityGroupId`, and deletion finds them by that id alone. Dates are counted
 * from `startingWeek`, which stands for weekday 0 of the first week.
 */
import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import { ActivityType, AnnotationTypes, HIATUS_TYPES, StressEstimateType } from '@app/core/enumerations';
import { adaptedPlan, type Plan } from '../catalogue/Plan';
import { workoutCatalogue } from '../catalogue/workouts';
import { calendarTime, flag, integer, list, or, orNull, readOwnRow, record, seconds, textId } from '../server/input';
import { type Answer, found, type Resource, type ServiceRequest } from '../server/Resource';
import type { Owner } from '../store/Store';
import { storeRow } from '../synchronisation/rows';
import { type Annotation, annotationsOf, readAnnotation } from './annotations';
import { activitiesInGroup, calendarAnswer, deletePlannedActivities, NO_ID, savePlannedActivity } from './changes';
import { addDays } from './days';
import { planWorkout } from './plannedActivities';
import { readPlannedActivity } from './PlannedActivity';

/**
 * `day` only identifies the entry within the plan. The weekday on which it lands is the position
 * of its list in `trainingDays`.
 */
const readTrainingDay = record({
  /** The plan's own weekday of the entry. */
  day: integer(0, 6),
  activityType: integer(),
  useOutsideAlternatives: or(flag, false),
  timeOfDay: orNull(seconds(1)),
});

const readScheduling = record({
  planId: integer(),
  startingWeek: calendarTime,
  /** From Monday to Sunday, the plan's entries that the rider wants on that day. */
  trainingDays: or(list(list(readTrainingDay, 20), 7), []),
  adaptForHiatus: or(flag, false),
});

type Scheduling = ReturnType<typeof readScheduling>;

/** The plan's entries on the weekdays that the rider chose for them, as outside versions where those were chosen. */
function entriesOf(plan: Plan, { startingWeek, trainingDays }: Scheduling) {
  const { workouts } = workoutCatalogue();
  // The position in this sorted list, not the `sortOrder` itself, says how many weeks after the
  // start a week lies, so the numbering may start anywhere or have gaps.
  const weeks = plan.weeks.map(({ sortOrder }) => sortOrder).toSorted((a, b) => a - b);
  const choices = trainingDays.flatMap((entries, weekday) => entries.map((entry) => ({ ...entry, weekday })));
  const place = ({ week, dayOfWeek }: { week: number; dayOfWeek: number }, type: ActivityType) => {
    // The weekday and the type together pick the choice, and the first match counts. Without a
    // match, the entry keeps the plan's weekday, has no time of day and stays an inside ride.
    const choice = choices.find(({ day, activityType }) => day === dayOfWeek && activityType === type);
    // With weeks [1, 2, 3], an entry of week 2 that was moved to weekday 4 lands 7 * 1 + 4 = 11
    // days after `startingWeek`.
    const date = addDays(startingWeek, 7 * weeks.indexOf(week) + (choice?.weekday ?? dayOfWeek));
    const fields = { date, type, timeOfDay: choice?.timeOfDay ?? null, originalDayOfWeek: dayOfWeek };
    return { fields, isOutside: choice?.useOutsideAlternatives };
  };
  const rides = plan.workouts.map((item) => {
    const { fields, isOutside } = place(item, ActivityType.Cycling);
    const inside = found(workouts.get(item.id), 'workout');
    // Where no outside version is found, the ride falls back to the inside workout and
    // `originalWorkoutId` stays null. Otherwise that field keeps the inside id, since `workoutId`
    // then names the outside version.
    const outside = isOutside ? workouts.get(inside.outsideEquivalentId ?? 0) : undefined;
    return { ...fields, ...planWorkout(outside ?? inside), originalWorkoutId: outside ? inside.id : null };
  });
  const others = plan.planActivities.map((item) => ({
    ...place(item, item.activityType).fields,
    name: item.name,
    notes: item.description,
    distance: item.distance,
    duration: item.duration,
    stressEstimateType: StressEstimateType.Uir,
    stressEstimateValue: item.intensityRating,
  }));
  return [...rides, ...others];
}

/** The start of the plan, and the tips of each week that has some. */
function marksOf(plan: Plan, { startingWeek }: Scheduling) {
  const weeks = plan.weeks.toSorted((a, b) => a.sortOrder - b.sortOrder);
  // The position counts weeks without tips too, so the third week is marked 14 days after the
  // start even if the second has no mark.
  return [
    { typeId: AnnotationTypes.PlanStart, date: startingWeek, title: plan.name, data: plan.id },
    ...weeks.flatMap(({ name: title, tips: text }, position) =>
      text ? { typeId: AnnotationTypes.PlanWeek, date: addDays(startingWeek, 7 * position), title, text } : [],
    ),
  ];
}

/**
 * Reads the absences once and returns a test for single days. An absence includes its first day
 * and excludes the moment at which it ends: two days from Monday, 172,800 seconds, cover Monday
 * and Tuesday but not Wednesday.
 */
function daysOff(owner: Owner): (day: string) => boolean {
  const absences = annotationsOf(owner)
    .all()
    .filter(({ typeId }) => HIATUS_TYPES.includes(typeId));
  return (day) =>
    absences.some(({ date, duration }) => day >= date && Date.parse(day) < Date.parse(date) + 1000 * duration);
}

/** Puts a plan of the catalogue on the calendar. With `adaptForHiatus`, what falls on days off is left out. */
function addPlan(request: ServiceRequest): Answer {
  const scheduling = readOwnRow(request, readScheduling);
  const plan = adaptedPlan(request, scheduling.planId);
  const group = { plannedActivityGroupId: crypto.randomUUID(), created: new Date().toISOString() };
  // A function, because each row needs an id of its own while the group and the creation time are
  // shared. The date is a placeholder for activities, whose entries bring their own.
  const blank = () => ({ ...group, id: crypto.randomUUID(), date: scheduling.startingWeek });
  const isOff = daysOff(request);
  // `entriesOf` builds the whole list before the first activity is saved. The entry is spread
  // last, so that its fields replace the defaults that the reader gives a blank activity.
  const activities = entriesOf(plan, scheduling)
    .filter(({ date }) => !(scheduling.adaptForHiatus && isOff(date)))
    .map((entry) => savePlannedActivity(request, { ...readPlannedActivity(blank()), ...entry }));
  // Days off do not affect the annotations: a week keeps its tips even when all its activities
  // were left out.
  const changed = marksOf(plan, scheduling).map((mark) => {
    const fields = readAnnotation({ ...blank(), ...mark, duration: '' });
    return storeRow(annotationsOf(request), { ...fields, duration: SINGLE_DAY_DURATION }).id;
  });
  return { body: calendarAnswer(request, activities, { changed }) };
}

/** Removes a plan, a stage race or a triathlon. Time off that belonged to it stays. */
function deleteGroup(request: ServiceRequest): Answer {
  const groupId = textId(request.query.get('groupId'), 'groupId');
  // Read before the deletion, because the answer still needs the first activity's `customPlanId`.
  // A group without activities is answered with `NO_ID`.
  const activities = activitiesInGroup(request, groupId);
  deletePlannedActivities(request, activities);
  const annotations = annotationsOf(request);
  for (const annotation of annotations.all()) {
    if (annotation.plannedActivityGroupId !== groupId) continue;
    // Time off only loses its link to the group, so the rest of its row is kept. Other annotations
    // of the group are deleted.
    if (HIATUS_TYPES.includes(annotation.typeId))
      storeRow<Annotation>(annotations, { ...annotation, plannedActivityGroupId: null });
    else annotations.delete(annotation.id);
  }
  return { body: { CustomPlanId: activities[0]?.customPlanId ?? NO_ID } };
}

export const plannedActivityGroups: Resource = { path: 'v2/plannedactivitygroups', post: addPlan, delete: deleteGroup };
