/*
 * Checks the figures worked out from a ride's recorded seconds: targets, the running summary,
 * interval averages, smoothed power and the FTP from a test. The rides are built in memory with
 * power held constant over stretches, so the expected numbers can be worked out by hand. Where a
 * figure is kept up from tick to tick, the tests also check its kept state: it must agree with a
 * replay, start again after a step back, or hold on to the best result.
 */
import { loggerTo } from '@app/core/logging/TaggedLogger';
import { makeCourseFromWorkoutFile } from '@app/formats/workout-file/makeCourse';
import { describe, expect, test, vi } from 'vitest';
import { IntervalTracker, primaryInterval, summarizeInterval } from './liveIntervals';
import { PowerSmoother } from './PowerSmoother';
import { fixLeftTargetPowerTicks, type RecordedTick } from './RecordedTick';
import {
  calculateFtpFromNonRampTest,
  calculateFtpFromRampTest,
  isEnoughDataForRampTestCalculation,
  RampTestRollingFtpSuggestionCalculator,
} from './testFtp';
import { WorkoutSummary } from './WorkoutSummary';

const BLANK = { cadence: null, heartRate: null, speed: null, leftTargetPower: 200, rightTargetPower: 200 };

/**
 * Both ends are included, so 101 to 200 gives 100 entries. The extra fields are spread last and
 * win over the blank ones.
 */
function held(first: number, last: number, power: number | null, more: Partial<RecordedTick> = {}): RecordedTick[] {
  return Array.from({ length: last - first + 1 }, (_, index) => ({ ...BLANK, ticks: first + index, power, ...more }));
}
const interval = (start: number, end: number, name = 'Effort') => ({ start, end, name, isFake: false, isTest: true });

test('a ride from the web service gets the target just before each second back', () => {
  const targets = [100, 100, 150, 150, null, 200];
  const recorded = targets.flatMap((rightTargetPower, tick) =>
    held(tick, tick, 100, { leftTargetPower: 0, rightTargetPower }),
  );
  // Tick 2, where the target rises to 150, gets the 100 of tick 1. Tick 0 has no predecessor and
  // takes its own right target, as does tick 5, whose predecessor has none. Tick 4 has no target
  // itself and stays null.
  const fixed = fixLeftTargetPowerTicks(recorded).map(({ leftTargetPower }) => leftTargetPower);
  expect(fixed).toEqual([100, 100, 100, 150, null, 200]);
});

describe('the running summary', () => {
  // Takes the ride in twice, second by second and as a whole, and demands equal summaries, so the
  // cases below cover both ways in. A second is pushed before onTick, which finds it as the last
  // entry.
  function summaryOf(seconds: RecordedTick[], ftp: number) {
    const [running, replayed] = [new WorkoutSummary(loggerTo(vi.fn())), new WorkoutSummary(loggerTo(vi.fn()))];
    const recorded: RecordedTick[] = [];
    for (const second of seconds) {
      recorded.push(second);
      running.onTick(recorded, ftp);
    }
    replayed.onTicksAltered(recorded, ftp);
    expect(replayed.summary).toEqual(running.summary);
    return running.summary;
  }

  // One second at 250 W is 0.25 kJ, which rounds to 0; an hour is 250 × 3600 J = 900 kJ. Coasting
  // halves the average but leaves the normalized power at 200. The jumps test a window of thirty
  // seconds: at tick 119 it reaches back to tick 90, so ten seconds of 200 W remain beside the
  // 300, while at tick 500 nothing old is left.
  test.each([
    ['one second', held(0, 0, 250), { totalKJ: 0, avgPower: 250, normalizedPower: 250, tss: 0 }],
    ['an hour at the FTP', held(0, 3599, 250), { totalKJ: 900, normalizedPower: 250, tss: 100 }],
    [
      'coasting',
      [...held(0, 99, 200), ...held(100, 199, 0)],
      { avgPower: 100, normalizedPower: 200, powerPointCount: 100 },
    ],
    ['a long jump', [...held(0, 99, 200), ...held(500, 500, 300)], { accumulatedPowerThirty: 300 }],
    ['a short jump', [...held(0, 99, 200), ...held(119, 119, 300)], { accumulatedPowerThirty: 10 * 200 + 300 }],
    ['no power', held(0, 99, null), { avgPower: 0, normalizedPower: 0, tss: 0, effectivePointCount: 100 }],
  ])('%s', (_, seconds, expected) => expect(summaryOf(seconds, 250)).toMatchObject(expected));

  test('refuses seconds that are out of order', () => {
    // Tick 5 comes twice: a repeated tick is refused, not just an earlier one.
    expect(() => summaryOf([...held(0, 5, 1), ...held(5, 5, 1)], 250)).toThrow('strictly increasing');
  });
});

