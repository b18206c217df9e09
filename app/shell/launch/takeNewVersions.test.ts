/*
 * Checks what takeNewVersions does when the app returns, with the platform's version and page
 * modules mocked. Each step publishes a deactivation, moves the clock and publishes an activation,
 * then compares the calls so far of lookForNewVersion and reloadPage. The counts are cumulative,
 * so the steps depend on their order.
 */
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { LONG_ABSENCE } from '@app/core/messages/onReturn';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { lookForNewVersion, onNewVersion } from '@platform/offline/newVersions';
import { reloadPage } from '@platform/page/page';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, onTestFinished, test, vi } from 'vitest';
import { takeNewVersions } from './takeNewVersions';

vi.mock('@platform/offline/newVersions');
vi.mock('@platform/page/page');

test('a new version is looked for at each return, and loaded after a long absence, but never in a ride', async () => {
  // The automatic mock would return undefined, and the code under test calls catch on the result.
  vi.mocked(lookForNewVersion).mockResolvedValue();
  const { container } = await openDeviceAlone();
  const bus = container.get(MessageBus);
  const rides = container.get(RidesUnderWay);
  takeNewVersions(container);
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  async function comeBackAfter(absence: number) {
    await bus.publish({ type: MessageTypes.AppDeactivated });
    vi.setSystemTime(Date.now() + absence);
    await bus.publish({ type: MessageTypes.AppActivated });
    return [vi.mocked(lookForNewVersion).mock.calls.length, vi.mocked(reloadPage).mock.calls.length];
  }

  rides.setPlayerOpen(true);
  expect(await comeBackAfter(LONG_ABSENCE)).toEqual([0, 0]);
  rides.setPlayerOpen(false);
  expect(await comeBackAfter(LONG_ABSENCE)).toEqual([1, 0]);

  // Calls the listener that takeNewVersions registered, as if a new version had been found.
  vi.mocked(onNewVersion).mock.lastCall![0]();
  expect(await comeBackAfter(LONG_ABSENCE - 1)).toEqual([2, 0]);
  rides.setPlayerOpen(true);
  expect(await comeBackAfter(LONG_ABSENCE)).toEqual([2, 0]);
  rides.setPlayerOpen(false);
  // The reload returns before the look, so the first count stays at 2.
  expect(await comeBackAfter(LONG_ABSENCE)).toEqual([2, 1]);
});
