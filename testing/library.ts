/*
 * Opens a device whose database already holds the given workouts, and hands it out together with
 * the services that list, filter and navigate them. The first workouts are stored before it
 * returns; `add` and `joinTeam` write more to the same database afterwards. A workout takes a row
 * of its own and one that gives it to member 1.
 */
import { durationOf } from '@app/core/dates/DateTime';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { teamMemberTable, teamTable } from '@app/data/tables/memberTables';
import { memberWorkoutTable, workoutTable } from '@app/data/tables/workoutTables';
import { CATALOGUE_CREATOR_ID } from '@app/domain/workouts/PartialWorkout';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';
import { WorkoutsFilterService } from '@app/views/workouts/query/WorkoutsFilterService';
import { WorkoutsListService } from '@app/views/workouts/query/WorkoutsListService';
import { openDeviceAlone } from './storedRows';

export type LibraryWorkout = Partial<RowOf<typeof workoutTable>> & { readonly id: number };

/**
 * The duration and the course points describe the same hour, 3,600,000 milliseconds and 3600
 * seconds, so a workout that overrides one of them may need the other too.
 */
const HOUR_OF_THE_CATALOGUE = {
  creatorId: CATALOGUE_CREATOR_ID,
  isActive: true,
  duration: durationOf(3_600_000),
  coursePoints: '0,50;3600,50',
};

/** An offline device whose rider holds these workouts. */
export async function openLibrary(workouts: readonly LibraryWorkout[], ...member: Parameters<typeof openDeviceAlone>) {
  const device = await openDeviceAlone(...member);
  const { container, store, disk } = device;
  const list = container.get(WorkoutsListService);

  async function add(more: readonly LibraryWorkout[]): Promise<void> {
    await store(workoutTable, ...more.map((workout) => ({ ...HOUR_OF_THE_CATALOGUE, ...workout })));
    // The ids of the two tables must differ: workout 7 gets member workout 1007, so a test that
    // confuses them finds nothing.
    await store(memberWorkoutTable, ...more.map(({ id }) => ({ id: id + 1000, memberId: 1, workoutId: id })));
  }

  // The membership takes the id of the team, and by default belongs to the member to whom `add`
  // gives the workouts.
  async function joinTeam(id: number, workoutIds: number[], memberId = 1): Promise<void> {
    await store(teamTable, { id, workoutIds });
    await store(teamMemberTable, { id, teamId: id, memberId });
    for (const workoutId of workoutIds) {
      await disk.database.executeStatement('INSERT INTO TeamWorkout (teamId, workoutId) VALUES (?, ?)', [
        id,
        workoutId,
      ]);
    }
  }

  await add(workouts);
  return {
    ...device,
    list,
    filterState: container.get(WorkoutsFilterService),
    navigationState: container.get(WorkoutsNavigationStateService),
    add,
    joinTeam,
    // Reads the list anew at each call, and gives the ids that the test chose instead of those
    // 1000 higher.
    listed: () => list.pagedMemberWorkouts.map(({ workoutId }) => workoutId),
  };
}
