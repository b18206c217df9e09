import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { lookForNewVersion, onNewVersion } from '@platform/offline/newVersions';
import { reloadPage } from '@platform/page/page';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, test, vi } from 'vitest';
import { ApplicationStateService } from '../application-state/ApplicationStateService';
import { takeNewVersions } from './takeNewVersions';

vi.mock('@platform/offline/newVersions');
vi.mock('@platform/page/page');

test('a new version is looked for and loaded only while no ride is under way and nobody looks', async () => {
  vi.mocked(lookForNewVersion).mockResolvedValue();
  const { container } = await openDeviceAlone();
  const bus = container.get(MessageBus);
  const rides = container.get(RidesUnderWay);
  takeNewVersions(container);

  rides.setPlayerOpen(true);
  await bus.publish({ type: MessageTypes.AppActivated });
  expect(lookForNewVersion).not.toHaveBeenCalled();
  rides.setPlayerOpen(false);
  await bus.publish({ type: MessageTypes.AppActivated });
  expect(lookForNewVersion).toHaveBeenCalledOnce();

  vi.mocked(onNewVersion).mock.lastCall![0]();
  expect(reloadPage).not.toHaveBeenCalled();
  rides.setPlayerOpen(true);
  container.get(ApplicationStateService).setIsDormant(true);
  expect(reloadPage).not.toHaveBeenCalled();
  rides.setPlayerOpen(false);
  expect(reloadPage).toHaveBeenCalledOnce();
});
