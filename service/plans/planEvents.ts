// The races and the time off of the calendar, as a plan sees them.

import { CustomPlanDiscipline, HIATUS_TYPES, RacePriority } from '@app/core/enumerations';
import { groupify } from '@app/core/tools/collections';
import { type Annotation, annotationsOf } from '../calendar/annotations';
import { savePlannedActivity } from '../calendar/changes';
import { markOf, readRace, saveStageRace } from '../calendar/stageRaces';
import { isObject, list, or, record } from '../server/input';
import type { Owner } from '../store/Store';
import { storeRow } from '../synchronisation/rows';
import { plannedActivitiesOf, type PlannedActivity, readPlannedActivity } from '../tables/PlannedActivity';
import type { PlanChanges } from './changePlan';
import type { CustomPlan } from './CustomPlan';
import { eventsOf, type Vacation, vacationOf } from './planInput';

/**
 * Moves races and time off between the calendar's tables and a plan. Events sent along with a plan
 * are merged over the stored activities and saved. Races and time off are read back from the same
 * tables, marked as belonging to a plan, or shaped into models with capitalised keys. The
 * functions share no state but those tables, so claimEvents can mark only what is already stored.
 */
const events = or(list(readPlannedActivity, 500), []);
const stageEvents = or(list(readRace, 100), []);

export const readSentEvents = record({
  activities: events,
  existingEvents: events,
  stageEvents,
  existingStageEvents: stageEvents,
});

/** The wizard knows only these fields of a race, so the others stay as the calendar has them. */
function edited(owner: Owner, sent: ReturnType<typeof readPlannedActivity>) {
  const stored = plannedActivitiesOf(owner).get(sent.id);
  const { name, notes, date, duration, racePriority, discipline, stressEstimateType, stressEstimateValue } = sent;
  const fields = { name, notes, date, duration, racePriority, discipline, stressEstimateType, stressEstimateValue };
  // A missing distance does not clear the stored one: with 40000 stored and null sent, 40000
  // stays, while a sent 0 replaces it. A race that the calendar does not have yet is saved just as
  // it was sent.
  return stored ? { ...stored, ...fields, distance: sent.distance ?? stored.distance } : sent;
}

/** Gives the ids of the annotations that stand for stage races and triathlons. */
export function saveSentEvents(owner: Owner, sent: ReturnType<typeof readSentEvents>): string[] {
  // An id that is in both lists is saved twice, with the fields from existingEvents last.
  for (const event of [...sent.activities, ...sent.existingEvents]) savePlannedActivity(owner, edited(owner, event));
  return [...sent.stageEvents, ...sent.existingStageEvents].map((race) => {
    const activities = race.activities.map((stage) => edited(owner, stage));
    return saveStageRace(owner, { ...race, activities }).mark.id;
  });
}

export const racesOnCalendar = (owner: Owner): PlannedActivity[] =>
  plannedActivitiesOf(owner)
    .all()
    .filter(({ racePriority }) => racePriority !== RacePriority.None);

export function timeOffSince(owner: Owner, day: string): Vacation[] {
  // An annotation has a duration but no end, so the end is worked out before it is compared. Three
  // days from 1 July end on 3 July, which still counts for that day but not for 4 July.
  return annotationsOf(owner)
    .all()
    .filter(({ typeId }) => HIATUS_TYPES.includes(typeId))
    .map(vacationOf)
    .filter(({ endDate }) => endDate >= day);
}

/**
 * Marks the races and the time off that the plan was built around as its own, and removes that mark from former races.
 */
export function claimEvents(owner: Owner, { id, plannedActivityGroupId, input, end }: CustomPlan): PlanChanges {
  const own = new Set(eventsOf(input).map((event) => event.id));
  // Sessions that the plan made itself carry its group id and are left out. If the input names A
  // and B while B and C bear the plan's id, A and B are saved with that id and C with null.
  const saved = racesOnCalendar(owner)
    .filter((race) => own.has(race.id) || race.customPlanId === id)
    .filter((race) => race.plannedActivityGroupId !== plannedActivityGroupId)
    .map((race) => savePlannedActivity(owner, { ...race, customPlanId: own.has(race.id) ? id : null }));
  const annotations = annotationsOf(owner);
  // A vacation whose annotation is gone is passed over. Time off that already has a group, whether
  // of this plan or another, keeps it and is not stored again.
  const changed = input.vacations
    .filter(({ adaptAroundVacation, startDate }) => adaptAroundVacation && startDate <= end)
    .flatMap((vacation) => annotations.get(vacation.id) ?? [])
    .filter((timeOff) => HIATUS_TYPES.includes(timeOff.typeId) && !timeOff.plannedActivityGroupId)
    .map((timeOff) => storeRow<Annotation>(annotations, { ...timeOff, plannedActivityGroupId }).id);
  return { saved, deleted: [], annotations: { changed, deleted: [] } };
}

/** The calendar has -1, or nothing, for a race without a discipline. */
export const disciplineOf = ({ discipline }: PlannedActivity): CustomPlanDiscipline =>
  discipline !== null && discipline in CustomPlanDiscipline ? discipline : CustomPlanDiscipline.RollingRoadRace;

const toStageModel = (race: PlannedActivity) => ({
  Id: race.id,
  Name: race.name,
  Type: race.type,
  Date: withoutZone(race.date),
  Duration: race.duration,
  Distance: race.distance,
  StressEstimateType: race.stressEstimateType,
  StressEstimateValue: race.stressEstimateValue,
  Notes: race.notes,
});

/**
 * Cuts the day out of the text instead of converting it, so no time zone can shift it:
 * 2024-05-12T00:00:00.000Z becomes 2024-05-12T00:00:00.
 */
export const withoutZone = (day: string) => `${day.slice(0, 10)}T00:00:00`;

/** Races of one day, and stage races and triathlons with all their parts. */
export function toEventModels(owner: Owner, races: readonly PlannedActivity[]) {
  const sorted = races.toSorted((a, b) => a.date.localeCompare(b.date));
  // A group alone does not make a stage race. If its group has no mark, a race counts as one of a
  // single day.
  const marks = new Map(sorted.map(({ id, plannedActivityGroupId: group }) => [id, group && markOf(owner, group)]));
  const staged = groupify(
    sorted.filter(({ id }) => marks.get(id)),
    ({ plannedActivityGroupId }) => plannedActivityGroupId,
  );
  return {
    events: sorted
      .filter(({ id }) => !marks.get(id))
      .map((race) => ({ ...toStageModel(race), Discipline: disciplineOf(race), RacePriority: race.racePriority })),
    stageEvents: [...staged].map(([PlannedActivityGroupId, stages]) => {
      // Only races whose group has a mark were put into `staged`, so neither assertion can meet
      // null here.
      const { data } = markOf(owner, PlannedActivityGroupId!)!;
      return { ...(isObject(data) && data), PlannedActivityGroupId, Activities: stages.map(toStageModel) };
    }),
  };
}
