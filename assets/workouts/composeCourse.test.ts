/*
 * Runs short course sources through the composer and checks the resulting points, intervals, texts
 * and error messages, and also how values are turned into words. The compose helper gives each
 * source the same two variables and one shared block, so a test writes only the lines it is about.
 */
import { expect, test } from 'vitest';
import { composeCourse } from './composeCourse';
import { readSourceLines } from './SourceLine';
import { speak } from './Variables';

const blocks = new Map([['easy', readSourceLines('warm up 4:00 45..$power', 'shared')]]);
const compose = (source: string, turn?: number) =>
  composeCourse(readSourceLines(source, 'course'), { power: '90', time: '1:30' }, blocks, turn);

test('steps follow one another, and the last one fills up the length', () => {
  // The last step begins at 540 and would end at 720; the "~" carries it on to 900, the next
  // multiple of 300 seconds, and the ramp to 40 stretches with it.
  const { points, intervals, duration } = compose(
    'use easy\n2x\n  Climb $time $power+5\n  ride 1:00 50\ncool down 3:00~ 50..40',
  );
  expect(points.map(({ seconds, ftpPercent }) => [seconds, ftpPercent])).toEqual([
    [0, 45],
    [240, 90],
    [240, 95],
    [330, 95],
    [330, 50],
    [390, 50],
    [390, 95],
    [480, 95],
    [480, 50],
    [540, 50],
    [540, 50],
    [900, 40],
  ]);
  expect(intervals.map(({ name, start, end }) => [name, start, end])).toEqual([
    ['Climb 1', 240, 330],
    ['Climb 2', 390, 480],
  ]);
  expect(duration).toBe(900);
});

test('texts are shown in their rounds, at their moment', () => {
  // A set lasts 240 seconds. Inner belongs to the second "on" of the first set, which starts at
  // 120, hence 130; the others count from the start or end of a set, such as 240 - 30 = 210.
  const { texts } = compose(`
3x
  Set:
    2x
      on 1:00 100
        @0:10 [last in first] Inner
      off 1:00 50
    @-0:30 $left to go
    @50% [2] Second
    @50% [last] Last`);
  expect(texts.map(({ start, text }) => [start, text])).toEqual([
    [130, 'Inner'],
    [210, 'Two to go'],
    [360, 'Second'],
    [450, 'One to go'],
    [600, 'Last'],
    [690, 'No to go'],
  ]);
});

test('the wordings of a text take turns', () => {
  const source = 'ride 4:00 50\n  @0:10 Hello\n    Good morning\n  @2:00 Drink';
  // With two wordings, turns 1 and 3 pick the second and turn 2 the first; Drink has one wording,
  // so the turn changes nothing.
  const said = [1, 2, 3].map((turn) => compose(source, turn).texts.map(({ text }) => text));
  expect(said).toEqual([
    ['Good morning', 'Drink'],
    ['Hello', 'Drink'],
    ['Good morning', 'Drink'],
  ]);
});

test.each([
  ['Climb 4 90', 'course:1: cannot read: Climb 4 90'],
  ['ride 4:00 $speed', 'cannot read'],
  ['use nothing', 'no such block'],
  ['Set:\n  Climb 1:00 90', 'course:2: an interval inside another'],
  ['ride 4:00 50\n  @soon Hello', 'course:2: cannot read'],
  ['2x\n  ride 4:00 50\n    @0:10 [frist] Hello', 'course:3: cannot read'],
])('%j is refused, with its place', (source, problem) => {
  expect(() => compose(source)).toThrow(problem);
});

test('a text has its values in words', () => {
  const values = { count: '2', time: '1:30', rest: '2:30', power: '95' };
  expect(speak('$count climbs of $time, $count times. $rest of rest at {$power}.', values)).toBe(
    'Two climbs of 90 seconds, twice. Two and a half minutes of rest at {95}.',
  );
  // Minutes from 60 on are spoken as hours, so 90:00 is an hour and a half.
  const times = ['1:00:00', '90:00', '2:30:00', '3:48:00'].map((time) => speak('for $time', { time }));
  expect(times).toEqual([
    'for an hour',
    'for an hour and a half',
    'for two and a half hours',
    'for three hours and 48 minutes',
  ]);
});
