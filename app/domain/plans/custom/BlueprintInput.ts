// What a custom plan is built from. Every date here is a stored day, so it means the same day in every time zone.

import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import { type StoredDay, parseDay, toStoredDay } from '@app/core/dates/StoredDay';
import type {
  ActivityType,
  CustomPlanDiscipline,
  CustomPlanExperienceLevel,
  CustomPlanVolume,
  FtpEvaluationMode,
  OpenType,
  WeekDay,
} from '@app/core/enumerations';
import { sameValues } from '@app/core/tools/sameValues';
import type { DbAnnotation } from '@app/data/tables/calendarTables';
import { changedFields } from '../../entities/changedFields';
import { isTriathlon } from '../../scheduling/PlanEvent';

export interface BlueprintInput {
  readonly name: string;
  readonly startDate: StoredDay;
  readonly aEvents: readonly BlueprintEventDate[];
  readonly bEvents: readonly BlueprintEventDate[];
  readonly cEvents: readonly BlueprintEventDate[];
  readonly useOpeners: boolean;
  readonly discipline: CustomPlanDiscipline;
  readonly experienceLevel: CustomPlanExperienceLevel;
  /** The volume of every block that has no volume change. */
  readonly defaultVolume: CustomPlanVolume;
  readonly vacations: readonly IVacationAnnotation[];
  readonly volumeChanges: readonly DatedChange<CustomPlanVolume>[];
  /** With null, every activity stays on the day that the catalogue gives it. */
  readonly defaultTrainingDays: TrainingDays | null;
  /** A change of null returns its block to the default days. */
  readonly trainingDayChanges: readonly DatedChange<TrainingDays | null>[];
  /** Only a plan without events has this goal. */
  readonly noGoalEvents: { readonly end: StoredDay | null } | null;
  /** The changes are ids of catalogue plans. */
  readonly planChanges: readonly DatedChange<number>[];
  readonly ftpEvaluationMode: FtpEvaluationMode;
  readonly adHocPlanId: number | null;
  readonly useMastersPlan: boolean;
}

/** A value that holds for one block. `start` and `end` are the Mondays of its first and last week. */
export interface DatedChange<Change> {
  readonly start: StoredDay;
  readonly end: StoredDay;
  readonly change: Change;
}

/** Seven lists, Monday first. */
export type TrainingDays = readonly (readonly TrainingDaySetting[])[];

export interface TrainingDaySetting {
  /** The day on which the catalogue has the activity. The list that holds the setting is the day on which it is done. */
  readonly day: WeekDay;
  readonly activityType: ActivityType;
  readonly useOutsideAlternatives: boolean;
  readonly timeOfDay: string | null;
  /** In minutes. */
  readonly preferredDuration: number | null;
  readonly openType: OpenType;
}

/** A goal event, or one stage or leg of it. */
export interface BlueprintEventDate {
  readonly id: string;
  readonly stageEventId?: string;
  readonly date: StoredDay;
  readonly discipline: CustomPlanDiscipline;
}

/** Time off that the plan is built around. `endDate` lies on its last day. */
export interface IVacationAnnotation extends Pick<DbAnnotation, 'id' | 'title' | 'typeId' | 'colorId'> {
  readonly startDate: StoredDay;
  readonly endDate: StoredDay;
  readonly description: string;
  readonly adaptAroundVacation: boolean;
  readonly isExisting: boolean;
}

/** A record as answers spell it: with capitalised names, and dates as text. */
type Answered<Value> = Value extends StoredDay
  ? string
  : Value extends readonly (infer Item)[]
    ? readonly Answered<Item>[]
    : Value extends object
      ? { readonly [Name in keyof Value & string as Capitalize<Name>]: Answered<Value[Name]> }
      : Value;

type EventLists = 'aEvents' | 'bEvents' | 'cEvents';
type Optional = 'vacations' | 'noGoalEvents' | 'defaultTrainingDays' | `${'volume' | 'plan' | 'trainingDay'}Changes`;
/** The web service returns these records in the case in which they were sent. */
type EventDateModel = Omit<BlueprintEventDate, 'date'> & { readonly date: string };

export type BlueprintInputModel = Answered<Omit<BlueprintInput, EventLists | Optional>> &
  Partial<Answered<Pick<BlueprintInput, Optional>>> &
  Partial<Record<Capitalize<EventLists>, readonly EventDateModel[]>>;

export function appBlueprintInputFromServer(input: BlueprintInputModel): BlueprintInput {
  const goal = input.NoGoalEvents;
  return {
    name: input.Name ?? '',
    startDate: parseDay(input.StartDate),
    aEvents: (input.AEvents ?? []).map(toEventDate),
    bEvents: (input.BEvents ?? []).map(toEventDate),
    cEvents: (input.CEvents ?? []).map(toEventDate),
    useOpeners: input.UseOpeners,
    discipline: input.Discipline,
    experienceLevel: input.ExperienceLevel,
    defaultVolume: input.DefaultVolume,
    vacations: (input.Vacations ?? []).map(toVacation),
    volumeChanges: (input.VolumeChanges ?? []).map((each) => toChange(each, each.Change)),
    defaultTrainingDays: toTrainingDays(input.DefaultTrainingDays),
    trainingDayChanges: (input.TrainingDayChanges ?? []).map((each) => toChange(each, toTrainingDays(each.Change))),
    noGoalEvents: goal ? { end: goal.End ? parseDay(goal.End) : null } : null,
    planChanges: (input.PlanChanges ?? []).map((each) => toChange(each, each.Change)),
    ftpEvaluationMode: input.FtpEvaluationMode,
    adHocPlanId: input.AdHocPlanId,
    useMastersPlan: input.UseMastersPlan ?? false,
  };
}

