// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { durationOf } from '@app/core/dates/DateTime';
import { ProgressionId } from '@app/core/enumerations';
import { cyclingRungmarkTable, ridegradeTable } from '@app/data/tables/levelTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { Roles } from '@app/domain/member/Roles';
import { WorkoutRecommenderEndpoint } from '@app/domain/workouts/WorkoutRecommenderEndpoint';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { cleanup, render, screen } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it, vi } from 'vitest';
import { WorkoutAlternates } from './WorkoutAlternates';

afterEach(cleanup);

// The same expectation runs with no roles and with the early-access role, so the preselected
// length must not depend on that role.
it.each([{ roles: [] }, { roles: [Roles.RidegradesV2EarlyAccess] }])(
  "opens on the workout's own length for a rider with $roles",
  async ({ roles }) => {
    const { container, store } = await openDeviceAlone({ roles });
    // 3,600,000 milliseconds are 60 minutes, the length that the last assertion looks for in the
    // picker.
    const [progressionId, duration] = [ProgressionId.Tempo, durationOf(3_600_000)];
    const workout = { progressionId, duration, rungmark: 3.5, type: 1 };
    await store(workoutTable, { ...workout, id: 1 }, { ...workout, id: 2, name: 'Plumb Line' });
    await store(
      ridegradeTable,
      ...[1, 2].map((id) => ({ id, workoutId: id, progressionId, value: 3.5, isPrimary: true })),
    );
    // A level stored for the same progression takes the loader past its early return, which would
    // give an empty list.
    await store(cyclingRungmarkTable, { id: progressionId, memberId: 1, rungmark: 3 });
    // Stubbed before the render, because mounting the component starts the load that asks for
    // recommendations.
    vi.spyOn(container.get(WorkoutRecommenderEndpoint), 'getAlternateWorkouts').mockResolvedValue([2]);
    const shown = (await container.get(IWorkoutServiceType).get(1))!;

    render(<ContainerProvider container={container}>{() => <WorkoutAlternates workout={shown} />}</ContainerProvider>);
    // The card shows up once loading has ended and workout 2 matches the opening choice. Had that
    // choice matched nothing, the picker would have fallen back to all durations instead of 60
    // minutes.
    await screen.findByText('Plumb Line');
    expect(screen.getByDisplayValue('60 minutes')).toBeDefined();
  },
);
