import { annotationsOf } from './calendar/annotations';
import { recurrencesOf } from './calendar/recurrences';
import { surveyOptions } from './catalogue/surveyOptions';
import { workoutCatalogue } from './catalogue/workouts';
import { levelsOf } from './levels/updateLevels';
import { noteSeasonFetched } from './sample/sampleSeason';
import { DAY, integerText, or } from './server/input';
import type { Resource } from './server/Resource';
import { toStubs } from './synchronisation/rows';
import { activitiesOf, activityMetricsOf, isRide } from './tables/Activity';
import { plannedActivitiesOf } from './tables/PlannedActivity';

const readDays = or(integerText, 28);
const MOST_DAYS = 3650;
/** Planned activities are short enough for more than a year of them each way. */
const PLANNED_DAYS = 400;

/**
 * What a device needs first: the weeks around today, `p` days back and `f` days ahead. What is planned beyond them and
 * the workouts are listed too, because a new device takes them from here in large batches without pauses. Its first
 * full synchronisation would take them in small ones.
 */
export const prime: Resource = {
  path: 'v1/prime',
  get: (request) => {
    noteSeasonFetched(request);
    const today = Math.floor(Date.now() / DAY) * DAY;
    const span = (name: string) => Math.min(readDays(request.query.get(name), name), MOST_DAYS) * DAY;
    const [past, future] = [span('p'), span('f')];
    const range = [today - past, today + future] as const;
    const planStart = today - Math.max(past, PLANNED_DAYS * DAY);
    const planEnd = today + Math.max(future, PLANNED_DAYS * DAY);
    const touchesRange = (start: string, seconds = 0) =>
      Date.parse(start) <= range[1] && Date.parse(start) + seconds * 1000 >= range[0];

    const activities = activitiesOf(request)
      .all()
      .filter(({ dateTime }) => touchesRange(dateTime));
    const planned = plannedActivitiesOf(request)
      .all()
      .filter(({ date }) => Date.parse(date) >= planStart && Date.parse(date) <= planEnd);
    const annotations = annotationsOf(request)
      .all()
      .filter(({ date, duration }) => touchesRange(date, duration));
    const activityIds = new Set(activities.map(({ id }) => id));
    return {
      body: {
        // Inside it, devices delete what is not listed.
        range: range.map((time) => new Date(time).toISOString()),
        workouts: toStubs(workoutCatalogue().workouts.all()),
        annotations: toStubs(annotations),
        calendarRecurrences: toStubs(recurrencesOf(request).all()),
        cyclingRungmarks: toStubs(levelsOf(request).all()),
        workoutRecords: toStubs(activities.filter(isRide)),
        activities: toStubs(activities),
        activityMetrics: toStubs(
          activityMetricsOf(request)
            .all()
            .filter(({ activityId }) => activityIds.has(activityId)),
        ),
        plannedActivities: toStubs(planned),
        surveyOptions: toStubs(surveyOptions.all()),
      },
    };
  },
};
