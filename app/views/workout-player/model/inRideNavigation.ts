import { ROUTES } from '@app/navigation/routes';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { SettingsPanel } from '@app/slots/settings';
import { reaction } from 'mobx';
import type { PlayerServices } from './PlayerServices';

/** Opens the page that the controller asks for. The screen reports the return from a route when it regains focus. */
export function followNavigationTarget(
  { layout }: WorkoutPlayerController,
  { navigation, panels }: PlayerServices,
): () => void {
  return reaction(
    () => layout.navigationTarget,
    (target) => {
      if (target === 'devices') navigation.push(ROUTES.DEVICES, { gestureEnabled: true });
      else if (target === 'account') navigation.push(ROUTES.ACCOUNT, { gestureEnabled: true });
      else if (target === 'settings')
        panels.openPrimary(SettingsPanel, {}, { onClose: layout.navigateToWorkoutPlayer });
    },
  );
}

/** The pages on which a rider without power can connect a device, so they are not interrupted by the warning. */
const DEVICE_PAGES: readonly unknown[] = ['devices', 'devicesQuickActions'];

/** A ramp test is worthless without power, so the warning comes before the intro, and again when power is lost. */
export function introduceRampTest(ride: WorkoutPlayerController, onCancel: () => void): () => void {
  const { layout, noPowerWarning, rampTest } = ride;
  const introduce = () => rampTest.displayRampTestIntroIfNeeded(onCancel);
  return reaction(
    () => ride.isRampTest && { target: layout.navigationTarget, lacksPower: noPowerWarning.hasNoPowerWarning },
    (test) => {
      if (!test || DEVICE_PAGES.includes(test.target) || ride.isWorkoutEndedByAnyMeans) return;
      if (test.lacksPower) noPowerWarning.displayNoPowerWarning({ secondaryAction: introduce });
      else introduce();
    },
    { fireImmediately: true },
  );
}
