/*
 * Fills the settings slot and the watch slots with loaders, so that their views are imported on
 * demand.
 */
import { SettingsPanel } from '@app/slots/settings';
import { AppleSyncIntro, AppleSyncSetupCTA, AppleSyncSetupOverview, PushToAppleWatchButton } from '@app/slots/watch';

/** The settings, and the screens of the watch. */
export function bindSettingsSlots(): void {
  // The setup prompt and the push button share this module; whichever is needed first brings in
  // both.
  const details = () => import('@app/views/watch/workoutDetailsControls');
  SettingsPanel.bindTo(async () => (await import('@app/views/settings/SettingsPanel')).SettingsPanel);
  AppleSyncIntro.bindTo(async () => (await import('@app/views/watch/AppleSyncIntro')).AppleSyncIntro);
  AppleSyncSetupOverview.bindTo(
    async () => (await import('@app/views/watch/AppleSyncSetupOverview')).AppleSyncSetupOverview,
  );
  AppleSyncSetupCTA.bindTo(async () => (await details()).AppleSyncSetupCTA);
  PushToAppleWatchButton.bindTo(async () => (await details()).PushToAppleWatchButton);
}
