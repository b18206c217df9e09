import { ActivityType, DayColor, OndeckCategory, ProgressionId, RacePriority } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { isOpenerTypeId } from '@app/core/training/workoutIds';
import { colorOn, stressByDay } from '../calendar/dayColors';
import { addDays, todayOf } from '../calendar/days';
import { occurrencesBetween } from '../calendar/recurrences';
import { BREAK_DAYS, isAway, riddenWorkouts } from '../calendar/riddenWorkouts';
import { workoutCatalogue } from '../catalogue/workouts';
import { isUnwell } from '../plans/adaptation/illness';
import { integerText } from '../server/input';
import type { Resource, ServiceRequest } from '../server/Resource';
import { isDone, plannedActivitiesOf } from '../tables/PlannedActivity';
import { rankWorkouts } from './rankWorkouts';

type Ridden = ReturnType<typeof riddenWorkouts>;

const { Endurance, Climbing, Attacking } = OndeckCategory;
const MOST_SETS = 5;
/** For so many days after an illness, nothing hard is recommended. `DAYS_BACK` in `SuggestionBasis.ts` follows it. */
const EASY_DAYS = 3;
/** A day with this much training stress was hard, whatever was ridden, unless the rider is used to nearly as much. */
const HARD_DAY = { least: 90, ofUsual: 1.5 };
const USUAL_DAYS = 21;

/** The zones of each category, in the order of the categories. */
const ZONES = [
  [ProgressionId.Endurance, ProgressionId.Tempo],
  [ProgressionId.SweetSpot, ProgressionId.Threshold],
  [ProgressionId.VO2Max, ProgressionId.Anaerobic, ProgressionId.Sprint],
];

/** Each set has one workout of each category, and the first set fits best. */
function suggestSets(
  request: ServiceRequest,
  minutes: number,
  ridden: Ridden,
  isEasyDay: boolean,
): (number | null)[][] {
  const zonesToday = isEasyDay ? [[ProgressionId.Endurance], ...ZONES.slice(1)] : ZONES;
  const rankings = zonesToday.map((zones) => rankWorkouts(request, zones, minutes, ridden));
  const length = Math.min(MOST_SETS, Math.max(...rankings.map((ranking) => ranking.length)));
  return Array.from({ length }, (_, index) => rankings.map((ranking) => ranking[index]?.id ?? null));
}

const isHard = (category: OndeckCategory) => category === Climbing || category === Attacking;

const trainingZoneOf = (workoutId: number | null) => workoutCatalogue().workouts.get(workoutId ?? 0)?.progressionId;

const categoryOf = (zone?: ProgressionId | null): OndeckCategory =>
  ZONES.findIndex((zones) => zones.some((each) => each === zone));

/**
 * The zone that suits what the calendar holds for today. Of several rides that are still to do, the one with the most
 * stress counts, as for the next workout that devices show. An open ride stands for the workout that it replaced. Before a
 * race, on a day of rest, and once the day's workouts are done, only an easy ride suits.
 */
function plannedZone(request: ServiceRequest, today: string): ProgressionId | null {
  const occurrences = occurrencesBetween(request, today, today).map(({ activity }) => activity);
  const planned = [...plannedActivitiesOf(request).all(), ...occurrences]
    .filter(({ date }) => addDays(date, 0) === today)
    .toSorted((a, b) => Number(isDone(a)) - Number(isDone(b)) || b.stressEstimateValue - a.stressEstimateValue);
  for (const each of planned) {
    const workout = workoutCatalogue().workouts.get(each.workoutId ?? 0);
    if (each.type === ActivityType.Rest || each.racePriority !== RacePriority.None) return ProgressionId.Endurance;
    if (workout && (isDone(each) || isOpenerTypeId(workout.type))) return ProgressionId.Endurance;
    if (workout?.progressionId) return workout.progressionId;
  }
  return null;
}

/**
 * The day's colour comes first, and easy days follow an illness or a break. Otherwise the calendar decides, and where it
 * asks for nothing, an easy day follows a hard one, and the two hard categories take turns.
 */
function recommend(request: ServiceRequest, workouts: Ridden) {
  const today = todayOf(request);
  const easy = (recommendedCategory: OndeckCategory) => ({ recommendedCategory, isEasyDay: true });
  const color = colorOn(request, today);
  if (color === DayColor.Red || isUnwell(request, today)) return easy(OndeckCategory.RedRestDay);
  if (color === DayColor.Yellow) return easy(OndeckCategory.YellowRecoveryDay);
  const wasUnwell = Array.from({ length: EASY_DAYS }, (_, index) => addDays(today, -1 - index)).some((day) =>
    isUnwell(request, day),
  );
  if (wasUnwell || isAway(request, workouts)) return easy(Endurance);
  const planned = plannedZone(request, today);
  if (planned) return { recommendedCategory: categoryOf(planned), isEasyDay: planned === ProgressionId.Endurance };

  const yesterday = addDays(today, -1);
  const stress = stressByDay(request, yesterday);
  const ridden = workouts.map(({ workoutId, day }) => ({ day, category: categoryOf(trainingZoneOf(workoutId)) }));
  const hard = ridden.filter(({ day, category }) => day >= addDays(today, -BREAK_DAYS) && isHard(category));
  const usual = sumBy([...stress], ([day, tss]) => (day >= addDays(today, -USUAL_DAYS) ? tss : 0)) / USUAL_DAYS;
  const hardFrom = Math.max(HARD_DAY.least, HARD_DAY.ofUsual * usual);
  const wasHard = (day: string) => (stress.get(day) ?? 0) >= hardFrom || hard.some((ride) => ride.day === day);
  if (wasHard(yesterday) || wasHard(today)) return easy(Endurance);
  return { recommendedCategory: hard.at(-1)?.category === Climbing ? Attacking : Climbing, isEasyDay: false };
}

export const suggestions: Resource = {
  path: 'v1/ondeck',
  get: (request) => {
    const minutes = integerText(request.query.get('duration'), 'duration');
    const ridden = riddenWorkouts(request);
    const { recommendedCategory, isEasyDay } = recommend(request, ridden);
    return { body: { recommendedCategory, suggestionIds: suggestSets(request, minutes, ridden, isEasyDay) } };
  },
};
