// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { durationOf } from '@app/core/dates/DateTime';
import { ActivityType, OpenType, ProgressionId, RacePriority } from '@app/core/enumerations';
import { cyclingRungmarkTable } from '@app/data/tables/levelTables';
import { memberWorkoutTable, workoutTable } from '@app/data/tables/workoutTables';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivityDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import { MemberWorkoutService } from '@app/domain/workouts/MemberWorkoutService';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import { act, cleanup, render, screen } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it } from 'vitest';
import { type WorkoutCardItem, WorkoutCardViewModelFactory } from './cardViewModels';
import { fitDataGroups, getWorkoutCardDataGroups } from './dataGroups';
import { WorkoutCard, type WorkoutCardProps } from './WorkoutCard';

const { Threshold } = ProgressionId;
const HOUR = durationOf(3_600_000);

// Unmounts what a test has rendered, so that a text found in the next test cannot come from an
// earlier card.
afterEach(cleanup);

/**
 * Opens a device of its own for each test, with one stored workout, and returns that workout with
 * a function that renders a card in the device's container.
 */
async function openDevice() {
  const device = await openDeviceAlone({ ftp: 250 });
  const figures = {
    duration: HOUR,
    tss: 64,
    intensityFactor: 0.615,
    averageFtpPercent: 65,
    coursePoints: '0,65;3600,65',
  };
  await device.store(workoutTable, { id: 5, name: 'Ridge Walk', progressionId: Threshold, rungmark: 4.4, ...figures });
  // The assertion rests on the row stored just above under the same id.
  const workout = (await device.container.get(IPartialWorkoutServiceType).get(5))!;
  const show = (props: WorkoutCardProps) =>
    render(<ContainerProvider container={device.container}>{() => <WorkoutCard {...props} />}</ContainerProvider>);
  return { ...device, workout, show };
}

it("rates a workout by the rider's own level, and follows it", async () => {
  const { store, workout, show } = await openDevice();
  const level = { id: Threshold, memberId: 1 };
  // The second row belongs to another member. If the card took that 9 for the rider's level, the
  // workout's 4.4 would lie far below it and the rating would differ.
  await store(cyclingRungmarkTable, { ...level, rungmark: 3.4 }, { ...level, memberId: 2, rungmark: 9 });
  show({ item: workout });
  await screen.findByText('Productive');
  expect(screen.getByTestId('workoutZone').textContent).toBe('Threshold 4.4');

  // The rider's level rises to the workout's own 4.4, so the gap shrinks from 1 to 0. The card is
  // not rendered again by hand: it has to follow the stored row by itself.
  await act(() => store(cyclingRungmarkTable, { ...level, rungmark: 4.4 }));
  await screen.findByText('Achievable');
});

it('shows an open ride and a race by their kind', async () => {
  const { show } = await openDevice();
  const item = new PlannedActivity({ name: 'Spring Classic' });
  // The textContent joins neighbouring texts without a space, hence "Solo RideEasy Ride" below.
  // The end anchors in the patterns also prove that no figures follow, as this activity has none.
  const textOf = (props: Partial<WorkoutCardProps>) => show({ item, ...props }).container.textContent;
  expect(textOf({ openType: OpenType.SoloRide, originalDayRating: ActivityDifficultyRating.EasyRide })).toMatch(
    /Solo RideEasy Ride$/,
  );
  expect(textOf({ racePriority: RacePriority.A })).toMatch(/Spring ClassicARace$/);
});

it('gives each kind of item its own figures', async () => {
  const { container, store, workout } = await openDevice();
  const figuresOf = (item: WorkoutCardItem) =>
    getWorkoutCardDataGroups(container.get(WorkoutCardViewModelFactory).create(item)).map(({ metric }) => metric);
  // A plan's item with nothing but a duration. Each case below adds what it is about.
  const ofPlan = { displayName: '', duration: HOUR, intensity: null, intensityFactor: null, distance: null };

  // The intensity of 0.615 is rounded to two places, and the last figure is 65 percent of the FTP
  // of 250, 162.5 rounded up.
  expect(figuresOf(workout)).toEqual(['01:00:00', 64, '0.62', 163]);
  // No load is given here, so it has to be derived from the hour and the intensity: 0.75 × 0.75 ×
  // 100 = 56.25, shown as 56.
  expect(figuresOf({ ...ofPlan, type: ActivityType.Running, intensityFactor: 0.75 })).toEqual(['01:00:00', 56, '0.75']);
  // A plan's swim shows its distance alone, although it has a duration. The planned swim below
  // shows both, and its actual distance takes the place of the planned one.
  expect(figuresOf({ ...ofPlan, type: ActivityType.Swimming, distance: 1500 })).toEqual(['1,500 m']);
  const swim = { type: ActivityType.Swimming, duration: HOUR, distance: 1500, actualDistance: 1650.4 };
  expect(figuresOf(new PlannedActivity(swim))).toEqual(['01:00:00', '1,650 yd']);

  // Created before the link is stored and kept, so that the last check proves that the same model
  // picks up a link that is loaded later.
  const card = container.get(WorkoutCardViewModelFactory).create(workout);
  expect(card).toMatchObject({ intensityOrIf: 'IF', intensityFormatted: '62', isPlanned: false, memberWorkout: null });
  const link = { id: 9, memberId: 1, workoutId: workout.id };
  await store(memberWorkoutTable, link);
  await container.get(MemberWorkoutService).load();
  expect(card.memberWorkout).toMatchObject(link);
});

it('skips a figure that does not fit, and still tries the next', () => {
  const groups = [50, 60, 20].map((width) => ({ key: '', label: '', metric: 1, width }));
  // The widths 50 and 20 add up to 70, so 37 more is reserved beside them: 107 is just enough, and
  // 106 is one too few. The 60 fits in neither case.
  expect(fitDataGroups(groups, 107).map(({ width }) => width)).toEqual([50, 20]);
  expect(fitDataGroups(groups, 106).map(({ width }) => width)).toEqual([50]);
});
