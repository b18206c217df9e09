/*
 * Checks that an open ride standing in for an endurance workout is rated by that workout. It
 * stores a workout and a planned activity in a device's tables, reads the activity back through
 * the service and renders the hook's result as text.
 */
import { ContainerProvider } from '@app/core/container/ContainerProvider';
// @vitest-environment document
import { OpenType, ProgressionId, WeekDay } from '@app/core/enumerations';
import { plannedActivityTable } from '@app/data/tables/calendarTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { cleanup, render, screen } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { observer } from 'mobx-react-lite';
import { afterEach, it } from 'vitest';
import { useOpenRideDifficulty } from './useOpenRideDifficulty';

// Unmounts what was rendered, so a tree does not outlive its test.
afterEach(cleanup);

/**
 * The observer is needed because the workout is read lazily: its arrival has to cause another
 * render. The rating is a string, so it can be rendered directly.
 */
const Difficulty = observer(({ activity }: { activity: PlannedActivity }) => <>{useOpenRideDifficulty(activity)}</>);

it("asks for no hard ride in the place of a beginner's endurance workout", async () => {
  const { container, store } = await openDeviceAlone();
  const openRide = { workoutId: 1, openType: OpenType.GroupRide, originalDayOfWeek: WeekDay.Thursday };
  // The workout is stored under id 1, which is the `workoutId` of the ride. Without that match the
  // progression would stay unknown.
  await store(workoutTable, { id: 1, progressionId: ProgressionId.Endurance });
  await store(plannedActivityTable, { id: 'ride', memberId: 1, ...openRide });
  const activity = await container.get(IPlannedActivityServiceType).get('ride');
  render(<ContainerProvider container={container}>{() => <Difficulty activity={activity!} />}</ContainerProvider>);
  // `findByText` retries, which matters because the first render may come before the workout has
  // loaded. Until then the ride counts as hard.
  await screen.findByText('Endurance');
});
