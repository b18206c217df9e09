/*
 * Checks how workout files are read and written, from raw text to parsed records and back. The
 * reading tests pass lines straight to the parser through a small helper, so tabs and section
 * headers stand in the test as they would in a file. The last two tests go the whole way round: an
 * object is written to text, split into lines and parsed again, which ties writer and parser to
 * one layout.
 */
import { TrainerMode } from '@app/core/enumerations';
import { expect, test } from 'vitest';
import { splitLines } from '../textFields';
import { parseWorkoutFile } from './parseWorkoutFile';
import { writeWorkoutFile } from './writeWorkoutFile';

const parse = (...lines: string[]) => parseWorkoutFile(lines);

// CR LF counts as one line end, not two. Only one empty piece is dropped at the end, so `a` with
// three line ends keeps two empty lines, and an empty text has no lines at all.
test.each([
  ['a\r\nb\nc\rd\n', ['a', 'b', 'c', 'd']],
  ['a\n\n\n', ['a', '', '']],
  ['', []],
])('%j has the lines %j', (text, lines) => {
  expect(splitLines(text)).toEqual(lines);
});

// Minutes are rounded to the nearest second: 0.0083 is 0.498 s and becomes 0, while 0.00834 is
// 0.5004 s and becomes 1. Percentages are cut, so 55.9 gives 55. Both lines with 99 stand outside
// a section and must leave no point.
test('points are at whole seconds; sections may come twice, and one left open runs to the end', () => {
  const { sparsePoints } = parse(
    '0\t99',
    '[COURSE DATA]',
    '0.0083\t50',
    '0.00834\t55.9',
    '[END COURSE DATA]',
    '2\t99',
    '[COURSE DATA] again',
    ' 1.5 min\t60 %',
  );
  expect(sparsePoints).toEqual([
    { seconds: 0, ftpPercent: 50 },
    { seconds: 1, ftpPercent: 55 },
    { seconds: 90, ftpPercent: 60 },
  ]);
});

// The same record is read twice. Its offset of 20 moves the start from 100 to 120 both times, but
// the offset itself is kept only the second time, when the announced start of 110 is known and 120
// is past it.
test('texts of the cool-down are those after the line that announces them', () => {
  const late = '100\tSpin\t10\t\t\t\t\t20';
  const { workoutTexts } = parse(
    '[COURSE TEXT]',
    '120\tGo',
    late,
    '[END]',
    'COOLDOWN TEXT START 110',
    '[COURSE TEXT]',
    late,
  );
  expect(workoutTexts).toEqual([
    { startTicks: 120, durationTicks: 8, text: 'Go', rampTestCooldownOffset: null },
    { startTicks: 120, durationTicks: 10, text: 'Spin', rampTestCooldownOffset: null },
    { startTicks: 120, durationTicks: 10, text: 'Spin', rampTestCooldownOffset: 20 },
  ]);
});

// The tab after `Test` makes a fourth field that is empty; its presence alone sets the flag.
test('any further field marks a test interval', () => {
  const { realIntervals } = parse('[INTERVAL DATA]', '0\t60\tEasy', '60\t120\tTest\t');
  expect(realIntervals.map(({ name, isTest }) => [name, isTest])).toEqual([
    ['Easy', false],
    ['Test', true],
  ]);
});

test('trainer modes of other kinds are skipped, and one without a kind is an error', () => {
  const { trainerModes } = parse('[MODE DATA]', '30\tSLOPE\t4', '40\terg\t150', '50\tother\t1');
  expect(trainerModes).toEqual([
    { tick: 30, type: TrainerMode.Standard, standardModeData: { level: 4 }, ergModeData: null },
    { tick: 40, type: TrainerMode.Erg, standardModeData: null, ergModeData: { power: 150 } },
  ]);
  expect(() => parse('[MODE DATA]', '30')).toThrow('without a name');
});

// 18,000 points, one a second, show that dividing by 60 and rounding on the way back loses no
// second. The second text is stored as 100 plus an offset of 10, so it reads back at 110.
test('what is written reads back the same, at every second of the longest workout', () => {
  const at = { ergModeData: null, standardModeData: null };
  const file = {
    sparsePoints: Array.from({ length: 5 * 3600 }, (_, seconds) => ({ seconds, ftpPercent: seconds % 200 })),
    realIntervals: [{ start: 0, end: 60, name: 'Test', isFake: false, isTest: true }],
    trainerModes: [
      { ...at, tick: 0, type: TrainerMode.Standard, standardModeData: { level: 3 } },
      { ...at, tick: 60, type: TrainerMode.Erg, ergModeData: { power: 100 } },
    ],
    workoutTexts: [
      { startTicks: 5, durationTicks: 12, text: 'Go', rampTestCooldownOffset: null },
      { startTicks: 110, durationTicks: 12, text: 'Spin', rampTestCooldownOffset: 10 },
    ],
    cooldownTextStart: 100,
  };
  expect(parseWorkoutFile(splitLines(writeWorkoutFile(file)))).toEqual(file);
});

// If the line end survived, the next line would begin with `[END]` and close the section early; a
// surviving tab would push the duration out of its field.
test('a text with tabs and line ends stays one field', () => {
  const texts = [{ startTicks: 0, durationTicks: 9, text: 'One\t[END]\r\n[END]', rampTestCooldownOffset: null }];
  const file = { sparsePoints: [], realIntervals: [], trainerModes: [], workoutTexts: texts, cooldownTextStart: null };
  expect(parseWorkoutFile(splitLines(writeWorkoutFile(file))).workoutTexts).toMatchObject([
    { text: 'One [END] [END]', durationTicks: 9 },
  ]);
});
