// @vitest-environment document
import { OnlineService } from '@app/api/OnlineService';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { ProgressionId } from '@app/core/enumerations';
import { activityProgressionTable, workoutRecordTable } from '@app/data/tables/activityTables';
import { cyclingRungmarkTable, progressionTable } from '@app/data/tables/levelTables';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { IProgressionServiceType } from '@app/domain/levels/ProgressionService';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { NavigationService } from '@app/navigation/NavigationService';
import { PostWorkoutDetails } from '@app/slots/afterRide';
import { useKeepLevelsBeforeRide } from '@app/widgets/levels/levelsBeforeRide';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it, vi } from 'vitest';
import { PostRampTest } from './PostRampTest';

// Fixes the tests to the phone's path, where the flow draws the details itself. The other flags
// keep their real values.
vi.mock('@platform/device/startFlags', async (original) => ({ ...(await original<object>()), isTablet: false }));
vi.mock('@app/widgets/sharing/RideProfile', () => ({ RideProfile: () => null }));
PostWorkoutDetails.bindTo(async () => () => 'The details');

vi.setConfig({ testTimeout: 60_000 });

// Unmounts while the fake clock is still in place, so that timers cleared on the way out belong to
// the clock that set them.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Spread into each stored level, so that the earlier and the new row speak of the same level of
 * the same member.
 */
const LEVEL = { id: ProgressionId.Threshold, memberId: 1 };

/**
 * Plays the part of the ride: it draws nothing and only runs the hook that keeps the levels from
 * before the test.
 */
function Player() {
  useKeepLevelsBeforeRide();
  return null;
}

/** `arrived` is a new level that the synchronisation brings between the test and its results. */
async function open({ newFtp = 260, level = 5, arrived = 0, isOnline = true, hasScored = true } = {}) {
  // The order of the setup matters. Stored rows come first, then the services load them, then the
  // player is rendered with the old level in place. Only after that may a new level arrive.
  const { container, store, settings } = await openDeviceAlone();
  await store(progressionTable, { id: LEVEL.id });
  await store(cyclingRungmarkTable, { ...LEVEL, rungmark: level, workoutRecordId: 'earlier' });
  await store(workoutRecordTable, { id: 'test', memberId: 1 });
  if (hasScored) await store(activityProgressionTable, { id: 'earlier', memberId: 1 });
  await Promise.all([container.get(CyclingRungmarkService).load(), container.get(IProgressionServiceType).load()]);
  await act(async () => render(<ContainerProvider container={container}>{() => <Player />}</ContainerProvider>));
  // Written once the player is up, so the level kept from before is still the old one. A value of
  // 0 stores nothing, which stands for levels that have not come.
  if (arrived) await store(cyclingRungmarkTable, { ...LEVEL, rungmark: arrived, workoutRecordId: 'test' });
  const workoutRecord = (await container.get(IWorkoutRecordServiceType).get('test'))!;
  container.rebind<Pick<OnlineService, 'isOnline'>>(OnlineService).toConstant({ isOnline });
  // Keeps the call from really navigating, so that only the request is observed.
  const navigate = vi.spyOn(container.get(NavigationService), 'navigateToRootRoute').mockReturnValue();
  const workoutDetailsProps = { workoutRecord };
  const props = {
    currentFtp: 245,
    newFtp,
    workoutRecord,
    workoutDetailsProps,
    close: vi.fn(),
    displayWorkoutDetails: vi.fn(),
  };
  // Switched on after the database work above, which runs on real time. The fake clock also
  // advances with the real one, so that the polling of findBy and waitFor goes on.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  render(<ContainerProvider container={container}>{() => <PostRampTest {...props} />}</ContainerProvider>);
  // The end has two marks: the details are on screen, and the calendar was requested exactly once.
  const expectEnd = async () => {
    await screen.findByText('The details');
    expect(navigate).toHaveBeenCalledExactlyOnceWith('calendar');
  };
  return { store, settings, expectEnd };
}

/**
 * Throws if a text is missing, so a row of presses also proves that each view follows the last one
 * immediately.
 */
const press = (...texts: string[]) => texts.forEach((text) => fireEvent.click(screen.getByText(text)));
/**
 * The asynchronous form lets promises settle between timers, and act applies the state updates
 * they cause.
 */
const pass = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

// An FTP of 245 equals the current one, so no celebration opens and nothing is pressed. Level 1
// ends after the celebration. Offline, the rider still passes through all three views, but without
// waiting.
it.each([
  ['an FTP that did not rise', { newFtp: 245 }, []],
  ['levels that cannot fall', { level: 1 }, ['Close']],
  ['no network', { isOnline: false }, ['Close', 'See My New Levels', 'Got It']],
])('reaches the calendar without a wait with %s', async (_, options, presses) => {
  const { expectEnd } = await open(options);
  press(...presses);
  await expectEnd();
});

// Close is the only press, so the test fails if the introduction or the levels view comes between.
it('promises no new levels to a rider without a scored ride', async () => {
  const { expectEnd } = await open({ hasScored: false });
  await pass(1000);
  press('Close');
  await expectEnd();
});

// The level falls from 5 to 3.8, shown as −1.2 with a true minus sign, not a hyphen. The setting
// is checked before "Got It" because the introduction counts as seen when it opens.
it('waits for the new levels, and explains them once', async () => {
  const { store, settings, expectEnd } = await open();
  press('Close', 'See My New Levels');
  await pass(3000);
  screen.getByText('Calculating your levels…');
  await act(() => store(cyclingRungmarkTable, { ...LEVEL, rungmark: 3.8, previousLevel: 5 }));
  await screen.findByText('−1.2');
  await waitFor(() => expect(settings.value(MemberSettingKey.CareerShowProgressionsPostRampTestIntro)).toBe(false));
  press('Got It');
  await expectEnd();
});

// The arrived rows carry no previous level, so the drop from 5 to 1, shown as −4.0, needs the
// level kept by the player. In the last case nothing arrives, and after 30 seconds the wait gives
// way to an explanation.
it.each([
  ['came before the flow opened', 3.8, 3000, 'Your New Rungmarks'],
  ['fell to 1 before the flow opened', 1, 3000, '−4.0'],
  ['never come', 0, 30_000, 'They will be adjusted to your new FTP with the next synchronization.'],
])('ends the wait for levels that %s', async (_, arrived, wait, text) => {
  await open({ arrived });
  press('Close', 'See My New Levels');
  await pass(wait);
  screen.getByText(text);
});
