/*
 * Sorts one shuffled day with `plannedActivityComparator`: three legs of an A race among two
 * ordinary activities. The entries differ only in type, stress and being a leg, so the
 * comparator's other keys all tie.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { ActivityType, CustomPlanDiscipline, RacePriority } from '@app/core/enumerations';
import { expect, it } from 'vitest';
import { plannedActivityComparator } from './dayOrder';

const { Cycling, Running, Swimming } = ActivityType;

it('a day lists a triathlon in the order of the race, and other activities by their stress', () => {
  const entry = (type: ActivityType, tss: number, isLeg = false) => ({
    type,
    tss,
    workoutId: null,
    isOutside: false,
    isComplete: false,
    duration: durationOf(0),
    discipline: isLeg ? CustomPlanDiscipline.OlympicTriathlon : null,
    racePriority: isLeg ? RacePriority.A : RacePriority.None,
  });
  const day = [
    entry(Swimming, 20),
    entry(Running, 100),
    entry(Running, 60, true),
    entry(Cycling, 120, true),
    entry(Swimming, 0, true),
  ];
  // The swim leg leads despite its stress of 0, because leg order is compared before stress. The
  // ordinary run of 100 and swim of 20 follow the legs, higher stress first.
  const sorted = day.toSorted(plannedActivityComparator);
  expect(sorted.map(({ type, tss }) => [type, tss])).toEqual([
    [Swimming, 0],
    [Cycling, 120],
    [Running, 60],
    [Running, 100],
    [Swimming, 20],
  ]);
});
