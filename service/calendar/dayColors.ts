import { durationOf } from '@app/core/dates/DateTime';
import { ColorThresholdSetting, DayColor, StressEstimateType } from '@app/core/enumerations';
import { estimateTss } from '@app/core/training/trainingStress';
import { calendarTime, integer, record, refuse } from '../server/input';
import type { Resource, ServiceRequest } from '../server/Resource';
import { tablePerMember } from '../store/Store';
import type { Unstamped } from '../synchronisation/rows';
import { inAskedCase } from '../synchronisation/synchronised';
import { activitiesOf } from '../tables/Activity';
import { isDone, isOnlyMarked, plannedActivitiesOf, type PlannedActivity } from '../tables/PlannedActivity';
import { addDays, dayOf, daysBetween, localTime } from './days';
import { occurrencesBetween } from './recurrences';

// A day's colour compares fatigue with fitness on its morning: the daily training stress, averaged over about a week
// and over about six weeks. Days to come count with what is planned for them. Nobody knows what a new rider did before,
// so fitness is averaged over the days since the first training, and over three weeks at least.
const FATIGUE_DAYS = 7;
const FITNESS_DAYS = 42;
const LEAST_KNOWN_DAYS = 21;
/** Anybody bears this much a day, so a beginner's first rides do not turn the calendar red. */
const LEAST_FITNESS = 35;
const YELLOW_FROM = 1.3;
const RED_FROM = 1.55;

const SHIFTS: Readonly<Record<ColorThresholdSetting, number>> = {
  [ColorThresholdSetting.VeryLow]: -0.2,
  [ColorThresholdSetting.Low]: -0.1,
  [ColorThresholdSetting.Default]: 0,
  [ColorThresholdSetting.High]: 0.1,
  [ColorThresholdSetting.VeryHigh]: 0.2,
};

/** Stress from before this many days no longer shows in either average. */
const MEMORY_DAYS = 6 * FITNESS_DAYS;
const MOST_DAYS = 800;

const configOf = tablePerMember<ColorThresholdSetting>('DayColorConfig');
const readConfig = record({ setting: integer(0, 4) });
const settingOf = (request: ServiceRequest) => configOf(request).get('setting') ?? ColorThresholdSetting.Default;

/** What is to do again may still have a result, from a device that did not know. */
function plannedStress(planned: Unstamped<PlannedActivity>): number {
  const done = planned.isManualComplete ? planned : null;
  const type = done?.actualStressEstimateType ?? planned.stressEstimateType;
  const value = done?.actualStressEstimateValue ?? planned.stressEstimateValue;
  const seconds = done?.actualDuration ?? planned.duration;
  return type === StressEstimateType.Uir ? estimateTss(value, durationOf(1000 * seconds)) : value;
}

/** What was recorded or marked as done, and from today to the last day what is still to do. */
export function stressByDay(request: ServiceRequest, lastDay: string): Map<string, number> {
  const today = dayOf(localTime(request, new Date().toISOString()));
  const stress = new Map<string, number>();
  const add = (day: string, tss: number) => stress.set(day, (stress.get(day) ?? 0) + tss);
  for (const { dateTime, tss, useInTssScore } of activitiesOf(request).all()) {
    if (useInTssScore && tss && tss > 0) add(dayOf(localTime(request, dateTime)), tss);
  }
  const occurrences = occurrencesBetween(request, today, lastDay).map(({ activity }) => activity);
  for (const planned of [...plannedActivitiesOf(request).all(), ...occurrences]) {
    const isToCome = planned.date >= today && planned.date <= lastDay;
    const counts = isOnlyMarked(planned) || (isToCome && !isDone(planned));
    if (counts) add(addDays(planned.date, 0), plannedStress(planned));
  }
  return stress;
}

function colorsBetween(request: ServiceRequest, firstDay: string, lastDay: string) {
  const stress = stressByDay(request, lastDay);
  const shift = SHIFTS[settingOf(request)];
  const colors: { date: string; color: DayColor }[] = [];
  const firstTraining = [...stress.keys()].toSorted()[0] ?? lastDay;
  let [fatigue, fitness] = [0, 0];
  for (let day = addDays(firstDay, -MEMORY_DAYS); day <= lastDay; day = addDays(day, 1)) {
    const knownDays = Math.max(daysBetween(firstTraining, day), LEAST_KNOWN_DAYS);
    const knownShare = 1 - (1 - 1 / FITNESS_DAYS) ** knownDays;
    const strain = fatigue / Math.max(fitness / knownShare, LEAST_FITNESS) - shift;
    // Without a zone, devices read the date on the member's clock.
    if (day >= firstDay) colors.push({ date: day.slice(0, 19), color: colorOf(strain) });
    const tss = stress.get(day) ?? 0;
    fatigue += (tss - fatigue) / FATIGUE_DAYS;
    fitness += (tss - fitness) / FITNESS_DAYS;
  }
  return colors;
}

export function colorOn(request: ServiceRequest, day: string): DayColor {
  return colorsBetween(request, day, day)[0]!.color;
}

function colorOf(strain: number): DayColor {
  if (strain >= RED_FROM) return DayColor.Red;
  return strain >= YELLOW_FROM ? DayColor.Yellow : DayColor.Green;
}

export const dayColorResources: readonly Resource[] = [
  {
    path: 'v1/daylampcolors',
    get: (request) => {
      const read = (name: string) => dayOf(localTime(request, calendarTime(request.query.get(name), name)));
      const [firstDay, lastDay] = [read('startDate'), read('endDate')];
      if (lastDay > addDays(firstDay, MOST_DAYS)) refuse('endDate', `at most ${MOST_DAYS} days after startDate`);
      return { body: colorsBetween(request, firstDay, lastDay).map((day) => inAskedCase(request, day)) };
    },
  },
  {
    path: 'v1/daylampcolors/member-config',
    get: (request) => ({ body: inAskedCase(request, { setting: settingOf(request) }) }),
    post: (request) => {
      const { setting } = readConfig(request.body);
      configOf(request).set('setting', setting);
      return { body: inAskedCase(request, { setting }) };
    },
  },
];
