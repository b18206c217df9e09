import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import { AnnotationTypes } from '@app/core/enumerations';
import { flag, integer, isObject, list, number, or, orNull, record, refuse, text, textId } from '../server/input';
import { capitaliseKeys } from '../server/keyCase';
import type { Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { type PlannedActivity, readPlannedActivity } from '../tables/PlannedActivity';
import { type Annotation, annotationsOf } from './annotations';
import { activitiesInGroup, type AnnotationChanges, deletePlannedActivities, savePlannedActivity } from './changes';

const STAGE_RACE_COLOR = 33;

export const readRace = record({
  plannedActivityGroupId: textId,
  activities: list(readPlannedActivity, 100),
  name: or(text(500), ''),
  notes: orNull(text(20_000)),
  racePriority: or(integer(0, 3), 0),
  targetDiscipline: integer(-1),
  /** In seconds. */
  duration: orNull(number(0, 31 * SINGLE_DAY_DURATION)),
  stressEstimateType: or(integer(0, 3), 0),
  stressEstimateValue: or(number(0, 10_000), 0),
  isTri: or(flag, false),
});

/** The annotation that marks the race as a whole. Its data are the race's own fields. */
export function markOf(owner: Owner, groupId: string): Annotation | undefined {
  return annotationsOf(owner)
    .all()
    .find(
      ({ typeId, plannedActivityGroupId }) =>
        typeId === AnnotationTypes.StageRace && plannedActivityGroupId === groupId,
    );
}

/** The fields of the race's annotation, which covers the days from the first stage to the last. */
function spanning(stages: readonly PlannedActivity[], data: unknown) {
  const days = stages.map(({ date }) => date).toSorted();
  const [StartDate, EndDate] = [days[0]!, days.at(-1)!];
  const duration = (Date.parse(EndDate) - Date.parse(StartDate)) / 1000 + SINGLE_DAY_DURATION;
  return { date: StartDate, duration, data: { ...(isObject(data) && data), StartDate, EndDate } };
}

/** Fits the race's annotation to the stages after one of them was changed alone, and deletes it with the last stage. */
export function followStages(owner: Owner, groupId: string | null): AnnotationChanges {
  const mark = groupId && markOf(owner, groupId);
  if (!mark) return {};
  const stages = activitiesInGroup(owner, groupId);
  if (stages.length === 0) {
    annotationsOf(owner).delete(mark.id);
    return { deleted: [mark.id] };
  }
  const span = spanning(stages, mark.data);
  if (span.date === mark.date && span.duration === mark.duration) return {};
  return { changed: [storeRow<Unstamped<Annotation>>(annotationsOf(owner), { ...mark, ...span }).id] };
}

/** Saves a stage race or a triathlon as a whole: a stage that it lacks is deleted. */
export function saveStageRace(
  owner: Owner,
  { plannedActivityGroupId, activities, ...race }: ReturnType<typeof readRace>,
) {
  if (activities.length === 0) refuse('activities', 'a list of at least one stage');
  const dropped = activitiesInGroup(owner, plannedActivityGroupId).filter(
    ({ id }) => !activities.some((stage) => stage.id === id),
  );
  deletePlannedActivities(owner, dropped);
  const stages = activities.map((stage) => savePlannedActivity(owner, { ...stage, plannedActivityGroupId }));
  const mark = storeRow<Unstamped<Annotation>>(annotationsOf(owner), {
    id: crypto.randomUUID(),
    created: new Date().toISOString(),
    typeId: AnnotationTypes.StageRace,
    colorId: STAGE_RACE_COLOR,
    timeOfDay: null,
    plannedActivityGroupId,
    ...markOf(owner, plannedActivityGroupId),
    title: race.name,
    text: race.notes,
    ...spanning(stages, capitaliseKeys(race)),
  });
  return { stages, mark };
}
