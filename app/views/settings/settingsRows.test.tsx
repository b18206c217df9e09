// @vitest-environment document
import { BannerService } from '@app/components/banners/BannerService';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { MemberSettingRepository } from '@app/data/repositories/plainRepositories';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { DISK_FULL, SqliteError } from '@platform/sqlite/SqliteError';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it, vi } from 'vitest';
import { MemberSettingToggle } from './settingsRows';

afterEach(cleanup);

// A failed save drives the whole path here: the switch flips, the rejected store is caught, the
// banner is raised and the old value returns.
it('a switch goes back when the disk is full, and the rider is told', async () => {
  const { container } = await openDeviceAlone();
  const told = vi.spyOn(container.get(BannerService).error, 'show');
  render(
    <ContainerProvider container={container}>
      {() => <MemberSettingToggle name="Record devices" setting={MemberSettingKey.RecordDevices} />}
    </ContainerProvider>,
  );
  const isOn = () => screen.getByRole('switch').getAttribute('aria-checked');
  // Kept as a starting value, not a fixed "true" or "false", so the test holds whichever default
  // the setting has.
  const before = isOn();
  const full = new SqliteError('database or disk is full', DISK_FULL);
  // Must be in place before the click, because the click starts the save at once.
  vi.spyOn(container.get(MemberSettingRepository), 'save').mockRejectedValue(full);
  fireEvent.click(screen.getByRole('switch'));
  // Checked without waiting: the switch shows the new value before the rejection has been handled.
  expect(isOn()).not.toBe(before);
  await waitFor(() => expect(told).toHaveBeenCalledWith(expect.stringContaining('no space left')));
  expect(isOn()).toBe(before);
});
