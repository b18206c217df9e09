// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { ProgressionId } from '@app/core/enumerations';
import { TEST_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { cyclingRungmarkTable } from '@app/data/tables/levelTables';
import { partialWorkoutTable } from '@app/data/tables/workoutTables';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { cleanup, render } from '@testing-library/react';
import { openDeviceAlone, rowWith } from '@testing/storedRows';
import { afterEach, expect, it } from 'vitest';
import { WorkoutMetaLine, type WorkoutMetaLineProps } from './WorkoutMetaLine';

afterEach(cleanup);

const { Tempo } = ProgressionId;
/**
 * Only the type varies. The test workout is thus stored with a zone and level as well, and its
 * case proves that they do not show.
 */
const workout = (type: number) =>
  new PartialWorkout(rowWith(partialWorkoutTable, { id: 5, type, progressionId: Tempo, rungmark: 4 }));

// The member and the workout are both at Tempo 4.0, which gives "Achievable". Hiding the
// difficulty must remove the bullet too.
it.each<[string, string, WorkoutMetaLineProps]>([
  ['a workout', 'Achievable•Tempo 4.0', { workout: workout(1) }],
  ['a workout whose difficulty is hidden', 'Tempo 4.0', { workout: workout(1), hideDifficulty: true }],
  ['a test', 'Fitness Assessment', { workout: workout(TEST_WORKOUT_TYPE_ID) }],
  ['no workout', '', {}],
])('the line of %s reads "%s"', async (_, text, props) => {
  // Each case opens its own device. The member's level is stored before the service loads, and the
  // load is awaited before rendering, because the text is compared at once without polling.
  const { container, store } = await openDeviceAlone();
  await store(cyclingRungmarkTable, { id: Tempo, memberId: 1, rungmark: 4 });
  await container.get(CyclingRungmarkService).load();
  const line = <WorkoutMetaLine {...props} />;
  const page = render(<ContainerProvider container={container}>{() => line}</ContainerProvider>);
  // The text content joins the pieces without the margins between them, so no spaces surround the
  // bullet. A component that renders nothing gives an empty string.
  expect(page.container.textContent).toBe(text);
});
