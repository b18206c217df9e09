// Changes many days of the calendar at once. What was done is neither moved nor deleted, and notes are left alone.

import { randomUUID } from 'node:crypto';
import { calendarAnswer, deletePlannedActivities, savePlannedActivity } from '../calendar/changes';
import { addDays, dayIn, daysBetween, writtenDay } from '../calendar/days';
import { followStages } from '../calendar/stageRaces';
import { integer, record, refuse } from '../server/input';
import type { Answer, Resource, ServiceRequest } from '../server/Resource';
import { isDone, plannedActivitiesOf, type PlannedActivity } from '../tables/PlannedActivity';

const days = integer(1, 366);
/** A year with three a day. Without a limit, copies of copies would soon hold everybody up. */
const MOST_COPIES = 1100;
const readShift = record({ startDate: writtenDay, days });
const readSpan = record({ oldDate: writtenDay, newDate: writtenDay, days });

/** The activities from one day up to, but not on, another. */
function activitiesIn(request: ServiceRequest, from: string, to?: string): PlannedActivity[] {
  return plannedActivitiesOf(request)
    .all()
    .filter(({ date }) => date >= from && (to === undefined || date < to));
}

function answerWith(request: ServiceRequest, saved: readonly PlannedActivity[], touched = saved): Answer {
  const groups = new Set(touched.map(({ plannedActivityGroupId }) => plannedActivityGroupId));
  const marks = [...groups].map((group) => followStages(request, group));
  const changed = marks.flatMap((mark) => mark.changed ?? []);
  return { body: calendarAnswer(request, saved, { changed, deleted: marks.flatMap((mark) => mark.deleted ?? []) }) };
}

function shift(request: ServiceRequest, activities: readonly PlannedActivity[], distance: number): Answer {
  const open = activities.filter((activity) => !isDone(activity));
  const moved = open.map((each) => savePlannedActivity(request, { ...each, date: addDays(each.date, distance) }));
  return answerWith(request, moved);
}

/** A copy belongs to no plan, race or room, and counts as not done. */
function copy(request: ServiceRequest): Answer {
  const { oldDate, newDate, days: length } = readSpan(request.body);
  const copied = activitiesIn(request, oldDate, addDays(oldDate, length));
  if (copied.length > MOST_COPIES) refuse('days', `a span with at most ${MOST_COPIES} activities`);
  const copies = copied.map((activity) =>
    savePlannedActivity(request, {
      ...activity,
      id: randomUUID(),
      created: new Date().toISOString(),
      date: addDays(activity.date, daysBetween(oldDate, newDate)),
      plannedActivityGroupId: null,
      customPlanId: null,
      originalDayOfWeek: null,
      isRecoveryWeek: false,
      groupWorkoutRoomId: null,
      workoutRecordId: null,
      isManualComplete: false,
      actualDistance: null,
      actualDuration: null,
      actualNotes: null,
      actualStressEstimateType: null,
      actualStressEstimateValue: null,
    }),
  );
  return answerWith(request, copies);
}

/** Clears the days from `startDate` to `endDate`, both included. */
function clear(request: ServiceRequest): Answer {
  const [from, to] = [dayIn(request, 'startDate'), dayIn(request, 'endDate')];
  const open = activitiesIn(request, from, addDays(to, 1)).filter((activity) => !isDone(activity));
  deletePlannedActivities(request, open);
  return answerWith(request, [], open);
}

export const weekResources: readonly Resource[] = [
  {
    // Moves everything from the start date on to earlier days.
    path: 'v1/calendarscheduling/pull',
    put: (request) => {
      const { startDate, days: distance } = readShift(request.body);
      return shift(request, activitiesIn(request, startDate), -distance);
    },
  },
  {
    path: 'v1/calendarscheduling/push',
    put: (request) => {
      const { startDate, days: distance } = readShift(request.body);
      return shift(request, activitiesIn(request, startDate), distance);
    },
  },
  { path: 'v1/calendarscheduling/copy', put: copy },
  {
    path: 'v1/calendarscheduling/move',
    put: (request) => {
      const { oldDate, newDate, days: length } = readSpan(request.body);
      return shift(request, activitiesIn(request, oldDate, addDays(oldDate, length)), daysBetween(oldDate, newDate));
    },
  },
  { path: 'v1/calendarscheduling/clear', put: clear },
];
