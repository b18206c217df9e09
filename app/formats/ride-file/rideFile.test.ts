/*
 * Tests the ride file writer against exact lines and the reader by what it returns. Most tests
 * feed the reader through a helper that turns blanks into tabs; a record that needs a real blank
 * goes straight to `parseRideFile`. One test joins both directions and expects a ride to survive
 * being written and read again.
 */
import { describe, expect, test } from 'vitest';
import { splitLines } from '../textFields';
import { emptyDataPoint } from './CyclingData';
import { parseRideFile } from './parseRideFile';
import { asLines, serializeIntervalData, serializeWorkoutData } from './serializeRideFile';

/** Blanks stand for tabs. */
const parse = (...lines: string[]) => parseRideFile(lines.map((line) => line.replaceAll(' ', '\t')));
const pointsOf = ({ sparseCourseData }: ReturnType<typeof parse>) =>
  sparseCourseData.map(({ seconds, ftpPercent }) => `${seconds}:${ftpPercent}`).join(' ');
/**
 * `span` fills three fields: start, end and name. Kilojoules tell two summaries of the same span
 * apart, and with 0 every figure in the line is zero.
 */
const summary = (span: string, kj = 1) => `3 ${span} False ${kj} 0 0 0 0 0 0 0 0`;
const STEP_COURSE = ['0 0 100', '0 60 100', '0 60 50', '0 120 50', '1 0 120 Workout False False'];

describe('writing', () => {
  test('rounds the readings of a point and spells out those that are missing', () => {
    const time = new Date('2021-05-06T07:08:09.678Z');
    const point = { ...emptyDataPoint(61), cadence: 87.6, power: 250.5, speed: 31.25, targetPower: 250, time };
    // 250.5 rounds up to 251, speed keeps its decimals and the milliseconds are cut off. A missing
    // heart rate or position is spelled `null`, but a missing start target or status leaves its
    // field empty.
    expect(serializeWorkoutData(point)).toBe(
      '2\t61\t88\tnull\t251\t31.25\t0\t250\t0\t\tnull\tnull\tnull\t\t2021-05-06T07:08:09Z',
    );
  });

  test('keeps a name with a tab or a line end inside its field', () => {
    expect(serializeIntervalData({ startTick: 0, endTick: 9, title: 'a\tb\nc', isCustom: true })).toBe(
      '3\t0\t9\ta b c\tTrue',
    );
  });

  test('gives a file that reads back as it was', () => {
    const ride = parse(
      ...STEP_COURSE,
      '4 60 30 True False',
      '2 0 90 140 200 31.25 0 200 8.5 199 59.12345678 10.50000000 12.5 2 2021-05-06T07:08:09Z',
      '3 0 120 Workout False 12.5 90 140 200 199 170 1 0.85 0',
    );
    // A field lost on the first reading would be missing from both sides of the comparison below,
    // so some are checked by value.
    expect(ride.workoutData[0]).toMatchObject({
      latitude: 59.12345678,
      altitude: 12.5,
      status: 2,
      startTargetPower: 199,
    });
    expect(parseRideFile(splitLines([...asLines(ride)].join('')))).toEqual(ride);
  });
});

describe('reading', () => {
  test('takes a rewound ride as it was last ridden', () => {
    // The index serves as power and shows which pass wrote a point: going back to tick 2 discards
    // powers 1 and 2.
    const { workoutData } = parse(...[1, 2, 3, 2, 3, 4].map((tick, index) => `2 ${tick} null null ${index}`));
    expect(workoutData.map(({ ticks, power }) => `${ticks}:${power}`)).toEqual(['1:0', '2:3', '3:4', '4:5']);
  });

  test('understands the long record names and the short points of old files', () => {
    const type =
      'Velantor.Interfaces.IWorkoutData, Velantor.Interfaces, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null';
    // The empty line and the unknown record are passed over without an error. A point that ends
    // before its status gets status 0.
    const { workoutData } = parseRideFile([`${type}\t5\t90\tnull\t200\tnull\t0\t210\t0`, '', 'other\t1']);
    expect(workoutData).toEqual([{ ...emptyDataPoint(5), cadence: 90, power: 200, targetPower: 210, status: 0 }]);
  });

  test('completes the pairs of course points', () => {
    // The lone point at 60 is doubled, and 50.9 is cut to 50, not rounded.
    expect(pointsOf(parse('0 0 50', '0 60 50.9', '0 120 80'))).toBe('0:50 60:50 60:50 120:80');
  });

  test.each([
    ['applies an extension', ['4 60 30 False False'], '0:100 90:100 90:50 150:50', 1],
    ['drops an extension with its undo', ['4 60 30 False', '4 60 30 False TRUE'], '0:100 60:100 60:50 120:50', 0],
    ['takes all extensions as applied when one is', ['4 60 30 False', '4 60 5 True'], '0:100 60:100 60:50 120:50', 2],
  ])('%s', (_, extensions, points, standing) => {
    const ride = parse(...STEP_COURSE, ...extensions);
    expect(pointsOf(ride)).toBe(points);
    expect(ride.courseIntervalData[0]!.end).toBe(ride.sparseCourseData.at(-1)!.seconds);
    // Extensions that remain are marked as applied, since the returned course already includes
    // them.
    expect(ride.extendIntervals.map(({ applied }) => applied)).toEqual(Array(standing).fill(true));
  });

  test('keeps only the latest summaries of a rewound ride', () => {
    const ride = parse(summary('0 600 Workout'), summary('0 60 A'), summary('60 120 B'), summary('0 60 A', 2));
    expect(ride.intervalData.map(({ name, kilojoules }) => `${name}:${kilojoules}`)).toEqual(['Workout:1', 'A:2']);
  });

  test('stops at an empty repetition of an interval that the course holds twice', () => {
    const twice = ['1 0 60 A False', '1 0 60 A False'];
    // The all-zero second A neither replaces the first nor lets B through, unlike the repeated A
    // in the test above.
    const ride = parse(...twice, summary('0 60 A'), summary('0 60 A', 0), summary('60 120 B'));
    expect(ride.intervalData.map(({ name, kilojoules }) => `${name}:${kilojoules}`)).toEqual(['A:1']);
  });

  test('fails on a flag that is neither true nor false', () => {
    expect(() => parse('1 0 60 A yes')).toThrow('String is not a boolean');
  });
});
