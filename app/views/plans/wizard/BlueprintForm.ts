import type { DateTime } from '@app/core/dates/DateTime';
import { getStartOfWeek, type StoredDay, toStoredDay } from '@app/core/dates/StoredDay';
import {
  type CustomPlanDiscipline,
  CustomPlanExperienceLevel,
  type CustomPlanVolume,
  type FtpEvaluationMode,
  RacePriority,
} from '@app/core/enumerations';
import { changedValues, withWholeGroups } from '@app/core/tools/sameValues';
import type {
  BlueprintInput,
  DatedChange,
  IVacationAnnotation,
  TrainingDays,
} from '@app/domain/plans/custom/BlueprintInput';
import type { CustomPlan } from '@app/domain/plans/custom/CustomPlan';
import { isTriathlon, type PlanEvent, sortEvents } from '@app/domain/scheduling/PlanEvent';
import { makeAutoObservable } from 'mobx';
import { type PlanHoursSelection, validateEvents } from './blueprintRules';

/** In weeks, of a plan without events. */
const DEFAULT_PLAN_LENGTH = 28;
const DEFAULT_TRI_PLAN_LENGTH = 24;

/** The rider's answer. The web service knows only the first three, and takes a beginner as Low. */
export enum PlanExperienceLevel {
  Low = 1,
  Mid = 2,
  High = 3,
  New = 4,
}

const ANSWERS = {
  [CustomPlanExperienceLevel.Low]: PlanExperienceLevel.Low,
  [CustomPlanExperienceLevel.Mid]: PlanExperienceLevel.Mid,
  [CustomPlanExperienceLevel.High]: PlanExperienceLevel.High,
};

/** What the rider has set for single blocks of the plan. */
export type BlockChanges = Pick<BlueprintInput, 'volumeChanges' | 'planChanges' | 'trainingDayChanges'>;

export const NO_BLOCK_CHANGES: BlockChanges = { volumeChanges: [], planChanges: [], trainingDayChanges: [] };

export function blockChangesOf({ volumeChanges, planChanges, trainingDayChanges }: BlueprintInput): BlockChanges {
  return { volumeChanges, planChanges, trainingDayChanges };
}

function moveBlockChanges(changes: BlockChanges, weeks: number): BlockChanges {
  const move = <Change>(each: DatedChange<Change>) => ({
    ...each,
    start: each.start.clone().add(weeks, 'weeks'),
    end: each.end.clone().add(weeks, 'weeks'),
  });
  return {
    volumeChanges: changes.volumeChanges.map(move),
    planChanges: changes.planChanges.map(move),
    trainingDayChanges: changes.trainingDayChanges.map(move),
  };
}

/** Of a plan without an A race. */
interface PlanGoal {
  readonly discipline?: CustomPlanDiscipline;
  readonly end: StoredDay;
}

export interface BlueprintValues {
  readonly name: string;
  readonly load?: PlanHoursSelection;
  readonly volume?: CustomPlanVolume;
  readonly experience?: PlanExperienceLevel;
  readonly startDate: StoredDay;
  /** In the order of their days. */
  readonly events: readonly PlanEvent[];
  readonly addOpeners: boolean;
  /** These two are the goal of a plan without events. */
  readonly discipline?: CustomPlanDiscipline;
  readonly endDate: StoredDay;
  /** What the stored plan that is being changed leads to while it has only lesser races. */
  readonly storedGoal?: PlanGoal;
  readonly useMastersPlan: boolean;
  readonly customizeBlocks: boolean;
  readonly blockChanges: BlockChanges;
  /** The weekly schedule of the stored plan that is being changed. */
  readonly storedTrainingDays: TrainingDays | null;
  readonly ftpEvaluationMode: FtpEvaluationMode;
  readonly existingPlans: readonly CustomPlan[];
  readonly existingTimeOff: readonly IVacationAnnotation[];
}

/** What only the rider knows. The plans on the calendar are looked up again. */
export interface BlueprintAnswers {
  readonly values: Omit<BlueprintValues, 'existingPlans'>;
  readonly existingEvents: readonly (readonly [string, readonly PlanEvent[]])[];
}

/** Nothing if the plan has an A race. */
export function goalWithoutRace({ events, discipline, endDate, storedGoal }: BlueprintValues): PlanGoal | undefined {
  if (events.some(({ race }) => race === RacePriority.A)) return undefined;
  return events.length > 0 ? storedGoal : { discipline, end: endDate };
}

export function defaultEndDate(startDate: StoredDay, discipline?: CustomPlanDiscipline): StoredDay {
  return startDate.clone().add(isTriathlon(discipline) ? DEFAULT_TRI_PLAN_LENGTH : DEFAULT_PLAN_LENGTH, 'weeks');
}

/** All that the rider has entered in the wizard. Observable. */
export class BlueprintForm {
  values: BlueprintValues;
  /** By the ids of the events that were on the calendar before: what may be stored of each. */
  private existingEvents = new Map<string, readonly PlanEvent[]>();

  constructor(today: StoredDay, ftpEvaluationMode: FtpEvaluationMode) {
    this.values = {
      name: '',
      startDate: today,
      events: [],
      addOpeners: true,
      endDate: defaultEndDate(today),
      useMastersPlan: false,
      customizeBlocks: false,
      blockChanges: NO_BLOCK_CHANGES,
      storedTrainingDays: null,
      ftpEvaluationMode,
      existingPlans: [],
      existingTimeOff: [],
    };
    makeAutoObservable(this, {}, { deep: false });
  }

