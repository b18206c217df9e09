import { calendarAnswer, deletePlannedActivities } from '../calendar/changes';
import { recurrencesOf, replaceFirstOccurrence, saveSeries, toModel } from '../calendar/recurrences';
import { anyObject, list, orNull, record, textId } from '../server/input';
import type { Resource } from '../server/Resource';
import type { Owner } from '../store/Store';
import { inAskedCase } from '../synchronisation/synchronised';
import { isDone, type PlannedActivity, plannedActivitiesOf } from '../tables/PlannedActivity';
import { saveEdit } from './plannedActivities';

const row = anyObject(200_000);
const readChange = record({ activity: orNull(row), series: list(row, 10), replacedId: orNull(textId) });

/**
 * A change of a repeating activity with all that belongs to it: the series that begin or end, and either the occurrence
 * that becomes an activity of its own, or the activity whose place a series takes.
 */
export const seriesChanges: Resource = {
  path: 'v1/calendarscheduling/series',
  put: (request) => {
    const { activity, series, replacedId } = readChange(request.body);
    const ids = series.map((body) => saveSeries({ ...request, body }).id);
    const answer = activity
      ? saveEdit({ ...request, body: activity })
      : calendarAnswer(request, replacedId ? replace(request, replacedId) : [], {});
    const Series = ids.map((id) => inAskedCase(request, toModel(recurrencesOf(request).get(id)!, request)));
    return { body: { ...answer, Series } };
  },
};

/** Deletes the activity, unless it is done meanwhile: then it stays, and stands for the first occurrence. */
function replace(owner: Owner, id: string): PlannedActivity[] {
  const activity = plannedActivitiesOf(owner).get(id);
  if (activity && isDone(activity)) {
    replaceFirstOccurrence(owner, activity);
    return [activity];
  }
  deletePlannedActivities(owner, [{ id }]);
  return [];
}
