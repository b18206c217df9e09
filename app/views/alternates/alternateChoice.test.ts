/*
 * Checks how alternates are filtered, sorted and preselected, using one fixed set of candidates
 * and a member at level 3.4. The candidates sit on the edges of the difficulty ranges, so a
 * shifted boundary changes the expected names. The last test covers the range labels that go with
 * those difficulties.
 */
import { WorkoutDifficultyRating } from '@app/core/enumerations';
import { ACTIVE_RECOVERY_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { ALL_DURATIONS, durationOptionOf, getDifficultyOptions } from '@app/widgets/workout-choice/choiceOptions';
import moment from 'moment';
import { expect, it } from 'vitest';
import { initialChoice, matchingAlternates } from './alternateChoice';

const { Recovery, Achievable, Productive, Stretch } = WorkoutDifficultyRating;
/**
 * Builds just the fields that the filters read, which is enough because matchingAlternates is
 * generic over them.
 */
const workout = (name: string, rungmark: number, minutes = 60, type = 1) => ({
  name,
  rungmark,
  type,
  duration: moment.duration(minutes, 'minutes'),
});
const alternates = {
  memberLevel: 3.4,
  candidates: [
    workout('Edge', 4.4),
    workout('Bend', 3.5, 65),
    workout('Arch', 3.5),
    workout('Low', 2),
    workout('Level', 3.4),
    workout('Steep', 5.9, 90),
    workout('Spin', 1, 30, ACTIVE_RECOVERY_WORKOUT_TYPE_ID),
  ],
};

// Bend lasts 65 minutes and still counts as 60. Arch and Bend tie at 3.5 and are ordered by name,
// while Achievable runs downwards from 3.4 to 2. Spin is found by its type, not by its level.
it.each([
  [Productive, 60, ['Arch', 'Bend', 'Edge']],
  [Achievable, 60, ['Level', 'Low']],
  [Stretch, 60, []],
  [Recovery, ALL_DURATIONS, ['Spin']],
])('lists the alternates of difficulty %i and length %i', (difficulty, duration, names) => {
  expect(matchingAlternates(alternates, { difficulty, duration }).map(({ name }) => name)).toEqual(names);
});

it("opens on the workout's own difficulty, and on its length unless nothing has it", () => {
  expect(initialChoice(alternates, workout('Own', 5, 90))).toEqual({ difficulty: Stretch, duration: 90 });
  // Level 5 is Stretch for this member, and the one Stretch candidate lasts 90 minutes, so a
  // length of 60 gives way to all durations.
  expect(initialChoice(alternates, workout('Own', 5, 60))).toEqual({ difficulty: Stretch, duration: ALL_DURATIONS });
  // Level 9 lies above the last range, which ends at 7.9, so the choice falls back to Productive.
  expect(initialChoice(alternates, workout('Own', 9, 60))).toEqual({ difficulty: Productive, duration: 60 });
  // 32 minutes belongs to no option although 30 is close, whereas 10 is raised to 30 and 160
  // lowered to 150.
  expect([0, 10, 32, 40, 160].map(durationOptionOf)).toEqual([ALL_DURATIONS, 30, ALL_DURATIONS, 45, 150]);
});

it('names the levels behind each difficulty', () => {
  expect(getDifficultyOptions(3.4).map(({ subLabel }) => subLabel)).toEqual([
    ' ',
    'Levels 1.0 - 3.4',
    'Levels 3.5 - 4.4',
    'Levels 4.5 - 5.9',
    'Levels 6.0 - 7.9',
  ]);
  // For a member at level 1 the range runs from 1.0 to 1.0, and the label becomes a single level.
  expect(getDifficultyOptions(1)[1]?.subLabel).toBe('Level 1.0');
});