  get isTriPlan(): boolean {
    const disciplines = this.values.events.map(({ type }) => type);
    return [...disciplines, goalWithoutRace(this.values)?.discipline].some(isTriathlon);
  }

  /** Why no plan can be built around the events. A stored plan needs no A race, because it has an end already. */
  get eventsError(): string | undefined {
    const { events, startDate, storedGoal } = this.values;
    return validateEvents(events, startDate, { needsMainRace: !storedGoal });
  }

  /** The plan has single races as well as stage races or triathlons. */
  get hasMixedEvents(): boolean {
    return new Set(this.values.events.map(({ stages }) => stages.length > 0)).size > 1;
  }

  /** Takes over every choice of a stored plan, so that saving changes only what the rider changes. */
  seed(input: BlueprintInput, lastWeek: StoredDay): void {
    this.updateValues({
      name: input.name,
      volume: input.defaultVolume,
      experience: ANSWERS[input.experienceLevel],
      startDate: input.startDate,
      addOpeners: input.useOpeners,
      discipline: input.discipline,
      endDate: defaultEndDate(input.startDate),
      storedGoal: { discipline: input.discipline, end: lastWeek },
      useMastersPlan: input.useMastersPlan,
      blockChanges: blockChangesOf(input),
      storedTrainingDays: input.defaultTrainingDays,
      ftpEvaluationMode: input.ftpEvaluationMode,
      existingTimeOff: input.vacations,
    });
  }

  get answers(): BlueprintAnswers {
    const { existingPlans: _, ...values } = this.values;
    return { values, existingEvents: [...this.existingEvents] };
  }

  restore({ values, existingEvents }: BlueprintAnswers): void {
    this.existingEvents = new Map(existingEvents);
    this.updateValues(values);
  }

  updateValues(changes: Partial<BlueprintValues>): void {
    this.values = { ...this.values, ...changes };
  }

  /** Without events the whole plan moves, and each change with its block. Events keep the blocks before them in place. */
  setStartDate(day: DateTime): void {
    const { startDate: before, discipline, events, blockChanges } = this.values;
    const startDate = toStoredDay(day);
    const weeks = getStartOfWeek(startDate).diff(getStartOfWeek(before), 'weeks');
    this.updateValues({
      startDate,
      endDate: defaultEndDate(startDate, discipline),
      blockChanges: events.length > 0 ? blockChanges : moveBlockChanges(blockChanges, weeks),
    });
  }

  /** For a start that has passed before the plan was saved. An end date that the rider has picked stays. */
  postponeStart(day: StoredDay): void {
    const { endDate } = this.values;
    const isPicked = !this.hasUsualLength;
    this.setStartDate(day);
    if (isPicked) this.updateValues({ endDate });
  }

  /** An end date that is the default for the old discipline becomes the default for the new one. Any other stays. */
  setDiscipline(discipline: CustomPlanDiscipline): void {
    const { startDate, endDate } = this.values;
    this.updateValues({ discipline, endDate: this.hasUsualLength ? defaultEndDate(startDate, discipline) : endDate });
  }

  private get hasUsualLength(): boolean {
    const weeks = this.values.endDate.diff(this.values.startDate, 'weeks', true);
    return weeks === DEFAULT_PLAN_LENGTH || weeks === DEFAULT_TRI_PLAN_LENGTH;
  }

  holdsEvent(id: string): boolean {
    return this.values.events.some((event) => event.id === id);
  }

  isExistingEvent({ id }: PlanEvent): boolean {
    return this.existingEvents.has(id);
  }

  /** Those that were on the calendar. */
  get deletedEvents(): PlanEvent[] {
    return [...this.existingEvents].flatMap(([id, [event]]) => (event && !this.holdsEvent(id) ? event : []));
  }

  /**
   * The events to send, given those that the calendar holds now: what the rider has left alone stays as another device
   * has changed or deleted it.
   */
  eventsOver(calendar: readonly PlanEvent[]): PlanEvent[] {
    return this.values.events.flatMap((event) => {
      const before = this.existingEvents.get(event.id);
      if (!before) return event;
      const changes = withWholeGroups(changedValues(event, ...before), event, ['intensity', 'tss']);
      this.existingEvents.set(event.id, [...before, event]);
      const latest = calendar.find(({ id }) => id === event.id);
      if (latest) return { ...latest, ...changes };
      return Object.keys(changes).length > 0 ? event : [];
    });
  }

  /** Adds the event, or replaces the one with its id. */
  setEvent(event: PlanEvent): void {
    const others = this.values.events.filter(({ id }) => id !== event.id);
    this.updateValues({ events: sortEvents([...others, withStoredDays(event)]) });
  }

  deleteEvent(id: string): void {
    this.updateValues({ events: this.values.events.filter((event) => event.id !== id) });
  }

  /** Adds events of the calendar. An event that the form has already stays as the rider has edited it. */
  importEvents(events: readonly PlanEvent[]): void {
    for (const event of events.filter(({ id }) => !this.holdsEvent(id))) {
      this.setEvent(event);
      this.existingEvents.set(
        event.id,
        this.values.events.filter(({ id }) => id === event.id),
      );
    }
  }
}

/** The date pickers give midnight on the device. */
function withStoredDays(event: PlanEvent): PlanEvent {
  const store = <Part extends { date?: DateTime }>(part: Part) => ({
    ...part,
    date: part.date && toStoredDay(part.date),
  });
  return { ...store(event), stages: event.stages.map(store) };
}