describe('interval averages', () => {
  const realIntervals = [interval(0, 7200, 'Workout'), interval(10, 7200, 'Set'), interval(10, 20, 'Sprint')];
  const sparsePoints = [0, 7200].map((seconds) => ({ seconds, ftpPercent: 100 }));
  const file = { sparsePoints, realIntervals, trainerModes: [], workoutTexts: [], cooldownTextStart: null };
  const course = makeCourseFromWorkoutFile(file, 1, 200);

  test('belong to the outer of nested intervals, and at a boundary to the one that ends only if ends count', () => {
    // Set and Sprint both start at 10, so the later end decides.
    expect(primaryInterval(course, 10, false)?.name).toBe('Set');
    // With ends counted, the filler from 0 to 10 still holds tick 10, and it wins by its earlier
    // start.
    expect(primaryInterval(course, 10, true)).toMatchObject({ start: 0, end: 10, isFake: true });
  });

  test('count 0 W but no missing power, and neither a cadence nor a heart rate of 0', () => {
    const recorded = [
      ...held(10, 11, 300, { cadence: 90, heartRate: 150 }),
      ...held(12, 12, 0, { cadence: 0, heartRate: 0 }),
      ...held(13, 19, null),
      ...held(20, 20, 999),
    ];
    // Power is (300 + 300 + 0) / 3 = 200. The 999 W at tick 20 stay out, because the end tick
    // belongs to the next interval.
    expect(summarizeInterval(course, realIntervals[2]!, recorded)).toMatchObject({
      averagePower: 200,
      averageCadence: 90,
      averageHeartRate: 150,
    });
  });

  test('follow the cursor back, and forget seconds that were ridden again', () => {
    const recorded = [...held(10, 19, 100), ...held(20, 29, 300)];
    const tracker = new IntervalTracker(course, recorded);
    // Tick 19 lies before the newest second added, so the sums start again there and give 100;
    // going on to 29 yields (10 × 100 + 10 × 300) / 20 = 200.
    expect([29, 19, 29].map((tick) => tracker.summaryAt(tick).averagePower)).toEqual([200, 100, 200]);
    // The array is changed in place because the tracker holds on to it. Tick 29 is now another
    // object, which is how the tracker notices that its sums are stale.
    recorded.splice(10, 10, ...held(20, 29, 500));
    expect(tracker.summaryAt(29).averagePower).toBe(300);
    expect(() => tracker.summaryAt(7201)).toThrow('tick is out of range of the workout: 7201');
  });

  test('add only the newest second at each tick, however long the interval has lasted', () => {
    const counted = { ...course, targetPowerAtTickUnrounded: vi.fn(course.targetPowerAtTickUnrounded) };
    const tracker = new IntervalTracker(counted, held(0, 7000, 200));
    tracker.summaryAt(6999);
    // Forgets the calls made while catching up to tick 6999, so that just the step to 7000 is
    // counted.
    counted.targetPowerAtTickUnrounded.mockClear();
    tracker.summaryAt(7000);
    expect(counted.targetPowerAtTickUnrounded).toHaveBeenCalledOnce();
  });
});

test('smoothing averages its period, and shows a stop or a dropout at once', () => {
  const smoother = new PowerSmoother();
  const shown = [100, 200, 300, 0, null, 300].map((power, second) =>
    smoother.updatePower(power, 3, second * 1000, false),
  );
  // The last 200 is the mean of 300, 0 and 300: a stop counts as a reading, a dropout does not.
  expect(shown).toEqual([100, 150, 200, 0, null, 200]);
  expect(smoother.updatePower(400, 3, 6000, true)).toBe(400);
});

describe('the FTP from a test', () => {
  const efforts = [interval(100, 200), interval(300, 400)];
  // An effort runs from the second after its start to its end, so the 90 W at tick 100 do not
  // count and the first case gives 290 × 0.9 = 261. A dropout of 5 seconds in 100 leaves 95%
  // coverage, enough for the effort to count; 10 seconds of 100 are not.
  test.each([
    ['both efforts', [...held(0, 100, 90), ...held(101, 200, 300), ...held(301, 400, 280)], 261],
    ['a short dropout', [...held(101, 195, 300), ...held(196, 200, null)], 270],
    ['a second effort that was given up', [...held(101, 200, 300), ...held(301, 310, 500)], 270],
    ['only a hard start', held(101, 110, 500), null],
    ['no power', held(0, 400, null), null],
  ])('with %s', (_, recorded, ftp) => expect(calculateFtpFromNonRampTest(0.9, efforts, recorded).ftpRec).toBe(ftp));

  test('a ramp test needs its first step and a minute of power', () => {
    const rides = [[], held(0, 359, 100), held(0, 600, null), held(0, 360, 100)];
    expect(rides.map(isEnoughDataForRampTestCalculation)).toEqual([false, false, false, true]);
    // The calculation does not check the length of the test itself: the ride that ends at tick 359
    // still gives 75, so the check above has to be asked separately.
    expect(rides.map(calculateFtpFromRampTest)).toEqual([0, 75, 0, 75]);
  });

  test('the live suggestion keeps the best minute, and then the final FTP', () => {
    const calculator = new RampTestRollingFtpSuggestionCalculator();
    const recorded = [...held(0, 59, 400), ...held(60, 200, 100)];
    const suggestions = recorded.map((_, index) => {
      calculator.onTick(recorded.slice(0, index + 1));
      return calculator.suggestedFtp;
    });
    // At index 58 there are 59 entries, too few for a minute. Index 59 gives 0.75 × 400 = 300,
    // which outlasts the later minutes at 100 W.
    expect([suggestions[58], suggestions[59], suggestions[200]]).toEqual([null, 300, 300]);
    calculator.setFinalFtp(250);
    calculator.onTick(recorded);
    expect(calculator.suggestedFtp).toBe(250);
  });
});
