import { type DateTime, type Duration, durationOf } from '@app/core/dates/DateTime';
import { toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { ActivityType, type CustomPlanDiscipline, type RacePriority, StressEstimateType } from '@app/core/enumerations';
import { estimateTss } from '@app/core/training/trainingStress';
import { yardsPerMeter } from '@app/core/units/conversions';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import moment from 'moment';
import { PlannedActivity } from '../calendar/PlannedActivity';
import { toModel } from '../calendar/plannedActivityModel';
import { withoutAbsent } from '../entities/modelFields';
import { getStandardisedTriathlonLegDistance, isTriathlonActivity, type LegType } from '../events/disciplines';
import { estimateTriathlonLegDuration } from '../training-stress/estimates';
import {
  convertIntensityToIntensityValue,
  convertTssAndIntensityToStressValueType,
  getIntensityAndTssFromStressEstimateValues,
  type Intensity,
} from './effort';
import { type EventFormValues, isTriathlon, type PlanEvent, type PlanEventStage } from './PlanEvent';

/** A stage race or a triathlon, with a planned activity for each stage or leg. Its dates are stored days. */
export interface StageEventModel {
  readonly id: string;
  readonly name: string;
  readonly notes: string;
  readonly racePriority: RacePriority;
  /** A triathlon's own discipline, or the one that the rider has chosen to train for a stage race. */
  readonly targetDiscipline: CustomPlanDiscipline;
  readonly isTri: boolean;
  readonly startDate: DateTime;
  readonly endDate: DateTime;
  readonly duration: Duration | null;
  readonly stressEstimateType: StressEstimateType;
  readonly stressEstimateValue: number;
  readonly events: readonly DbPlannedActivity[];
}

/** A stage that is among `stored` keeps what no event form shows: its completion, its ride and its start time. */
export function toStageEventModel(
  event: PlanEvent,
  memberId: number,
  stored: readonly DbPlannedActivity[],
): StageEventModel {
  const isTri = isTriathlon(event.type);
  const targetDiscipline = isTri ? event.type : event.targetDiscipline;
  const events = event.stages.map((stage) => {
    const date = isTri ? (event.date ?? stage.date) : (stage.date ?? event.date);
    return new PlannedActivity({
      ...stored.find(({ id }) => id === stage.id),
      ...(stage.intensity && withoutAbsent(convertTssAndIntensityToStressValueType(stage))),
      id: stage.id,
      memberId,
      creatorId: memberId,
      plannedActivityGroupId: event.id,
      racePriority: event.race,
      discipline: targetDiscipline,
      type: stage.type,
      name: (!isTri && stage.name) || event.name,
      date: date ? toStoredDay(date) : todayOf(),
      duration: stage.duration,
      distance: stage.distance,
      notes: stage.description,
    });
  });
  const days = events.map(({ date }) => date);
  const stress = isTri ? convertTssAndIntensityToStressValueType(event) : null;
  return {
    id: event.id,
    name: event.name,
    notes: event.description ?? '',
    racePriority: event.race,
    targetDiscipline,
    isTri,
    startDate: moment.min(days),
    endDate: moment.max(days),
    duration: isTri ? (event.duration ?? durationOf(0)) : null,
    stressEstimateType: stress?.stressEstimateType ?? StressEstimateType.None,
    stressEstimateValue: stress?.stressEstimateValue ?? 0,
    events,
  };
}

/** A leg of the standard distance, with the time and the stress that most athletes need for it. */
export function standardLeg(
  discipline: CustomPlanDiscipline,
  type: LegType,
  intensity: Intensity | undefined,
  isMetric: boolean,
): Partial<PlanEventStage> {
  const distance = getStandardisedTriathlonLegDistance(discipline, type);
  const duration = estimateTriathlonLegDuration(type)(distance);
  if (type === ActivityType.Swimming)
    return { distance: isMetric ? distance : Math.round(distance * yardsPerMeter), duration };
  const level = convertIntensityToIntensityValue(intensity) ?? convertIntensityToIntensityValue('easy');
  return { distance, duration, intensity, tss: estimateTss(level, duration) };
}

/** The stored stages of an edited event. A triathlon that has become one of another type gets the legs of that. */
export function stagesOfEdited(
  { type, intensity }: EventFormValues,
  stored: readonly DbPlannedActivity[],
  isMetric: boolean,
): PlanEventStage[] {
  return stored.map((activity) => {
    const stage = toPlanEventStage(activity);
    const isOther = isTriathlon(type) && isTriathlon(activity.discipline) && activity.discipline !== type;
    if (!isOther || !isTriathlonActivity(stage.type)) return stage;
    return { ...stage, ...standardLeg(type!, stage.type, intensity, isMetric) };
  });
}

/** A stored stage or leg as the event forms hold it. */
export function toPlanEventStage(activity: DbPlannedActivity): PlanEventStage {
  const { id, type, name, duration, distance, notes, date } = activity;
  const effort = getIntensityAndTssFromStressEstimateValues(activity);
  return { id, type, name, duration, distance: distance ?? undefined, description: notes ?? '', date, ...effort };
}

export function stageEventModelToServer(event: StageEventModel, memberId: number) {
  return {
    Activities: event.events.map(toModel),
    RacePriority: event.racePriority,
    TargetDiscipline: event.targetDiscipline,
    Name: event.name,
    StartDate: event.startDate.toISOString(),
    EndDate: event.endDate.toISOString(),
    Notes: event.notes,
    PlannedActivityGroupId: event.id,
    MemberId: memberId,
    Duration: event.duration?.asSeconds() ?? null,
    StressEstimateType: event.stressEstimateType,
    StressEstimateValue: event.stressEstimateValue,
    IsTri: event.isTri,
  };
}
