import { ProgressionId } from '@app/core/enumerations';
import { TEST_IDS } from '@app/core/training/workoutIds';
import { expect, test } from 'vitest';
import { catalogue } from './catalogue';
import { displayTimeOf } from './packagedWorkout';
import { levelsOf, targetsOf } from './rateCourse';
import { type Workout, WorkoutType } from './readCatalogue';

const training = catalogue.filter(({ type }) => type !== WorkoutType.Test);
const levelOf = ({ course, zone }: Workout) => levelsOf(targetsOf(course.points)).get(zone) ?? 1;
const minutesOf = ({ course }: Workout) => course.duration / 60;

/** What is wrong with which workout; nothing else may fail, so that one run names them all. */
function faults(workouts: readonly Workout[], find: (workout: Workout) => readonly string[]): string[] {
  return workouts.flatMap((workout) => find(workout).map((fault) => `${workout.name}: ${fault}`));
}

test('every name and id is there once, outside versions included', () => {
  const ids = catalogue.flatMap(({ id, outside }) => (outside ? [id, outside.id] : [id]));
  expect(new Set(ids).size).toBe(ids.length);
  expect(new Set(catalogue.map(({ name }) => name.toLowerCase())).size).toBe(catalogue.length);
  expect(ids).toEqual(expect.arrayContaining([...TEST_IDS, 438549, 438548, 1887, 115751]));
  expect(catalogue.length).toBeGreaterThanOrEqual(150);
});

test('every zone has workouts from the first level to the last, and from short to long', () => {
  for (const zone of Object.values(ProgressionId).filter(
    (id) => typeof id === 'number' && id !== ProgressionId.Missing,
  )) {
    const workouts = training.filter((workout) => workout.zone === zone && workout.type === WorkoutType.Regular);
    const levels = new Set(workouts.map((workout) => Math.min(9, Math.floor(levelOf(workout)))));
    expect(
      [...levels].toSorted((a, b) => a - b),
      ProgressionId[zone as number],
    ).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9]);
    expect(Math.min(...workouts.map(minutesOf))).toBeLessThanOrEqual(30);
    expect(Math.max(...workouts.map(minutesOf))).toBeGreaterThanOrEqual(75);
  }
  expect([Math.min(...training.map(minutesOf)), Math.max(...training.map(minutesOf))]).toEqual([20, 300]);
});

test('within a family, every workout is harder than the one before it', () => {
  const isFixed = ({ type }: Workout) => type !== WorkoutType.Regular;
  const found = faults(catalogue, (workout) => {
    const before = catalogue[catalogue.indexOf(workout) - 1];
    if (isFixed(workout) || before?.family !== workout.family) return [];
    return levelOf(workout) > levelOf(before) ? [] : [`level ${levelOf(workout)} after ${levelOf(before)}`];
  });
  expect(found).toEqual([]);
});

/** Seconds at FTP that a rider can spend above it before there is nothing left; a common reserve for trained riders. */
const RESERVE = 80;

test('a rider can finish every workout', () => {
  const found = faults(training, ({ course }) => {
    let reserve = RESERVE;
    let lowest = RESERVE;
    for (const target of targetsOf(course.points)) {
      const surplus = (target - 100) / 100;
      reserve -= surplus > 0 ? surplus : (surplus * (RESERVE - reserve)) / RESERVE;
      lowest = Math.min(lowest, reserve);
    }
    return lowest > 0 ? [] : [`the reserve falls to ${Math.round(lowest)}`];
  });
  expect(found).toEqual([]);
});

test('every workout begins and ends easily', () => {
  const found = faults(catalogue, ({ course: { points, intervals, duration } }) => {
    const problems = [];
    if (points[0]!.ftpPercent > 50 || (intervals[0]?.start ?? 180) < 180) problems.push('no warm-up');
    if (points.at(-1)!.ftpPercent > 50 || duration - (intervals.at(-1)?.end ?? 0) < 120) problems.push('no cool-down');
    return problems;
  });
  expect(found).toEqual([]);
});

test('the course has no gap, and every interval begins and ends where the target may change', () => {
  const found = faults(catalogue, ({ course: { points, intervals, duration } }) => {
    const starts = points.filter((_, index) => index % 2 === 0).map(({ seconds }) => seconds);
    const ends = points.filter((_, index) => index % 2 === 1).map(({ seconds }) => seconds);
    const isWhole = JSON.stringify([...starts, duration]) === JSON.stringify([0, ...ends]);
    const strays = intervals.filter(({ start, end }) => !starts.includes(start) || !ends.includes(end));
    return [...(isWhole ? [] : ['a gap']), ...strays.map(({ name }) => name)];
  });
  expect(found).toEqual([]);
});

test('every text can be read before its moment is over and before the next one comes', () => {
  const found = faults(catalogue, ({ course: { texts } }) =>
    texts.flatMap(({ start, text, until }, index) => {
      const end = start + displayTimeOf(text);
      const next = texts[index + 1]?.start ?? Infinity;
      if (end > until) return [`${end - until} s too late in its interval: ${text}`];
      return end > next ? [`${end - next} s into the next: ${text}`] : [];
    }),
  );
  expect(found).toEqual([]);
});

test('no placeholder is left, no line is too long to read on a bike, and nothing can be taken for markup', () => {
  const found = faults(catalogue, ({ course, about, goals, remark, outside }) => {
    const onBike = course.texts.map(({ text }) => text);
    const all = [...onBike, about, goals, remark, outside?.byPower ?? '', outside?.byFeel ?? ''];
    return [...all.filter((text) => /[$<>&@]|undefined/.test(text)), ...onBike.filter((text) => text.length > 150)];
  });
  expect(found).toEqual([]);
});

test('no text is shown more than twice in a workout', () => {
  const found = faults(catalogue, ({ course: { texts } }) => {
    const words = texts.map(({ text }) => text);
    return [...new Set(words)].filter((text) => words.filter((other) => other === text).length > 2);
  });
  expect(found).toEqual([]);
});

test('"the last" is said of the last round only', () => {
  const found = faults(catalogue, ({ course: { texts, intervals } }) =>
    texts.flatMap(({ start, text }) => {
      const current = intervals.find((interval) => interval.start <= start && start < interval.end);
      if (!current || !/^(The last|Your last) (one|effort|build|climb|start|attack|finish|wave|gust|bite)\b/.test(text))
        return [];
      const kind = current.name.replace(/ \d+$/, '');
      const after = intervals.filter(
        ({ name, start: later }) => later > current.start && name.replace(/ \d+$/, '') === kind,
      );
      return after.length > 0 ? [`${after.length} more follow: ${text}`] : [];
    }),
  );
  expect(found).toEqual([]);
});
