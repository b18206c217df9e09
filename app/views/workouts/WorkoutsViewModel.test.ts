/*
 * Tests when the library reads its list and what it shows, and how filter edits are queued and
 * applied. The first group starts from openScreen, which returns a loaded view model with a spy on
 * the database's read transactions, so that reads can be counted or made to fail. The second
 * builds filter view models over an empty library. Tests that fake timers do so for the reload
 * delay alone and restore the real ones before they wait for the list.
 */
import { ProgressionId } from '@app/core/enumerations';
import { memberTable } from '@app/data/tables/memberTables';
import type { Team } from '@app/domain/teams/Team';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import { openLibrary } from '@testing/library';
import { when } from 'mobx';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { FilterViewModel } from './filters/FilterViewModel';
import { NO_FILTERS } from './query/workoutFilters';
import { WorkoutsFilterService } from './query/WorkoutsFilterService';
import { RELOAD_DELAY, WorkoutsViewModel } from './WorkoutsViewModel';

// This also runs after a test that failed halfway, so its fake timers cannot reach the next one.
afterEach(() => void vi.useRealTimers());

async function openScreen(typedEarly = '') {
  const library = await openLibrary([
    { id: 1, name: 'Rain' },
    { id: 2, name: 'Ramp' },
    { id: 3, coursePoints: '' },
  ]);
  await library.joinTeam(1, [2]);
  // Two teams are joined, but the test of the rider's teams expects team 1 alone: the extra
  // argument sets this join apart.
  await library.joinTeam(2, [1], 2);
  const viewModel = library.container.build(WorkoutsViewModel);
  onTestFinished(() => viewModel.dispose());
  // Set before init, as when the rider types in the header while the screen is still loading.
  library.filterState.setQuery(typedEarly);
  await viewModel.init();
  // Waits for the shared list to settle, then reads through the view model, so the expected ids
  // are those that pass its own filter as well.
  const shown = async () => {
    await when(() => !library.list.isLoading);
    return viewModel.workouts.map(({ workoutId }) => workoutId);
  };
  // The spy is installed after init, so the first load is not counted and each test starts from
  // zero reads.
  return { ...library, viewModel, shown, reads: vi.spyOn(library.disk.database, 'readTransaction') };
}

