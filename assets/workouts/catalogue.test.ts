/*
 * Checks the finished catalogue as data: its ids and names, the spread of levels and lengths, the
 * shape of each course and the texts shown during it. Most tests pass a function to faults, which
 * gathers messages from all workouts, and then expect an empty list, so a failure shows every
 * offender. Targets are looked at second by second through targetsOf, while points, intervals and
 * texts carry times in seconds from the start of the course.
 */
import { ProgressionId } from '@app/core/enumerations';
import { TEST_IDS } from '@app/core/training/workoutIds';
import { expect, test } from 'vitest';
import { catalogue } from './catalogue';
import { packageCatalogue } from './packagedCatalogue';
import { displayTimeOf } from './packagedWorkout';
import { levelsOf, targetsOf } from './rateCourse';
import { type Workout, WorkoutType } from './readCatalogue';

const training = catalogue.filter(({ type }) => type !== WorkoutType.Test);
/**
 * The level in the workout's own zone, or 1 if the course earns none there.
 */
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
  // These ids have to stay in the catalogue; others may come and go.
  expect(ids).toEqual(expect.arrayContaining([...TEST_IDS, 438549, 438548, 1887, 115751]));
  expect(catalogue.length).toBeGreaterThanOrEqual(150);
});

test('every zone has workouts from the first level to the last, and from short to long', () => {
  // The values of a numeric enum include its names, so only the numbers are kept.
  for (const zone of Object.values(ProgressionId).filter(
    (id) => typeof id === 'number' && id !== ProgressionId.Missing,
  )) {
    const workouts = training.filter((workout) => workout.zone === zone && workout.type === WorkoutType.Regular);
    // Levels are rounded down and those above 9 count as 9: 4.8 fills level 4, and 10.3 fills
    // level 9.
    const levels = new Set(workouts.map((workout) => Math.min(9, Math.floor(levelOf(workout)))));
    expect(
      [...levels].toSorted((a, b) => a - b),
      ProgressionId[zone as number],
    ).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9]);
    expect(Math.min(...workouts.map(minutesOf))).toBeLessThanOrEqual(30);
    expect(Math.max(...workouts.map(minutesOf))).toBeGreaterThanOrEqual(75);
  }
  // The extremes are exact. A workout shorter than 20 minutes or longer than 300 fails here until
  // the numbers are changed.
  expect([Math.min(...training.map(minutesOf)), Math.max(...training.map(minutesOf))]).toEqual([20, 300]);
});

test('within a family, every workout is harder than the one before it', () => {
  const isFixed = ({ type }: Workout) => type !== WorkoutType.Regular;
  const found = faults(catalogue, (workout) => {
    // Relies on the catalogue listing a family's workouts side by side, from easy to hard. The
    // very first workout has none before it and passes.
    const before = catalogue[catalogue.indexOf(workout) - 1];
    if (isFixed(workout) || before?.family !== workout.family) return [];
    // An equal level is a fault too.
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
      // Above FTP the surplus is spent: at 120 percent 0.2 a second, so a full reserve lasts 400
      // seconds. Below it, the reserve refills in proportion to how empty it is: at 50 percent
      // with 40 of 80 left, by 0.25 a second. It therefore never rises above RESERVE.
      reserve -= surplus > 0 ? surplus : (surplus * (RESERVE - reserve)) / RESERVE;
      // The lowest point is kept because a later recovery would hide that the reserve had run out.
      lowest = Math.min(lowest, reserve);
    }
    return lowest > 0 ? [] : [`the reserve falls to ${Math.round(lowest)}`];
  });
  expect(found).toEqual([]);
});

test('every workout begins and ends easily', () => {
  const found = faults(catalogue, ({ course: { points, intervals, duration } }) => {
    const problems = [];
    // Without intervals, the fallback of 180 lets the length of the warm-up pass, and only the
    // first target counts.
    if (points[0]!.ftpPercent > 50 || (intervals[0]?.start ?? 180) < 180) problems.push('no warm-up');
    // What is added to a warm-up is ridden at the pace of its last easy step.
    if (targetsOf(points)[(intervals[0]?.start ?? duration) - 1]! > 75) problems.push('no easy end of the warm-up');
    // At least two minutes have to follow the last interval. Without intervals, the whole duration
    // counts.
    if (points.at(-1)!.ftpPercent > 50 || duration - (intervals.at(-1)?.end ?? 0) < 120) problems.push('no cool-down');
    return problems;
  });
  expect(found).toEqual([]);
});

test('a ride outside stays below the watts that its text sets as the limit', () => {
  const limited = packageCatalogue().flatMap(({ row: { name, description, coursePoints } }) => {
    // The number in braces is compared directly with the second field of the course points, so
    // both have to be in the same unit.
    const limit = /no more than \{(\d+)\}/.exec(description ?? '')?.[1];
    const targets = coursePoints.split(';').map((point) => Number(point.split(',')[1]));
    return limit ? { name, limit: Number(limit), highest: Math.max(...targets) } : [];
  });
  // If the wording of the limit changed, the pattern would find nothing and the next check would
  // pass without testing a ride.
  expect(limited.length).toBeGreaterThan(0);
  expect(limited.filter(({ limit, highest }) => highest > limit)).toEqual([]);
});

