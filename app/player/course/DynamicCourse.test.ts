/*
 * These tests take courses through the changes a rider can make during a ride, and check the
 * course that comes out. `loaded` serves both kinds of dynamic course and is never altered,
 * because a change puts a new course in place of the old one. `extend` and `undo` play a tick and
 * then send a request for that same tick. Expected numbers are in seconds and percent of FTP, and
 * follow from the small workout below.
 */
import { loggerTo } from '@app/core/logging/TaggedLogger';
import { PlayerStageType } from '@app/core/training/playerStage';
import { emptyDataPoint } from '@app/formats/ride-file/CyclingData';
import { splitLines } from '@app/formats/textFields';
import type { ExtendInterval } from '@app/formats/workout-file/extensions';
import { makeCourseFromWorkoutFile } from '@app/formats/workout-file/makeCourse';
import { parseWorkoutFile } from '@app/formats/workout-file/parseWorkoutFile';
import { describe, expect, test } from 'vitest';
import { toRedIvePrecision } from './courseRules';
import { type DynamicCourse, DynamicRegularCourse } from './DynamicCourse';
import { DynamicRampTestCourse } from './DynamicRampTestCourse';
import { atIntensity, lastIntensity } from './intensity';

/**
 * The course data is in minutes, which become seconds: 50 percent until 600, 100 until 1200 and 40
 * until 1800. Two lines with the same minute make a sudden step. Intervals and texts are in
 * seconds already.
 */
const WORKOUT = `[COURSE DATA]
0\t50
10\t50
10\t100
20\t100
20\t40
30\t40
[END]
[INTERVAL DATA]
0\t1800\tWorkout
600\t1200\tEffort
[END]
[COURSE TEXT]
600\tGo
[END]`;
const loaded = makeCourseFromWorkoutFile(parseWorkoutFile(splitLines(WORKOUT)), 1, 250);
const logger = loggerTo(() => {});

/**
 * A duration of 0 turns the request into an undo.
 */
function extend(dynamic: DynamicCourse, tick: number, duration: number, stage = PlayerStageType.Running): void {
  // Without a played tick the course would drop the request, and a test of a refusal would pass
  // for the wrong reason.
  dynamic.onPlayerWillTick(tick);
  const request = { undo: duration === 0, duration, requestedAtTick: tick, isWarmupExtendable: true };
  dynamic.onExtendIntervalOrUndoRequested(request, stage);
}
const undo = (dynamic: DynamicCourse, tick: number) => extend(dynamic, tick, 0);

