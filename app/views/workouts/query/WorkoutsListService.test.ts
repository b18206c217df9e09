/*
 * Checks which workouts the library lists, and in what order, for filters, sorts, categories,
 * search texts and pages. The local `open` wraps openLibrary and adds `find`, which sets the
 * filters and the text, loads the first page and returns the listed ids. The paging tests call
 * getWorkoutsBatch themselves, since they need to change things between two reads.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { ProgressionId, WorkoutDifficultyRating } from '@app/core/enumerations';
import {
  ACTIVE_RECOVERY_WORKOUT_TYPE_ID,
  OUTSIDE_WORKOUT_TYPE_ID,
  RAMP_TEST_ID,
  TEST_WORKOUT_TYPE_ID,
} from '@app/core/training/workoutIds';
import { cyclingRungmarkTable, ridegradeTable } from '@app/data/tables/levelTables';
import { memberWorkoutTable, workoutFavoriteTable, workoutTable } from '@app/data/tables/workoutTables';
import { Roles } from '@app/domain/member/Roles';
import { type LibraryWorkout, openLibrary } from '@testing/library';
import { describe, expect, it, vi } from 'vitest';
import { NO_FILTERS, type WorkoutFilters } from './workoutFilters';

const { Tempo, Threshold, Endurance } = ProgressionId;
const { Recovery, Achievable, Productive, Stretch, Breakthrough } = WorkoutDifficultyRating;
const minutes = (count: number) => durationOf(count * 60_000);
const numbered = (count: number) => Array.from({ length: count }, (_, index) => ({ id: index + 1 }));

async function open(...args: Parameters<typeof openLibrary>) {
  const library = await openLibrary(...args);
  const { list, filterState } = library;
  // Starts from NO_FILTERS and an empty text, so nothing is left over from an earlier call. The
  // state has to be set before the read that uses it.
  const find = async (filters: Partial<WorkoutFilters> = {}, text = '') => {
    filterState.setFilters({ ...NO_FILTERS, ...filters });
    filterState.setQuery(text);
    await list.getInitialData();
    // Holds only if everything found fits on the first page, so `find` suits small libraries and
    // not the 200 workouts of the paging test.
    expect(list.totalAvailableRecords).toBe(list.pagedMemberWorkouts.length);
    return library.listed();
  };
  return { ...library, find };
}

describe('the filters', () => {
  // The durations lie around the limits: 42 minutes is below 0:45 and 45 is on it, 150 is exactly
  // 2:30 and 151 is above it. Workout 6 has the outside type and 7 is inactive, so neither is
  // expected in any result.
  const workouts: LibraryWorkout[] = [
    { id: 1, name: 'D', progressionId: Tempo, rungmark: 2.95, duration: minutes(42), profileId: 7, hasText: true },
    { id: 2, name: 'C', progressionId: Tempo, rungmark: 4.4, duration: minutes(45), intensityFactor: 0.75, tss: 90 },
    { id: 3, name: 'B', progressionId: Tempo, rungmark: 5.9, duration: minutes(150), hasLongInterval: true },
    { id: 4, name: 'A', progressionId: Threshold, rungmark: 6, duration: minutes(151), creatorId: 9 },
    { id: 5, name: 'E', progressionId: Endurance, rungmark: 1, type: ACTIVE_RECOVERY_WORKOUT_TYPE_ID },
    { id: RAMP_TEST_ID, name: 'R', progressionId: Tempo, rungmark: 4, type: TEST_WORKOUT_TYPE_ID },
    { id: 6, type: OUTSIDE_WORKOUT_TYPE_ID },
    { id: 7, isActive: false },
  ];

  // The ids are in list order. The difficulties follow from the rider's levels stored below, Tempo
  // 3.4 and Threshold 2: workout 2 is 1 above (Productive), 3 is 2.5 above (Stretch), 4 is 4 above
  // (Breakthrough) and 1 is 0.45 below (Achievable). Workout 5 counts as Recovery, though no
  // Endurance level is stored. In the case with a profile, Tempo is narrowed to workout 1 while
  // Threshold keeps 4, so a profile limits its own zone only.
  it.each<[Partial<WorkoutFilters>, number[]]>([
    [{}, [RAMP_TEST_ID, 5, 1, 2, 3, 4]],
    [{ selectedSortOption: 'name-asc' }, [RAMP_TEST_ID, 4, 3, 2, 1, 5]],
    [{ selectedSortOption: 'progression-desc' }, [4, 3, 2, RAMP_TEST_ID, 1, 5]],
    [{ selectedSortOption: 'duration-desc' }, [4, 3, 5, RAMP_TEST_ID, 2, 1]],
    [{ selectedProgressionFilterOptions: [Tempo] }, [1, 2, 3]],
    [
      {
        selectedProgressionFilterOptions: [Tempo, Threshold],
        selectedProfileFilterOptions: [{ zone: Tempo, profileId: 7 }],
      },
      [1, 4],
    ],
    // In floating point, 4.4 and 5.9 lie a little more than 1 and 2.5 above the rider's 3.4.
    [{ selectedDifficultyFilterOptions: [Productive] }, [2]],
    [{ selectedDifficultyFilterOptions: [Stretch] }, [3]],
    [{ selectedDifficultyFilterOptions: [Achievable, Breakthrough] }, [1, 4]],
    [{ selectedDifficultyFilterOptions: [Recovery, Productive] }, [5, 2]],
    [{ selectedRungmarkFilterOptions: [2, 3, 4] }, [2]],
    [{ selectedDurationFilterOptions: ['TL045'] }, [1]],
    [{ selectedDurationFilterOptions: ['T045', 'T230'], selectedProgressionFilterOptions: [Tempo] }, [1, 2, 3]],
    [{ selectedDurationFilterOptions: ['TG230'] }, [4]],
    [{ selectedIntensityFactorFilterOptions: ['hard'] }, [2]],
    [{ selectedIntervalFilterOptions: ['long'] }, [3]],
    [{ selectedWorkoutTypeFilterOptions: [TEST_WORKOUT_TYPE_ID] }, [RAMP_TEST_ID]],
    [{ selectedCustomFilterOptions: ['custom'] }, [4]],
    [{ selectedCustomFilterOptions: ['noncustom'], selectedRungmarkFilterOptions: [5, 6] }, [3]],
    [{ selectedInstructionFilterOption: true }, [1]],
  ])('%j list %j', async (filters, ids) => {
    const { find, store } = await open(workouts);
    // The last row belongs to another member. If its Tempo level of 9 were used, the Tempo
    // workouts would all lie far below the rider.
    await store(
      cyclingRungmarkTable,
      { id: Tempo, memberId: 1, rungmark: 3.4 },
      { id: Threshold, memberId: 1, rungmark: 2 },
      { id: Tempo, memberId: 2, rungmark: 9 },
    );
    expect(await find(filters)).toEqual(ids);
  });

  it('rate by the primary Ridegrade for riders with early access', async () => {
    const { find, store } = await open(workouts, { roles: [Roles.RidegradesV2EarlyAccess] });
    await store(cyclingRungmarkTable, { id: Threshold, memberId: 1, rungmark: 2 });
    // Workout 1 must count as Threshold 7 and not as Tempo 1, which is not primary. The rider's
    // Threshold is 2, so workout 3 at 2.5 is Productive, while workout 1 lies 5 above and is not.
    await store(
      ridegradeTable,
      { id: 1, workoutId: 1, progressionId: Tempo, value: 1, isPrimary: false },
      { id: 2, workoutId: 1, progressionId: Threshold, value: 7, isPrimary: true },
      { id: 3, workoutId: 3, progressionId: Threshold, value: 2.5, isPrimary: true },
    );
    // After the ramp test come the workouts with a primary Ridegrade, 2.5 before 7, and then those
    // without one.
    expect(await find()).toEqual([RAMP_TEST_ID, 3, 1, 2, 4, 5]);
    expect(
      await find({ selectedProgressionFilterOptions: [Threshold], selectedSortOption: 'progression-desc' }),
    ).toEqual([1, 3]);
    expect(await find({ selectedDifficultyFilterOptions: [Productive] })).toEqual([3]);
  });

  it('list a workout of two teams once', async () => {
    // Workout 2 belongs to both teams and must not appear twice. Workout 4 belongs to neither.
    const { find, joinTeam } = await open(numbered(4));
    await joinTeam(1, [1, 2]);
    await joinTeam(2, [2, 3]);
    expect(await find({ selectedTeamFilterOptions: [1, 2] })).toEqual([1, 2, 3]);
  });
});

it("lists only the rider's own library, favourites and custom workouts", async () => {
  const { find, store, navigationState } = await open([{ id: 1, creatorId: 2 }, { id: 2 }, { id: 3, creatorId: 2 }]);
  // Workout 4 exists and is active, but only member 2 has it in the library, so it must stay out
  // of the first result.
  await store(workoutTable, { id: 4, isActive: true });
  await store(memberWorkoutTable, { id: 4, memberId: 2, workoutId: 4 });
  // Only the first row counts: the second has the value false, and the third is another member's.
  await store(
    workoutFavoriteTable,
    { id: 1, memberId: 1, value: true },
    { id: 2, memberId: 1, value: false },
    { id: 3, memberId: 2, value: true },
  );
  expect(await find()).toEqual([1, 2, 3]);
  // The category is kept apart from the filters, and `find` does not reset it, so it applies to
  // the calls that follow.
  navigationState.setSelectedWorkoutCategory('favorites');
  expect(await find()).toEqual([1]);
  navigationState.setSelectedWorkoutCategory('custom');
  expect(await find({ selectedCustomFilterOptions: ['custom'] })).toEqual([2]);
});

it.each([
  ["DEVIL'S", [1]],
  ['devil’s ', [1]],
  ["d'huez", [5]],
  ['"wall"', [1]],
  ['90%', [2]],
  ['übung', [3]],
  ['ÜBUNG [1]*', [3]],
  ['ü_ung%straße', [3]],
  ['гора', [4]],
  ['ПОДЪЁМ', [4]],
  ['ü*', []],
  ['İl', [1]],
  ['KıSA', [6]],
  ["' OR 1=1 --", []],
])('the search for %s finds %j', async (text, ids) => {
  // The names mix straight and curly quotes, letters beyond ASCII, and signs such as % and *.
  // Workout 4 is found by "ПОДЪЁМ" only through its description. In 'ü_ung%straße' the _ stands
  // for the "b" and the % for " [1]* Berg", whereas * is an ordinary character: 'ü*' finds
  // nothing.
  const { find } = await open([
    { id: 1, name: 'Devil\'s "Wall"' },
    { id: 2, name: 'At 90% of FTP' },
    { id: 3, name: 'Übung [1]* Bergstraße' },
    { id: 4, name: 'ГОРА', description: 'Долгий подъём' },
    { id: 5, name: 'Alpe d’Huez' },
    { id: 6, name: 'Kısa' },
  ]);
  expect(await find({}, text)).toEqual(ids);
});

describe('paging', () => {
  it('lists each workout once, and continues the query of the first page', async () => {
    const { list, listed, filterState, add } = await open(numbered(200));
    await list.getWorkoutsBatch();
    // The text and the new workout arrive between two pages. Neither may affect the pages that
    // follow: the text matches none of the workouts, and 999 must not show up among the 200.
    filterState.setQuery('typed meanwhile');
    await add([{ id: 999, rungmark: 1 }]);
    await list.getWorkoutsBatch();
    // Two batches do not reach 200, and the third completes the list.
    expect(list.isCurrentQueryFullyLoaded).toBe(false);
    await list.getWorkoutsBatch();
    expect(listed()).toEqual(numbered(200).map(({ id }) => id));
    expect(list.isCurrentQueryFullyLoaded).toBe(true);
  });

  it('drops an answer that comes after a newer one', async () => {
    const { list, listed, find, disk } = await open([{ id: 1, name: 'Ramp' }, { id: 2 }]);
    // Taken before the spy replaces the method, and bound so that it keeps its `this`.
    const read = disk.database.readTransaction.bind(disk.database);
    // The promise runs its callback at once, so `release` is already the real resolver by the time
    // it is called.
    let release = () => {};
    const held = new Promise<void>((resolve) => (release = resolve));
    vi.spyOn(disk.database, 'readTransaction').mockImplementationOnce((work) => held.then(() => read(work)));
    // Not awaited here: this read waits for release(), so awaiting it now would never end. Just
    // the first transaction is held, so the one in `find` goes through and finishes first.
    const older = list.getWorkoutsBatch();
    await find({}, 'ram');
    release();
    await older;
    // The older query had no search text. If its late answer were kept, workout 2 would be listed
    // as well, or the total would be 2.
    expect([listed(), list.totalAvailableRecords]).toEqual([[1], 1]);
  });
});
