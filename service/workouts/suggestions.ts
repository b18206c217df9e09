import { DayColor, OndeckCategory, ProgressionId } from '@app/core/enumerations';
import { activitiesOf } from '../activities/Activity';
import { colorOn } from '../calendar/dayColors';
import { addDays, dayOf, localTime } from '../calendar/days';
import { workoutCatalogue } from '../catalogue/workouts';
import { isUnwell } from '../plans/adaptation/illness';
import { integerText } from '../server/input';
import type { Resource, ServiceRequest } from '../server/Resource';
import { rankWorkouts } from './rankWorkouts';

const { Endurance, Climbing, Attacking } = OndeckCategory;
const MOST_SETS = 5;
/** For so many days after an illness, nothing hard is recommended. */
const EASY_DAYS = 3;

/** The zones of each category, in the order of the categories. */
const ZONES = [
  [ProgressionId.Endurance, ProgressionId.Tempo],
  [ProgressionId.SweetSpot, ProgressionId.Threshold],
  [ProgressionId.VO2Max, ProgressionId.Anaerobic, ProgressionId.Sprint],
];

/** Each set has one workout of each category, and the first set fits best. */
function suggestSets(request: ServiceRequest, minutes: number): (number | null)[][] {
  const rankings = ZONES.map((zones) => rankWorkouts(request, zones, minutes));
  const length = Math.min(MOST_SETS, Math.max(...rankings.map((ranking) => ranking.length)));
  return Array.from({ length }, (_, index) => rankings.map((ranking) => ranking[index]?.id ?? null));
}

function lastHardRide(request: ServiceRequest) {
  const { workouts } = workoutCatalogue();
  return activitiesOf(request)
    .all()
    .map(({ workoutId, dateTime }) => {
      const zone = workouts.get(workoutId ?? 0)?.progressionId;
      return { dateTime, category: ZONES.findIndex((zones) => zones.some((each) => each === zone)) };
    })
    .filter(({ category }) => category === Climbing || category === Attacking)
    .toSorted((a, b) => Date.parse(a.dateTime) - Date.parse(b.dateTime))
    .at(-1);
}

/** An easy day follows a hard one, easy days follow an illness, and the two hard categories take turns. */
function recommendCategory(request: ServiceRequest): OndeckCategory {
  const dayAt = (instant: string) => dayOf(localTime(request, instant));
  const today = dayAt(new Date().toISOString());
  const color = colorOn(request, today);
  if (color === DayColor.Red || isUnwell(request, today)) return OndeckCategory.RedRestDay;
  if (color === DayColor.Yellow) return OndeckCategory.YellowRecoveryDay;
  const last = lastHardRide(request);
  const wasUnwell = Array.from({ length: EASY_DAYS }, (_, index) => addDays(today, -1 - index)).some((day) =>
    isUnwell(request, day),
  );
  if (wasUnwell || (last && dayAt(last.dateTime) >= addDays(today, -1))) return Endurance;
  return last?.category === Climbing ? Attacking : Climbing;
}

export const suggestions: Resource = {
  path: 'v1/ondeck',
  get: (request) => {
    const minutes = integerText(request.query.get('duration'), 'duration');
    return { body: { recommendedCategory: recommendCategory(request), suggestionIds: suggestSets(request, minutes) } };
  },
};
