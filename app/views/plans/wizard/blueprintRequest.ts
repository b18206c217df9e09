// Turns the wizard's answers into what the web service plans from.

import { getStartOfWeek, toStoredDay } from '@app/core/dates/StoredDay';
import { CustomPlanDiscipline, CustomPlanExperienceLevel, RacePriority } from '@app/core/enumerations';
import type { BlueprintEventDate, BlueprintInput, TrainingDays } from '@app/domain/plans/custom/BlueprintInput';
import { isStageRace, type PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { type BlueprintValues, goalWithoutRace, PlanExperienceLevel } from './BlueprintForm';

/**
 * Collects the answers into one request. The dates of a race come from
 * convertBlueprintFormEventToApiEvents, so one event can give several records or none.
 */
export function convertBlueprintFormContextToApiRequest(
  values: BlueprintValues,
  defaultTrainingDays: TrainingDays | null,
): BlueprintInput {
  const { volume, experience, events } = values;
  // Compared with undefined, so an answer whose value is falsy still counts as given.
  if (volume === undefined || experience === undefined) {
    throw new Error('One or more of the following values is missing from the forms: volume, experience');
  }
  const datesOf = (priority: RacePriority) =>
    events.filter(({ race }) => race === priority).flatMap(convertBlueprintFormEventToApiEvents);
  // Kept in a variable because the first A record also decides the discipline. Without one the
  // goal's discipline is used, and without that RollingRoadRace.
  const aEvents = datesOf(RacePriority.A);
  const goal = goalWithoutRace(values);
  // The order of keys matters: blockChanges can replace a key above its spread but not one below
  // it.
  return {
    name: values.name,
    startDate: values.startDate,
    aEvents,
    bEvents: datesOf(RacePriority.B),
    cEvents: datesOf(RacePriority.C),
    useOpeners: values.addOpeners,
    discipline: aEvents[0]?.discipline ?? goal?.discipline ?? CustomPlanDiscipline.RollingRoadRace,
    experienceLevel: EXPERIENCE_LEVELS[experience],
    defaultVolume: volume,
    vacations: values.existingTimeOff,
    ...values.blockChanges,
    defaultTrainingDays,
    noGoalEvents: goal ? { end: getStartOfWeek(goal.end) } : null,
    ftpEvaluationMode: values.ftpEvaluationMode,
    adHocPlanId: null,
    useMastersPlan: values.useMastersPlan,
  };
}

/**
 * New and Low both become Low, so the request does not tell these two answers apart.
 */
const EXPERIENCE_LEVELS = {
  [PlanExperienceLevel.New]: CustomPlanExperienceLevel.Low,
  [PlanExperienceLevel.Low]: CustomPlanExperienceLevel.Low,
  [PlanExperienceLevel.Mid]: CustomPlanExperienceLevel.Mid,
  [PlanExperienceLevel.High]: CustomPlanExperienceLevel.High,
};

/** One record for a single race, and one for each stage or leg of another. */
function convertBlueprintFormEventToApiEvents(event: PlanEvent): BlueprintEventDate[] {
  const { id, type, date, stages } = event;
  // An event without stages or date gives an empty list, which flatMap drops.
  if (stages.length === 0) return date ? [{ id, date: toStoredDay(date), discipline: type }] : [];
  return stages.flatMap((stage) => {
    // Stages of a stage race have their own days and share the target discipline. Legs of another
    // event share its date and type.
    const [day, discipline] = isStageRace(type) ? [stage.date, event.targetDiscipline] : [date, type];
    return day ? [{ id: stage.id, stageEventId: id, date: toStoredDay(day), discipline }] : [];
  });
}
