/*
 * Puts the player on the page root and connects it to a ride that the caller has already prepared.
 * The container supplies both the view model's services and the React tree, while the given
 * controller remains the one that drives the ride.
 */
import type { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { WorkoutPlayer } from '@app/views/workout-player/layout/WorkoutPlayer';
import { PlayerServices } from '@app/views/workout-player/model/PlayerServices';
import { WorkoutPlayerViewModel } from '@app/views/workout-player/model/WorkoutPlayerViewModel';
import { pageRoot } from '@platform/page/page';
import { createRoot } from 'react-dom/client';
import { SafeAreaProvider } from 'react-native-safe-area-context';

/** Shows the whole player, as a rider sees it who has been through its tour. */
export async function showPlayer(container: Container, controller: WorkoutPlayerController): Promise<void> {
  const settings = container.get(IMemberSettingServiceType);
  // Stored before anything is rendered, so that the setting is in place when the player first
  // appears.
  await settings.addOrUpdate(MemberSettingKey.WorkoutPlayerAccessibilityOnboardingComplete, true);
  const viewModel = new WorkoutPlayerViewModel(controller, null, container.build(PlayerServices), true);
  // `render` only schedules the first render, so the promise may resolve before the player is on
  // the page.
  createRoot(pageRoot()).render(
    <SafeAreaProvider>
      <ContainerProvider container={container}>{() => <WorkoutPlayer viewModel={viewModel} />}</ContainerProvider>
    </SafeAreaProvider>,
  );
}