/** The change of the block that begins on the day. */
export function findChange<Change>(
  changes: readonly DatedChange<Change>[],
  day: StoredDay,
): DatedChange<Change> | null {
  return changes.find((each) => startsOn(each, day)) ?? null;
}

/** The changes by the second at which each begins. Of two that begin together, the later one counts. */
export function buildChangeMap<Change>(changes: readonly DatedChange<Change>[]): Map<number, DatedChange<Change>> {
  return new Map(changes.map((change) => [change.start.unix(), change]));
}

export function withoutChange<Change>(changes: readonly DatedChange<Change>[], day: StoredDay): DatedChange<Change>[] {
  return changes.filter((each) => !startsOn(each, day));
}

/** A copy of the list in which the change takes the place of its block's earlier one. */
export function updateChange<Change>(
  changes: readonly DatedChange<Change>[],
  change: DatedChange<Change>,
): DatedChange<Change>[] {
  return [...withoutChange(changes, change.start), change];
}

const LISTS = [
  ...(['aEvents', 'bEvents', 'cEvents', 'vacations'] as const),
  ...(['volumeChanges', 'planChanges', 'trainingDayChanges'] as const),
];
type Listed = BlueprintInput[(typeof LISTS)[number]][number];

/** What differs from any version `before` is as edited, all else as another device has made it: also single races. */
export function mergeInputs(
  edited: BlueprintInput,
  before: readonly BlueprintInput[],
  latest: BlueprintInput,
): BlueprintInput {
  const keyOf = (item: Listed) => ('id' in item ? item.id : item.start.valueOf());
  const merged = LISTS.map((name) => {
    const isEdited = (item: Listed) => {
      const find = (input: BlueprintInput) => input[name].find((each) => keyOf(each) === keyOf(item));
      return before.some((version) => !sameValues(find(version), find(edited)));
    };
    return [name, [...latest[name].filter((item) => !isEdited(item)), ...edited[name].filter(isEdited)]];
  });
  return { ...latest, ...changedFields(edited, ...before), ...Object.fromEntries(merged) };
}

export function hasTriEvent(events: readonly Pick<BlueprintEventDate, 'discipline'>[]): boolean {
  return events.some(({ discipline }) => isTriathlon(discipline));
}

/** One triathlon of any priority makes a triathlon plan. */
export function isTriPlan({ Input: input }: { readonly Input: BlueprintInput }): boolean {
  return hasTriEvent([input, ...input.aEvents, ...input.bEvents, ...input.cEvents]);
}

export function annotationToVacation(annotation: DbAnnotation, adaptAroundVacation = true): IVacationAnnotation {
  const { id, title, typeId, colorId, date, duration, text } = annotation;
  const furtherSeconds = Math.max(0, duration.asSeconds() - SINGLE_DAY_DURATION);
  const dates = { startDate: date, endDate: toStoredDay(date.clone().add(furtherSeconds, 'seconds')) };
  return { id, title, typeId, colorId, ...dates, description: text ?? '', adaptAroundVacation, isExisting: true };
}

/** Time off that a plan ignores is a new question once it takes other days. */
export function isAnswerFor(known: IVacationAnnotation, timeOff: IVacationAnnotation): boolean {
  const isInside = !timeOff.startDate.isBefore(known.startDate) && !timeOff.endDate.isAfter(known.endDate);
  return known.id === timeOff.id && (known.adaptAroundVacation || isInside);
}

function startsOn({ start }: DatedChange<unknown>, day: StoredDay): boolean {
  return start.isSame(day);
}

function toChange<Change>({ Start, End }: { Start: string; End: string }, change: Change): DatedChange<Change> {
  return { start: parseDay(Start), end: parseDay(End), change };
}

function toEventDate(event: EventDateModel): BlueprintEventDate {
  return { ...event, date: parseDay(event.date) };
}

function toVacation(vacation: Answered<IVacationAnnotation>): IVacationAnnotation {
  return {
    id: vacation.Id,
    startDate: parseDay(vacation.StartDate),
    endDate: parseDay(vacation.EndDate),
    description: vacation.Description,
    title: vacation.Title,
    typeId: vacation.TypeId,
    colorId: vacation.ColorId,
    adaptAroundVacation: vacation.AdaptAroundVacation,
    isExisting: true,
  };
}

function toTrainingDays(days: Answered<TrainingDays> | null | undefined): TrainingDays | null {
  const toSetting = (setting: Answered<TrainingDaySetting>): TrainingDaySetting => ({
    day: setting.Day,
    activityType: setting.ActivityType,
    useOutsideAlternatives: setting.UseOutsideAlternatives,
    timeOfDay: setting.TimeOfDay,
    preferredDuration: setting.PreferredDuration,
    openType: setting.OpenType,
  });
  return days?.map((settings) => settings.map(toSetting)) ?? null;
}
