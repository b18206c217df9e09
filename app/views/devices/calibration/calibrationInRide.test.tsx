// @vitest-environment document
import { LayerHosts } from '@app/components/LayerHosts';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { StandardLevel, TrainerMode } from '@app/core/enumerations';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { Devices } from '@app/devices/Devices';
import { DeviceQuickActionsBottomSheet as Slot } from '@app/slots/devices';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ScriptedDualTrainer } from '@testing/bluetooth/makersTrainers';
import { mountWithBluetooth } from '@testing/bluetooth/ScriptedBluetooth';
import { pass, ridersForFile } from '@testing/controlledRides';
import { openPlayer } from '@testing/playerScreen';
import { storedRide, TEST_WORKOUT_ID } from '@testing/rides';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { DeviceQuickActionsBottomSheet } from '../quick-actions/DeviceQuickActionsBottomSheet';

// The app opens the quick actions through this slot, so the real sheet has to be bound to it
// before a test can press anything in it.
Slot.bindTo(async () => DeviceQuickActionsBottomSheet);
const { mount } = ridersForFile();
afterEach(cleanup);

/**
 * A power that the rider gives during the spindown and at no other time, so that the stored ride
 * can be searched for samples that should not be there.
 */
const IN_THE_SPINDOWN = 444;
/**
 * Orders that set no load and are therefore left out when the tests compare what the trainer was
 * told.
 */
const HANDSHAKE = ['unlock', 'take control', 'start'];

/** A ride on a trainer with both control points, whose rider pedals unless the test says otherwise. */
async function ride(workoutId: number) {
  const trainer = new ScriptedDualTrainer();
  const { app, pair } = await mountWithBluetooth(mount);
  const device = await pair(trainer);
  const choice = app.container.get(Devices).trainerModes.getUserConfiguration(device)!;
  // Overrides for what the trainer reports. While it is empty, the rider delivers the watts the
  // trainer asks for, or 150 without a target.
  const legs: { power?: number; cadence?: number; speed?: number } = {};
  // The overrides are spread last so that they win over the default power. The same object is read
  // at each report, so changing it takes effect within half a second.
  setInterval(() => trainer.report({ power: trainer.targetWatts ?? 150, ...legs }), 500);
  await pass(4);
  const player = await openPlayer(app, { id: workoutId });
  render(
    <ContainerProvider container={app.container}>
      {() => (
        <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
          <OverlayProvider>
            <LayerHosts />
          </OverlayProvider>
        </SafeAreaInsetsContext>
      )}
    </ContainerProvider>,
  );
  const wait = (seconds: number) => act(() => pass(seconds));
  const press = async (name: string) => {
    // Looks for a label first and then for a text, and takes the last match, which belongs to the
    // layer opened most recently.
    fireEvent.click(screen.queryAllByLabelText(name).at(-1) ?? screen.getAllByText(name).at(-1)!);
    await wait(1);
  };
  const rideTo = async (tick: number) => {
    // Waits for exactly this tick, in steps of half a second. For a tick that has already gone by,
    // the loop would run until the test times out.
    while (player.ride.lastPlayedTick !== tick) await wait(0.5);
  };
  // Power and cadence drop to zero at once, while the wheel still turns at a speed of 5.
  const stopPedaling = () => Object.assign(legs, { power: 0, cadence: 0, speed: 5 });
  /** The rider spins up, coasts, and closes the panel and the quick actions. */
  async function calibrate() {
    await act(async () => player.viewModel.showDevicesQuickActions());
    await wait(1);
    await press('calibrate Smart Trainer');
    // Noted when the panel is open, and compared 21 seconds later to show that the ride stood
    // still during the spindown.
    const standsAt = player.ride.lastPlayedTick;
    Object.assign(legs, { power: IN_THE_SPINDOWN, cadence: 110, speed: 38 });
    await wait(10);
    stopPedaling();
    await wait(10);
    trainer.endSpindown(14_000);
    await wait(1);
    expect(player.ride.lastPlayedTick).toBe(standsAt);
    await press('Finish');
    // Finishing the spindown inside a ride opens the quick actions again, so they have to be
    // closed as well.
    await press('close quick actions screen');
    // The keys are deleted rather than set to undefined, because the spread in the report would
    // copy an undefined power over the default.
    for (const key of ['power', 'cadence', 'speed'] as const) delete legs[key];
  }
  return { ...player, app, trainer, choice, wait, rideTo, stopPedaling, calibrate };
}

test.each([
  [TrainerMode.Erg, ['100 W', 'level 3', 'spindown', '100 W', '200 W', '80 W']],
  [TrainerMode.Resistance, ['resistance 0.40', 'spindown', 'resistance 0.40']],
  [TrainerMode.Standard, ['level 5', 'spindown', 'level 5']],
])('a ride with a drop-out and a spindown in it, in mode %i', async (mode, orders) => {
  const rig = await ride(TEST_WORKOUT_ID);
  const { app, ride: controller, trainer, choice, prompts, wait, rideTo, stopPedaling, calibrate } = rig;
  // Both settings differ from each other in their orders, so the list of orders shows which mode
  // was restored after the spindown.
  choice.useResistance(0.4);
  choice.useStandard(StandardLevel.Five);
  choice.useMode(mode);
  await wait(1);
  // Drops the orders sent while the ride was being set up, so that the comparison starts from
  // here.
  trainer.forgetWrites();

  await rideTo(20);
  expect(controller.lastActiveTrainer).toMatchObject({ isConnected: true, config: { trainerMode: mode } });
  // Five seconds without a connection, during which the ride must keep its trainer but show it as
  // disconnected.
  trainer.dropOut();
  await wait(5);
  expect(controller.lastActiveTrainer?.isConnected).toBe(false);
  trainer.comeBack();
  await rideTo(40);
  // The rider has stopped for two seconds before the quick actions open, as someone would who is
  // about to calibrate.
  stopPedaling();
  await wait(2);
  await calibrate();
  await rideTo(240);
  await act(() => vi.waitFor(() => expect(controller.isProcessingComplete).toBe(true), { timeout: 30_000 }));

  const loads = trainer.orders.filter((order) => !HANDSHAKE.includes(order));
  // Orders repeated in a row count once: 100 W, 100 W, 200 W becomes 100 W, 200 W. The first one
  // is kept, as there is nothing before it to equal.
  expect(loads.filter((order, at) => order !== loads[at - 1])).toEqual(orders);
  const { workoutData } = await storedRide(app, controller.rideGuid!);
  // Ticks 0 to 240 must each be stored once and in order, so neither pause may lose or double a
  // sample.
  expect(workoutData.map(({ ticks }) => ticks)).toEqual([...Array(241).keys()]);
  // None of the power from the spindown may end up in the ride.
  expect(workoutData.filter(({ power }) => power === IN_THE_SPINDOWN)).toEqual([]);
  // The drop-out and the stop each take a moment to pause the ride.
  expect(workoutData.filter(({ power }) => !power).length).toBeLessThan(7);
  expect(prompts.title).toBeNull();
});

// Power falls to zero when the rider coasts, which in a ramp test could look like giving up. The
// test expects no question and a ride that runs again two seconds later.
test('a spindown in a ramp test does not ask whether the test is over', async () => {
  const { ride: controller, prompts, rideTo, calibrate, wait } = await ride(RAMP_TEST_ID);
  prompts.press('Begin Test');
  await rideTo(20);
  await calibrate();
  expect(prompts.title).toBeNull();
  await wait(2);
  expect(controller.stage).toBe('Running');
});
