import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import {
  AnnotationTypes,
  CustomPlanDiscipline,
  CustomPlanExperienceLevel,
  CustomPlanVolume,
  FtpEvaluationMode,
  OpenType,
} from '@app/core/enumerations';
import type { Annotation } from '../calendar/annotations';
import { addDays, writtenDay } from '../calendar/days';
import { flag, integer, list, or, orNull, type Reader, record, text, textId } from '../server/input';

const discipline = integer(0, CustomPlanDiscipline.StageRace);
const volume = integer(0, CustomPlanVolume.AdHocPlan);

const readEventDate = record({ id: textId, stageEventId: orNull(textId), date: writtenDay, discipline });
const eventDates = or(list(readEventDate, 500), []);

const readVacation = record({
  id: textId,
  startDate: writtenDay,
  /** The last day off. */
  endDate: writtenDay,
  title: or(text(500), ''),
  description: or(text(20_000), ''),
  typeId: or(integer(), AnnotationTypes.TimeOff),
  colorId: or(integer(), 1),
  adaptAroundVacation: or(flag, true),
});

const readTrainingDay = record({
  /** The weekday on which the catalogue's plan has the activity. */
  day: integer(0, 6),
  activityType: integer(),
  useOutsideAlternatives: or(flag, false),
  /** In minutes. */
  preferredDuration: orNull(integer(0, 1440)),
  openType: or(integer(0, 2), OpenType.None),
});

/** From Monday to Sunday, the activities that the rider wants on that day. */
export const readTrainingDays = orNull(list(list(readTrainingDay, 21), 7));

/** Each change holds from the Monday `start` to the week of `end`. */
const changesOf = <Value>(change: Reader<Value>) =>
  or(list(record({ start: writtenDay, end: writtenDay, change }), 200), []);

export const readPlanInput = record({
  name: or(text(500), ''),
  startDate: writtenDay,
  aEvents: eventDates,
  bEvents: eventDates,
  cEvents: eventDates,
  useOpeners: or(flag, false),
  discipline: or(discipline, CustomPlanDiscipline.RollingRoadRace),
  experienceLevel: or(integer(1, 3), CustomPlanExperienceLevel.Low),
  defaultVolume: or(volume, CustomPlanVolume.Low),
  vacations: or(list(readVacation, 200), []),
  volumeChanges: changesOf(volume),
  trainingDayChanges: changesOf(readTrainingDays),
  planChanges: changesOf(integer()),
  defaultTrainingDays: readTrainingDays,
  /** `end` lies in the plan's last week. */
  noGoalEvents: orNull(record({ end: orNull(writtenDay) })),
  ftpEvaluationMode: or(integer(0, 1), FtpEvaluationMode.Automatic),
  adHocPlanId: orNull(integer()),
  useMastersPlan: or(flag, false),
  /** The Mondays of those that the rider had behind them when the plan was last laid out. Devices do not know them. */
  recoveryWeeks: orNull(list(writtenDay, 300)),
  /** By week, from the first one on, how much the plan asked for in those that lay behind the rider then. */
  riddenVolumes: orNull(list(integer(CustomPlanVolume.Low, CustomPlanVolume.High), 300)),
});

/** All that the rider has said about a plan. Its days are at midnight UTC, like those of the calendar. */
export type PlanInput = ReturnType<typeof readPlanInput>;
export type EventDate = ReturnType<typeof readEventDate>;
export type Vacation = ReturnType<typeof readVacation>;
export type TrainingDays = ReturnType<typeof readTrainingDays>;

export interface DatedChange<Value> {
  readonly start: string;
  readonly end: string;
  readonly change: Value;
}

export const eventsOf = ({ aEvents, bEvents, cEvents }: PlanInput): EventDate[] => [...aEvents, ...bEvents, ...cEvents];

export function vacationOf({ id, date, duration, title, text: description, typeId, colorId }: Annotation): Vacation {
  const startDate = writtenDay(date);
  const endDate = addDays(startDate, Math.max(1, Math.ceil(duration / SINGLE_DAY_DURATION)) - 1);
  return { id, startDate, endDate, title, description: description ?? '', typeId, colorId, adaptAroundVacation: true };
}