describe('a regular course', () => {
  test('a longer warm-up moves the effort and its text', () => {
    const dynamic = new DynamicRegularCourse(loaded, logger);
    extend(dynamic, 100, 300);
    // The segment around tick 100 ends at 600, so the 300 seconds go in there: the effort moves
    // from 600 to 900, and the end of the course from 1800 to 2100.
    expect(dynamic.course.intervals.find(({ name }) => name === 'Effort')).toMatchObject({ start: 900, end: 1500 });
    expect([dynamic.course.workoutTextAtTick(900), dynamic.course.lastTick]).toEqual(['Go', 2100]);
  });

  // A segment also ends at the first tick of a phase. At 1200 the search therefore starts from
  // 1201 and finds the end at 1800; starting from 1200 it would lengthen the effort instead.
  test.each([
    ['warm-up', 0, { start: 900, end: 1500 }],
    ['cool-down', 1200, { start: 600, end: 1200 }],
  ])('an extension at the first tick of the %s lengthens just that', (_, tick, effort) => {
    const dynamic = new DynamicRegularCourse(loaded, logger);
    extend(dynamic, tick, 300);
    expect(dynamic.course.intervals.filter(({ isFake }) => !isFake)).toMatchObject([{ start: 0, end: 2100 }, effort]);
  });

  test('a warm-up that is extended during an opener gets more easy minutes, and what announces the effort moves along', () => {
    // The opener climbs to 70 percent at 180, holds 130 until 240 and then 55 until 600.
    const opener = WORKOUT.replace('10\t50\n', '3\t70\n3\t130\n4\t130\n4\t55\n10\t55\n').replace(
      '600\tGo',
      '300\tEasy now\n585\tGet ready',
    );
    const course = makeCourseFromWorkoutFile(parseWorkoutFile(splitLines(opener)), 1, 250);
    const dynamic = new DynamicRegularCourse(course, logger);
    extend(dynamic, 200, 300);
    // The step ridden at tick 200 is above the easy limit of 75 percent, so the extension goes in
    // at 600. Had the hard step grown, tick 450 would still ask for 130.
    const targets = [200, 250, 450, 890].map((tick) => dynamic.course.targetPowerAtTickUnrounded(tick).rightPercent);
    expect(targets).toEqual([130, 55, 55, 55]);
    expect([300, 585, 885].map(dynamic.course.workoutTextAtTick)).toEqual(['Easy now', null, 'Get ready']);
    // At 210 nothing of the extension, which starts at 600, has been ridden, so it goes entirely
    // and the text returns to its old tick.
    undo(dynamic, 210);
    expect(dynamic.course.workoutTextAtTick(585)).toBe('Get ready');

    const harder = new DynamicRegularCourse(atIntensity(course, 120), logger);
    extend(harder, 100, 300);
    // The easy limit grows with the intensity, to 90 percent at 120. The climb's end, 70 × 1.2 =
    // 84, still counts as easy, so the extension holds it from 180 to 480.
    expect(harder.course.targetPowerAtTickUnrounded(400).rightPercent).toBe(84);
  });

  test('an undo keeps the part of the extension that was ridden', () => {
    const dynamic = new DynamicRegularCourse(loaded, logger);
    const commits: ExtendInterval[] = [];
    dynamic.didCommitExtendInterval$.subscribe((record) => commits.push(record));
    extend(dynamic, 1790, 600);
    undo(dynamic, 1850);
    // The undo takes back the full 600 seconds and then commits the 50 that were ridden, 1850 −
    // 1800, as an extension of their own.
    expect(commits).toMatchObject([
      { start: 1800, duration: 600, undo: false },
      { start: 1800, duration: 600, undo: true },
      { start: 1800, duration: 50, undo: false },
    ]);
    expect(dynamic.course.lastTick).toBe(1850);
  });

  // After the first undo, 10 ridden seconds (600 to 610) replace the second extension in the list.
  // They count as ended at tick 610, so the next undo stops there and never reaches the first
  // extension. The end is 1800 + 60 + 10 = 1870.
  test('a second undo does not take back an earlier extension, on which the ridden part stands', () => {
    const ramp = parseWorkoutFile(splitLines(WORKOUT.replace('10\t50', '10\t60')));
    const dynamic = new DynamicRegularCourse(makeCourseFromWorkoutFile(ramp, 1, 250), logger);
    extend(dynamic, 590, 60);
    extend(dynamic, 590, 60);
    undo(dynamic, 610);
    const before = dynamic.course;
    undo(dynamic, 610);
    expect([dynamic.course, before.lastTick]).toEqual([before, 1870]);
  });

  // The extension before each request moves the effort to 900–1500 and the cool-down to 1500–2100.
  // So 1000 lies in the effort, 2000 fails only because of its stage, and 900 is the very tick at
  // which the extension ends.
  test.each<[string, (dynamic: DynamicCourse) => void]>([
    ['an extension of the effort', (dynamic) => extend(dynamic, 1000, 60)],
    ['an extension of a finished ride', (dynamic) => extend(dynamic, 2000, 60, PlayerStageType.WorkoutComplete)],
    ['an undo after the extension has ended', (dynamic) => undo(dynamic, 900)],
  ])('%s is refused', (_, request) => {
    const dynamic = new DynamicRegularCourse(loaded, logger);
    extend(dynamic, 100, 300);
    const before = dynamic.course;
    request(dynamic);
    // Comparing by identity shows that a refusal does not even publish an equal copy.
    expect(dynamic.course).toBe(before);
  });

  test('steps of intensity do not compound', () => {
    const dynamic = new DynamicRegularCourse(loaded, logger);
    // Each value is the intensity wanted, not a factor on the last one. Multiplied together, the
    // three steps would give about 106.
    for (const value of [101, 102, 103]) dynamic.onIntensityChangeRequest({ percentChange: 1, value });
    expect(dynamic.course).toMatchObject({ intensity: 103 });
    expect(dynamic.course.targetPowerAtTickUnrounded(700).rightPercent).toBe(103);
  });

  test('the recorded targets tell the last intensity', () => {
    const record = (intensity: number, from: number, to: number) =>
      Array.from({ length: to - from }, (_, index) => {
        const target = toRedIvePrecision(atIntensity(loaded, intensity).targetPowerAtTickUnrounded(from + index));
        return { ...emptyDataPoint(from + index), targetPower: target.rightWatts };
      });
    const intensities = [50, 88, 95, 99, 100, 101, 105, 120];
    // The 110 percent at the start must not count: reading backwards, the search stops where a
    // target no longer fits the later ones. With no records the range stays open, which gives 100.
    const told = intensities.map((intensity) =>
      lastIntensity(loaded, [...record(110, 0, 500), ...record(intensity, 500, 700)]),
    );
    expect([...told, lastIntensity(loaded, [])]).toEqual([...intensities, 100]);
  });
});

describe('a ramp test', () => {
  test('stays more than two minutes ahead of the rider', () => {
    const dynamic = new DynamicRampTestCourse(loaded, logger);
    // Two steps exist from the start and end at 420. At 299 the look-ahead reaches 419, one second
    // short of a new step; at 300 it reaches 420.
    dynamic.onPlayerWillTick(299);
    expect(dynamic.course).toMatchObject({ lastTick: undefined, lastTickToDisplay: 420 });
    dynamic.onPlayerWillTick(300);
    expect(dynamic.course.intervals.at(-1)).toMatchObject({ name: 'Step 3', start: 420, end: 480 });
    expect(dynamic.course.targetPowerAtTickUnrounded(420)).toMatchObject({ leftPercent: 58, rightPercent: 64 });
  });

  test('is cut where the rider stopped, and gets one cool-down on the new FTP', () => {
    const dynamic = new DynamicRampTestCourse(loaded, logger);
    dynamic.onPlayerWillTick(845);
    dynamic.onCreateRampTestCooldown(280);
    dynamic.onPlayerWillTick(1100);
    dynamic.onCreateRampTestCooldown(100);
    const { sparsePoints, intervals, lastTick } = dynamic.course;
    // Step 10 runs at 46 + 10 × 6 = 106 percent. The cool-down is 40 and 30 percent of the new
    // FTP, expressed in the course's 250 W: 40 × 280 / 250 = 44.8. The later request with 100
    // changes nothing.
    expect(sparsePoints.slice(-3)).toEqual([
      { seconds: 845, ftpPercent: 106 },
      { seconds: 845, ftpPercent: 44.8 },
      { seconds: 1145, ftpPercent: 33.6 },
    ]);
    expect([intervals[0], ...intervals.slice(-2)]).toMatchObject([
      { name: 'Workout', end: 1145 },
      { name: 'Step 10', start: 840, end: 845 },
      { name: 'Cooldown', start: 845, end: 1145 },
    ]);
    expect(lastTick).toBe(1145);
  });
});
