// Turns the events that the web service names into those that the event forms hold.

import { durationOf } from '@app/core/dates/DateTime';
import { earliestOf, parseDay } from '@app/core/dates/StoredDay';
import { ActivityType, CustomPlanDiscipline } from '@app/core/enumerations';
import type { ServerEvent, ServerStage, ServerStageEvent } from '@app/domain/plans/custom/PlanPreview';
import { getIntensityAndTssFromStressEstimateValues } from '@app/domain/scheduling/effort';
import type { PlanEvent, PlanEventStage } from '@app/domain/scheduling/PlanEvent';

/**
 * Gives the single events first and the staged ones after them, without sorting by date.
 */
export function toPlanEvents(single: readonly ServerEvent[], staged: readonly ServerStageEvent[]): PlanEvent[] {
  // A group that has lost its last stage takes place on no day.
  const withStages = staged.filter(({ Activities }) => Activities.length > 0);
  return [...single.map(convertEventToPlanEvent), ...withStages.map(convertStageEventToPlanEvent)];
}

export function convertEventToPlanEvent(event: ServerEvent): PlanEvent {
  // An event without a discipline counts as a ClimbingRoadRace, both as its type and as its
  // target.
  const type = event.Discipline ?? CustomPlanDiscipline.ClimbingRoadRace;
  return {
    ...describe(event, event.Type),
    id: event.Id,
    type,
    targetDiscipline: type,
    race: event.RacePriority,
    date: parseDay(event.Date),
    stages: [],
  };
}

/**
 * Needs at least one activity to find the earliest day, which toPlanEvents ensures by its filter.
 * A triathlon takes its target discipline as type, so its parts are treated as legs of one race
 * rather than as stages with days of their own. The group has no activity type, so its effort is
 * worked out as Other.
 */
export function convertStageEventToPlanEvent(event: ServerStageEvent): PlanEvent {
  return {
    ...describe(event, ActivityType.Other),
    id: event.PlannedActivityGroupId,
    type: event.IsTri ? event.TargetDiscipline : CustomPlanDiscipline.StageRace,
    targetDiscipline: event.TargetDiscipline,
    race: event.RacePriority,
    date: earliestOf(...event.Activities.map((stage) => parseDay(stage.Date))),
    stages: event.Activities.map(toStage),
  };
}

function toStage(stage: ServerStage): PlanEventStage {
  // The default applies when the estimate leaves intensity undefined.
  const { intensity = 'custom', ...rest } = describe(stage, stage.Type);
  const date = parseDay(stage.Date);
  return { ...rest, intensity, id: stage.Id, type: stage.Type, distance: stage.Distance ?? 0, date };
}

/**
 * Shared by events, groups and stages. A missing duration counts as 0 and missing notes become an
 * empty text. Effort is spread last, so its fields would win over the ones before it.
 */
function describe(part: ServerEvent | ServerStageEvent | ServerStage, type: ActivityType) {
  const duration = durationOf(1000 * (part.Duration ?? 0));
  const effort = getIntensityAndTssFromStressEstimateValues({
    stressEstimateType: part.StressEstimateType,
    stressEstimateValue: part.StressEstimateValue,
    duration,
    type,
  });
  return { name: part.Name, description: part.Notes ?? '', duration, ...effort };
}
