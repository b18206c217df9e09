// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ridersForFile } from '@testing/controlledRides';
import { openPlayer } from '@testing/playerScreen';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { WorkoutPlayer } from './WorkoutPlayer';

// Vitest moves these mocks above the imports. `fail` can be used in them because a function
// declaration is hoisted as well, which a constant would not be.
vi.mock('../overlays/IntensityOverlay', () => ({ IntensityOverlay: fail }));
vi.mock('../charts/MainSection', () => ({ MainSection: fail }));
function fail(): never {
  throw new Error('Broken on purpose');
}

vi.setConfig({ testTimeout: 60_000 });
const { mount } = ridersForFile();
afterEach(cleanup);

/**
 * Opens the real player on a test device and rides to tick 5 inside `act`, so that React has
 * rendered the result before a test looks at the screen.
 */
async function showPlayer() {
  const device = await mount();
  await device.settings.addOrUpdate(MemberSettingKey.WorkoutPlayerAccessibilityOnboardingComplete, true);
  const player = await openPlayer(device);
  render(
    <ContainerProvider container={device.container}>
      {() => (
        <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
          <WorkoutPlayer viewModel={player.viewModel} />
        </SafeAreaInsetsContext>
      )}
    </ContainerProvider>,
  );
  await act(() => player.rideTo(5));
  return player;
}

test('an overlay and a chart that fail leave the ride and its controls working', async () => {
  const { ride } = await showPlayer();
  // Two pieces fail but one message appears: the section shows it in its frame, while the overlay
  // leaves nothing behind.
  expect(screen.getAllByText('This could not be shown')).toHaveLength(1);
  fireEvent.click(screen.getByLabelText('pause workout'));
  expect(ride.stage).toBe('Paused');
  // The pattern matches only the start of the label, so whatever follows these words does not
  // matter.
  fireEvent.click(screen.getByLabelText(/^Resume Workout/));
  expect(ride.stage).toBe('Running');
});

test('an instruction that was tapped away stays away until the next one, even with the same words', async () => {
  const { textController } = (await showPlayer()).ride;
  const instruct = (text: string | null) => act(() => textController.setInstructionalTextForCurrentTick(text));
  // The overlay stays in the tree while hidden, so finding its element proves nothing. Its `inert`
  // attribute tells whether it is shown.
  const isShown = () => !screen.getByTestId('textOverlay').hasAttribute('inert');

  instruct('Sit up');
  expect(isShown()).toBe(true);
  fireEvent.click(screen.getByText('Sit up'));
  // Repeating the same words without a gap counts as the instruction that was dismissed. The null
  // below ends it, after which the same words count as new.
  instruct('Sit up');
  expect(isShown()).toBe(false);
  instruct(null);
  instruct('Sit up');
  expect(isShown()).toBe(true);
});