test('the course has no gap, and every interval begins and ends where the target may change', () => {
  const found = faults(catalogue, ({ course: { points, intervals, duration } }) => {
    const starts = points.filter((_, index) => index % 2 === 0).map(({ seconds }) => seconds);
    const ends = points.filter((_, index) => index % 2 === 1).map(({ seconds }) => seconds);
    // Points come in pairs, the start and the end of a step. Points at 0, 300, 300 and 600 with a
    // duration of 600 give 0, 300, 600 on both sides; a gap, an overlap or a point without its
    // partner makes them differ.
    const isWhole = JSON.stringify([...starts, duration]) === JSON.stringify([0, ...ends]);
    // An interval may span several steps, but has to begin with one and end with one.
    const strays = intervals.filter(({ start, end }) => !starts.includes(start) || !ends.includes(end));
    return [...(isWhole ? [] : ['a gap']), ...strays.map(({ name }) => name)];
  });
  expect(found).toEqual([]);
});

test('every text can be read before its moment is over and before the next one comes', () => {
  const found = faults(catalogue, ({ course: { texts } }) =>
    texts.flatMap(({ start, text, until }, index) => {
      const end = start + displayTimeOf(text);
      // Texts have to be in order of time. The last one is bound only by the end of its own
      // interval.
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
    // speak and fillIn leave an unknown $name as it is, which the dollar sign reveals here. The
    // limit of 150 characters holds only for texts shown during the ride.
    return [...all.filter((text) => /[$<>&@]|undefined/.test(text)), ...onBike.filter((text) => text.length > 150)];
  });
  expect(found).toEqual([]);
});

test('no text is shown twice in a workout', () => {
  const found = faults(catalogue, ({ course: { texts } }) => {
    const words = texts.map(({ text }) => text);
    // indexOf finds the first occurrence, so only the repeats are reported.
    return words.filter((text, index) => words.indexOf(text) < index);
  });
  expect(found).toEqual([]);
});

const COMMAND = /\b(go|push|stand up|everything|three, two, one)\b/i;
const NUMBERS = new Map([
  ...['one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight'].map((word, index) => [word, index + 1] as const),
  ...Object.entries({ ten: 10, fifteen: 15, twenty: 20, 'twenty-five': 25, thirty: 30, forty: 40, 'forty-five': 45 }),
]);
/**
 * Undefined if the pattern does not match or the word is not in NUMBERS. The checks below then
 * take the text as making no claim.
 */
const numberIn = (text: string, pattern: RegExp) => NUMBERS.get(pattern.exec(text)?.[1]?.toLowerCase() ?? '');
/**
 * Only at the beginning of a text, as in "Thirty easy seconds". "Ten seconds gone" tells what is
 * over, not what is left.
 */
const TIME = /^([\w-]+)(?: more| easy| hard| full)? (?:seconds|minutes?)\b(?! gone)/i;
/**
 * Finds 3 in "three efforts left". "Two minutes left" yields no count, because a number before
 * minutes or thirds is passed over.
 */
const ROUNDS_LEFT = /\b([\w-]+) (?!minutes?|thirds?)(?:\w+ )?(?:left|more to come)\b/i;
const LAST = /^(The last|Your last) (one|effort|build|climb|start|attack|finish|wave|gust|bite|hill|line)\b/;

test('what a rider is told is true at that very second', () => {
  const found = faults(catalogue, ({ course: { points, texts, intervals } }) => {
    const targets = targetsOf(points);
    // A rise is a jump within one second by more than 12 points of FTP: 55 to 68 counts, 55 to 67
    // does not, nor does a gradual ramp.
    const rises = points.filter(({ seconds, ftpPercent }, index) => {
      const before = points[index - 1];
      return before?.seconds === seconds && ftpPercent - before.ftpPercent > 12;
    });
    // 0 without intervals, which turns off the checks for the warm-up.
    const firstEffort = intervals[0]?.start ?? 0;
    // "Climb 3" and "Climb 1" are the same kind.
    const kindOf = ({ name }: { name: string }) => name.replace(/ \d+$/, '');

    return texts.flatMap(({ start, text, until }) => {
      const left = until - start;
      const isBeforeEffort = left <= 30 && rises.some(({ seconds }) => seconds === until);
      const time = numberIn(text, TIME);
      const roundsLeft = numberIn(text, ROUNDS_LEFT);
      // If intervals overlap, the one listed last is taken.
      const current = intervals.findLast((interval) => interval.start <= start && start < interval.end);
      // Also true outside of any interval, so a text there is not blamed for saying "last".
      const isLast = !intervals.some((other) => current && other.start > start && kindOf(other) === kindOf(current));
      // Each key is a message, and a truthy value means that it applies. A stated time may be off
      // by 10 seconds: "Thirty seconds" passes with 38 left, but not with 41. A count has to match
      // the rises still to come exactly. In the warm-up, a time may be named only in the last 30
      // seconds before a rise.
      const problems = {
        'a command before its second': isBeforeEffort && COMMAND.test(text) && !/zero|ready/i.test(text),
        [`${left} s are left`]: time && Math.abs(time * (/seconds/.test(text) ? 1 : 60) - left) > 10,
        'a wrong count': roundsLeft && roundsLeft !== rises.filter(({ seconds }) => seconds > start).length,
        'not the last': LAST.test(text) && !isLast,
        'a warm-up that may be extended': start < firstEffort && time && !isBeforeEffort,
        'no effort follows': start < firstEffort && /\b(effort|hard)\b/i.test(text) && Math.max(...targets) < 80,
      };
      return Object.entries(problems).flatMap(([problem, isThere]) => (isThere ? `${problem}: ${text}` : []));
    });
  });
  expect(found).toEqual([]);
});
