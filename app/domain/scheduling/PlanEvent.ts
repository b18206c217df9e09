import type { DateTime, Duration } from '@app/core/dates/DateTime';
import { type ActivityType, CustomPlanDiscipline, type RacePriority } from '@app/core/enumerations';
import type { Intensity } from './effort';

/** A leg of a triathlon, or a stage of a stage race. */
export interface PlanEventStage {
  /** Of its planned activity. */
  readonly id: string;
  readonly type: ActivityType;
  readonly name: string;
  readonly duration?: Duration;
  readonly distance?: number;
  readonly intensity?: Intensity;
  readonly tss: number;
  readonly description: string;
  /** A leg takes place on its triathlon's day. */
  readonly date?: DateTime;
}

/** A race as the forms produce it: a single event, a triathlon or a stage race. */
export interface PlanEvent {
  /** The id of a single event's planned activity, or of the group of the stages. */
  readonly id: string;
  readonly name: string;
  readonly type: CustomPlanDiscipline;
  readonly race: RacePriority;
  /** A stage race keeps its days on its stages. */
  readonly date?: DateTime;
  readonly duration?: Duration;
  readonly intensity?: Intensity;
  readonly tss?: number;
  readonly description?: string;
  /** Only for a stage race: the discipline that the rider wants to train for it. */
  readonly targetDiscipline: CustomPlanDiscipline;
  readonly stages: readonly PlanEventStage[];
}

export interface EventFormValues extends Omit<PlanEvent, 'id' | 'type' | 'stages'> {
  readonly eventId: string;
  readonly type?: CustomPlanDiscipline;
}

const TRIATHLONS: readonly unknown[] = [
  CustomPlanDiscipline.SprintTriathlon,
  CustomPlanDiscipline.OlympicTriathlon,
  CustomPlanDiscipline.HalfDistanceTriathlon,
  CustomPlanDiscipline.FullDistanceTriathlon,
  CustomPlanDiscipline.OffRoadTriathlon,
];

export function isTriathlon(discipline: CustomPlanDiscipline | null | undefined): boolean {
  return TRIATHLONS.includes(discipline);
}

export function isStageRace(discipline: CustomPlanDiscipline | null | undefined): boolean {
  return discipline === CustomPlanDiscipline.StageRace;
}

export function createEvent(
  { eventId, type, ...values }: EventFormValues,
  stages: readonly PlanEventStage[] = [],
): PlanEvent {
  if (type === undefined) throw new Error('Event form must have a type.');
  return { ...values, id: eventId, type, stages };
}

/** A stage race is dated by the stage that it lists first. */
export function getEventDate({ type, date, stages }: PlanEvent): DateTime | undefined {
  return isStageRace(type) ? stages[0]?.date : date;
}

/** Earliest first, with the stages of every stage race in order too. Throws when a date is missing. */
export function sortEvents(events: readonly PlanEvent[]): PlanEvent[] {
  return sortByDate(
    events.map((event) => (isStageRace(event.type) ? { ...event, stages: sortStageRaceStages(event.stages) } : event)),
    getEventDate,
    'Events require date in order to sort. Make sure that a date is set on the event object for triathlon and regular events, and that the first stage of a stage race event has a date',
  );
}

export function sortStageRaceStages(stages: readonly PlanEventStage[]): PlanEventStage[] {
  return sortByDate(
    stages,
    ({ date }) => date,
    'Stage forms require dates to sort. Currently only stage race events have stage races with dates',
  );
}

function sortByDate<Item>(items: readonly Item[], dateOf: (item: Item) => DateTime | undefined, error: string): Item[] {
  const timeOf = (item: Item) => {
    const date = dateOf(item);
    if (!date) throw new Error(error);
    return date.valueOf();
  };
  return items.toSorted((one, other) => timeOf(one) - timeOf(other));
}