describe('the library', () => {
  it('reads once, after the last keystroke', async () => {
    const { filterState, reads, shown } = await openScreen();
    // Only these two are faked, because the reload delay uses nothing else.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    for (const text of ['r', 'ra', 'ram']) {
      filterState.setQuery(text);
      // Each pause is one millisecond short of the delay, 381 of 382, so the next keystroke
      // restarts the timer every time. The single millisecond further down completes the delay
      // after 'ram'.
      vi.advanceTimersByTime(RELOAD_DELAY - 1);
    }
    expect(reads).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    vi.useRealTimers();
    expect(await shown()).toEqual([2]);
    expect(reads).toHaveBeenCalledOnce();
  });

  it('keeps a search that was typed in the header before the screen had loaded', async () => {
    const { shown } = await openScreen('ram');
    expect(await shown()).toEqual([2]);
  });

  it("opens for the next rider without the last one's search and team", async () => {
    const { container, credentials, members, store, filterState, navigationState } = await openScreen('ram');
    navigationState.setSelectedWorkoutCategory('teams');
    navigationState.setSelectedTeam({ id: 1 } as Team);
    // The second member is stored before the credentials change to it, and the test waits until
    // that member is current. Only then may the next view model be built, since it takes its
    // services from the container at construction.
    await store(memberTable, { id: 2 });
    await credentials.updateMemberId(2);
    await members.whenCurrent();
    const next = container.build(WorkoutsViewModel);
    onTestFinished(() => next.dispose());
    await next.init();
    expect([next.selectedTeam, next.selectedWorkoutCategory, container.get(WorkoutsFilterService).query]).toEqual([
      null,
      'all',
      '',
    ]);
    // The service obtained before the switch still holds 'ram', so the next rider was given
    // another instance and not this one cleared.
    expect(filterState.query).toBe('ram');
  });

  it("shows the rider's teams, and reads no workouts until one is chosen", async () => {
    const { viewModel, filterState, reads, shown } = await openScreen();
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    viewModel.setSelectedWorkoutCategory('teams');
    filterState.setQuery('ra');
    // The full delay passes after typing, yet no read may follow, because getWorkouts fetches
    // nothing while a team is being chosen.
    vi.advanceTimersByTime(RELOAD_DELAY);
    vi.useRealTimers();
    expect(reads).not.toHaveBeenCalled();
    expect([viewModel.isLoading, viewModel.teams.map(({ id }) => id)]).toEqual([false, [1]]);

    viewModel.setSelectedTeam(viewModel.teams[0]!);
    // Both Rain and Ramp contain 'ra', so it is the team that narrows the list to workout 2.
    expect(await shown()).toEqual([2]);
    viewModel.setSelectedWorkoutCategory('all');
    expect(await shown()).toEqual([1, 2]);
  });

  it('reads again when a favourite changes while it shows the favourites', async () => {
    const { viewModel, container, shown } = await openScreen();
    viewModel.setSelectedWorkoutCategory('favorites');
    await container.get(WorkoutFavoriteService).updateWorkoutFavorite(2, true);
    // The change listener starts the refresh and nobody awaits it, so a single look could come
    // before the read has begun. The check is repeated until it holds.
    await vi.waitFor(async () => expect(await shown()).toEqual([2]));
    await container.get(WorkoutFavoriteService).updateWorkoutFavorite(2, false);
    await vi.waitFor(async () => expect(await shown()).toEqual([]));
  });

  it('ends its spinner after a failed read, and tries again when asked', async () => {
    const { viewModel, reads, shown } = await openScreen();
    // Only the next read fails. The retry below reaches the real database again.
    reads.mockRejectedValueOnce(new Error('disk I/O error'));
    viewModel.getWorkouts();
    await shown();
    // The list asks for more near its end, but after a failure this must not start a read. If it
    // did, isLoading would not be false in the next check.
    viewModel.getNextSetOfWorkouts();
    expect(viewModel).toMatchObject({ isLoading: false, failure: expect.any(Error) });
    viewModel.retry();
    expect(await shown()).toEqual([1, 2]);
    expect(viewModel.failure).toBeNull();
  });

  it('ends a refresh without a network, with what the device holds', async () => {
    const { viewModel, add, shown } = await openScreen();
    await add([{ id: 4, name: 'Wind' }]);
    // The refresh must end although synchronisation cannot: losing the connection wins the race in
    // refresh, which then reads the local list, where workout 4 already is.
    await viewModel.refresh();
    expect([viewModel.isRefreshing, await shown()]).toEqual([false, [1, 2, 4]]);
  });
});

describe('the filter controls on a phone', () => {
  const { Tempo } = ProgressionId;

  it('change nothing until they are applied, and then start from what is applied', async () => {
    const { container, filterState } = await openLibrary([]);
    // Two view models over one filter service, like a bar and a panel that are open together.
    const [bar, panel] = [container.build(FilterViewModel), container.build(FilterViewModel)];
    bar.setSelected('selectedDurationFilterOptions', 'T100', true);
    expect([bar.totalFilterItemsSelected, filterState.totalSelectedFilterOptions]).toEqual([1, 0]);
    bar.applyQueuedOptions();
    panel.handleSelectedSortOptionChange('tss-asc');
    panel.applyQueuedOptions();
    // The panel had no queue when it changed the sort, so its edit began from the applied filters
    // and kept 'T100'. The bar's queue was emptied by its first apply, so this second one writes
    // nothing and leaves the panel's sort in place.
    bar.applyQueuedOptions();
    expect(filterState.filters).toEqual({
      ...NO_FILTERS,
      selectedDurationFilterOptions: ['T100'],
      selectedSortOption: 'tss-asc',
    });

    panel.handleFilterClear();
    // The clear is only queued: the panel counts 0, while the applied filters still count 1 for
    // 'T100'. The sort is not part of the count.
    expect([panel.totalFilterItemsSelected, filterState.totalSelectedFilterOptions]).toEqual([0, 1]);
  });

  it("drop a zone's profiles with the zone", async () => {
    const panel = (await openLibrary([])).container.build(FilterViewModel);
    panel.setSelected('selectedProgressionFilterOptions', Tempo, true);
    panel.handleProfileFilterChange({ zone: Tempo, profileId: 7 }, true);
    // The zone and its profile count as one each.
    expect(panel.totalFilterItemsSelected).toBe(2);
    panel.setSelected('selectedProgressionFilterOptions', Tempo, false);
    panel.setSelected('selectedProgressionFilterOptions', Tempo, true);
    // Ticking the zone again does not bring its profile back, so the profile was removed and not
    // merely hidden.
    expect(panel.isProfileOptionSelected({ zone: Tempo, profileId: 7 })).toBe(false);
  });
});
