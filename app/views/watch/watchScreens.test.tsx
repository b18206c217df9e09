// @vitest-environment document
import { LayerHosts } from '@app/components/LayerHosts';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { AppleWorkoutService } from '@app/domain/watch/AppleWorkoutService';
import * as slots from '@app/slots/watch';
import { useAppleSyncIntroModal } from '@app/widgets/watch/watchHooks';
import { NavigationContainer } from '@react-navigation/native';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { ScriptedIphone } from '@testing/ScriptedIphone';
import { openDeviceAlone } from '@testing/storedRows';
import { runInAction } from 'mobx';
import { type ReactNode, useEffect } from 'react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { AppleSyncIntro } from './AppleSyncIntro';
import { AppleSyncSetupOverview } from './AppleSyncSetupOverview';
import { AppleSyncSetupCTA, PushToAppleWatchButton } from './workoutDetailsControls';

vi.setConfig({ testTimeout: 60_000 });
// The screens open each other through slots, so both need a component bound before a test opens
// one.
slots.AppleSyncIntro.bindTo(async () => AppleSyncIntro);
slots.AppleSyncSetupOverview.bindTo(async () => AppleSyncSetupOverview);
afterEach(cleanup);

/**
 * Waits until the text appears and clicks the last match in document order. The same words can
 * stand in several places, such as a slide's title and a card, and the later one is what the tests
 * mean. When none appears the search rejects, so the last item exists.
 */
const press = async (text: string) => void fireEvent.click((await screen.findAllByText(text)).at(-1)!);

/**
 * Builds a device around a scripted phone, which must be installed while the device is configured.
 * The login and the permission listener are ready before the first render, so the components start
 * from a settled state. LayerHosts is rendered after the content, to give modals and panels a
 * place to appear.
 */
async function show(content: ReactNode, iphone = new ScriptedIphone()) {
  const device = await openDeviceAlone({}, { configure: iphone.install });
  runInAction(() => (device.login.isLoggedIn = true));
  await device.container.get(AppleWorkoutService).startAuthListener();
  render(
    <ContainerProvider container={device.container}>
      {() => (
        <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
          <NavigationContainer>
            <OverlayProvider>
              {content}
              <LayerHosts />
            </OverlayProvider>
          </NavigationContainer>
        </SafeAreaInsetsContext>
      )}
    </ContainerProvider>,
  );
  return { ...device, iphone };
}

/**
 * Stands in for a page that offers the introduction: it draws nothing and opens the modal from an
 * effect after mounting.
 */
function Landing() {
  const { openAppleIntroModal } = useAppleSyncIntroModal();
  useEffect(openAppleIntroModal, [openAppleIntroModal]);
  return null;
}

test('leads from the introduction through both permissions to a push', async () => {
  const { iphone, settings } = await show(<Landing />);
  await press('Set Up');
  await press('Allow Velantor to send workouts to your Apple Watch.');
  await press('Sync with Health');
  // The watch step's completion message shows that its answer has arrived.
  await screen.findByText('Manage Workout permissions in the Watch app');
  // The message exists only once Health is complete, so this press lands on a finished step. It
  // opens the settings link and makes no second request, which the single health request below
  // confirms.
  await press('Manage Health permissions in the Settings app');
  await press('Done');
  // The push of planned workouts is started by closing the panel and not awaited there, hence the
  // wait.
  await waitFor(() => expect(iphone.changes).toEqual(['planned']));
  expect(iphone.openedLinks).toEqual(['App-Prefs:HEALTH&path=SOURCES']);
  expect(iphone.healthRequests).toBe(1);
  expect(settings.value(MemberSettingKey.ShowWorkoutKitIntro)).toBe(false);
});

// The order of the rounds matters. The first fails before an answer counts, and the second leaves
// the permission undetermined, so the card still requests. The refusal has to come last, because
// it completes the step and a further press would open the Watch app.
test('explains a failed request, a missing watch and a refusal, and lets the rider try again', async () => {
  const { iphone } = await show(<AppleSyncSetupOverview />);
  iphone.failNext();
  for (const [answer, title] of [
    ['authorized', 'Error'],
    ['notDetermined', 'Apple Watch Not Connected'],
    ['denied', 'Permissions Needed'],
  ] as const) {
    iphone.ridersAnswer = answer;
    await press('Push to Apple Watch');
    await screen.findByText(title);
    await press(title === 'Error' ? 'OK' : 'Got It');
  }
  await press('Sync with Health');
  await screen.findByText('Manage Health permissions in the Settings app');
  // Enabled although the watch was refused, as a refusal completes the step. The question then
  // appears and nothing has been pushed.
  await press('Done');
  await screen.findByText('Are You Sure?');
  expect(iphone.changes).toEqual([]);
});

test("a workout's details invite the rider until the permission is given, and then push", async () => {
  const { iphone, trackedActions } = await show(
    <>
      <AppleSyncSetupCTA />
      <PushToAppleWatchButton workoutId={7} />
    </>,
  );
  // The invitation and the push button follow the same permission from opposite sides, so exactly
  // one of them shows before and after it is given.
  await screen.findByText('Dismiss');
  expect(screen.queryByText('Push to Apple Watch')).toBeNull();
  // Wrapped in act so that the renders caused by the new permission are done before the next line
  // looks.
  act(() => iphone.setPermission('authorized'));
  expect(screen.queryByText('Dismiss')).toBeNull();

  // Keeps warnings out of the test output while the scripted failure runs its course.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  iphone.failNext();
  await press('Push to Apple Watch');
  await press('OK');
  // Possible because a failed push puts the button back to ready; the second press succeeds.
  await press('Push to Apple Watch');
  await screen.findByText('Pushed to Apple Watch');
  expect(iphone.changes).toEqual([7]);
  // Other actions may be recorded too, so only the pushes are compared: one failed and one
  // successful, in that order.
  expect(trackedActions.filter(({ action }) => action === 'AppleWorkoutsPushAdHoc').map(({ value }) => value)).toEqual([
    { workoutId: 7, success: false },
    { workoutId: 7, success: true },
  ]);
});
