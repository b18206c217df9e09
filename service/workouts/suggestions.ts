import { DayColor, OndeckCategory, ProgressionId } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { colorOn, stressByDay } from '../calendar/dayColors';
import { addDays, todayOf } from '../calendar/days';
import { workoutCatalogue } from '../catalogue/workouts';
import { isUnwell } from '../plans/adaptation/illness';
import { integerText } from '../server/input';
import type { Resource, ServiceRequest } from '../server/Resource';
import { rankWorkouts } from './rankWorkouts';
import { riddenWorkouts } from './riddenWorkouts';

type Ridden = ReturnType<typeof riddenWorkouts>;

const { Endurance, Climbing, Attacking } = OndeckCategory;
const MOST_SETS = 5;
/** For so many days after an illness, nothing hard is recommended. */
const EASY_DAYS = 3;
/** A day with this much training stress was hard, whatever was ridden, unless the rider is used to nearly as much. */
const HARD_DAY = { least: 90, ofUsual: 1.5 };
const USUAL_DAYS = 21;
/** After so many days without a ride, a rider begins anew. */
const BREAK_DAYS = 14;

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

function categoryOf(workoutId: number | null): OndeckCategory {
  const zone = workoutCatalogue().workouts.get(workoutId ?? 0)?.progressionId;
  return ZONES.findIndex((zones) => zones.some((each) => each === zone));
}

/** An easy day follows a hard one or a break, easy days follow an illness, and the two hard categories take turns. */
function recommendCategory(request: ServiceRequest, workouts: Ridden): OndeckCategory {
  const today = todayOf(request);
  const color = colorOn(request, today);
  if (color === DayColor.Red || isUnwell(request, today)) return OndeckCategory.RedRestDay;
  if (color === DayColor.Yellow) return OndeckCategory.YellowRecoveryDay;
  const wasUnwell = Array.from({ length: EASY_DAYS }, (_, index) => addDays(today, -1 - index)).some((day) =>
    isUnwell(request, day),
  );
  const yesterday = addDays(today, -1);
  const stress = stressByDay(request, yesterday);
  const ridden = workouts.map(({ workoutId, day }) => ({ day, category: categoryOf(workoutId) }));
  const breakStart = addDays(today, -BREAK_DAYS);
  const hasPaused = ridden.length > 0 && ridden.at(-1)!.day < breakStart;
  const hard = ridden.filter(({ day, category }) => day >= breakStart && isHard(category));
  const usual = sumBy([...stress], ([day, tss]) => (day >= addDays(today, -USUAL_DAYS) ? tss : 0)) / USUAL_DAYS;
  const hardFrom = Math.max(HARD_DAY.least, HARD_DAY.ofUsual * usual);
  const wasHard = (day: string) => (stress.get(day) ?? 0) >= hardFrom || hard.some((ride) => ride.day === day);
  if (wasUnwell || hasPaused || wasHard(yesterday) || wasHard(today)) return Endurance;
  return hard.at(-1)?.category === Climbing ? Attacking : Climbing;
}

export const suggestions: Resource = {
  path: 'v1/ondeck',
  get: (request) => {
    const minutes = integerText(request.query.get('duration'), 'duration');
    const ridden = riddenWorkouts(request);
    const recommendedCategory = recommendCategory(request, ridden);
    const suggestionIds = suggestSets(request, minutes, ridden, !isHard(recommendedCategory));
    return { body: { recommendedCategory, suggestionIds } };
  },
};
