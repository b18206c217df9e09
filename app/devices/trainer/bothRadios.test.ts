// One trainer that is paired over Bluetooth and over ANT+ at once.

import { ridersWithStick } from '@testing/ant/ridersWithStick';
import { AntTrainer } from '@testing/ant/sensors';
import { mountWithBluetooth, ScriptedBluetooth } from '@testing/bluetooth/ScriptedBluetooth';
import { ScriptedFitnessMachine } from '@testing/bluetooth/standardDevices';
import { openRide, pass } from '@testing/controlledRides';
import { configure } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';

// With this setting MobX warns about any change to observable state made outside an action, even
// when nothing observes it yet.
configure({ enforceActions: 'always' });
const { searching } = ridersWithStick();

/**
 * Pairs the ANT+ sensor first and the Bluetooth machine second, both with the same rider. The
 * returned `device` is the Bluetooth one, so a setting made through it belongs to that id alone.
 */
async function pairedTwice() {
  const bluetooth = new ScriptedBluetooth();
  const rider = await searching(undefined, bluetooth.install);
  const { pair, devices } = await mountWithBluetooth(async () => rider, bluetooth);
  // The stick takes its time to close.
  onTestFinished(() => void vi.useRealTimers());
  const [overAnt, overBluetooth] = [new AntTrainer(4711), new ScriptedFitnessMachine()];
  await rider.pair(overAnt);
  const device = await pair(overBluetooth);
  let [power, cadence] = [150, 90];
  // The callback reads both variables at each tick, so a reassignment in `pedal` shows in the next
  // report, at most half a second later.
  setInterval(() => overBluetooth.report({ power, cadence }), 500);
  /** What the legs do shows over Bluetooth first. */
  const pedal = async (isPedalling: boolean) => {
    [power, cadence] = isPedalling ? [150, 90] : [0, 0];
    await pass(0.5);
    Object.assign(overAnt, { power, cadence, followsTargets: false });
  };

  /** The targets and levels that have reached the trainer since the last call. */
  const loads = () => {
    // Keeps only commands that set a load: those starting with 04 or 05 over Bluetooth, and pages
    // 0x30 and 0x31 over ANT+, cut to their last two bytes. The Set folds the periodic repeats of
    // one command into a single entry.
    const sent = [
      overBluetooth.commands.filter((command) => /^0[45]/.test(command)),
      overAnt.commands.filter(([page = 0]) => page === 0x30 || page === 0x31).map((page) => page.slice(6)),
    ].map((commands) => [...new Set(commands.map(String))]);
    overBluetooth.forgetWrites();
    // Emptied in place, because the sensor goes on adding to this same array.
    overAnt.commands.length = 0;
    return sent;
  };
  return { rider, devices, device, overBluetooth, pedal, loads };
}

test('is driven over one of them: over ANT+ only while it refuses or lacks Bluetooth', async () => {
  const { rider, devices, device, overBluetooth, loads } = await pairedTwice();
  const { rideTo } = await openRide(rider);
  await rideTo(5);
  loads();
  await rideTo(20);
  // The two bytes after 05 are the watts, low byte first: 64 00 is 0x0064, or 100 W.
  expect(loads()).toEqual([['05 64 00'], []]);
  devices.trainerModes.getUserConfiguration(device)!.useResistance(0.4);
  await rideTo(70);
  expect(loads()).toEqual([['04 28'], []]);

  overBluetooth.dropOut();
  await rideTo(80);
  // These bytes are decimal, low byte first, in quarters of a watt: 32 + 3 * 256 = 800, or 200 W.
  // The resistance was chosen for the Bluetooth id only, so the ANT+ id still follows the workout.
  expect(loads()).toEqual([[], ['32,3']]);
  overBluetooth.control = 'refuses';
  overBluetooth.comeBack();
  await rideTo(90);
  loads();
  await rideTo(110);
  expect(loads()).toEqual([[], ['32,3']]);
  overBluetooth.control = 'grants';
  await pass(31);
  loads();
  // Longer than two refresh intervals of 9.5 seconds, so the resistance is sent again although
  // nothing has changed.
  await pass(20);
  expect(loads()).toEqual([['04 28'], []]);
});

test('gets no target late over ANT+ that it missed before Bluetooth came back', async () => {
  const { rider, devices, overBluetooth, loads } = await pairedTwice();
  await pass(10);
  overBluetooth.dropOut();
  await pass(1);
  rider.stick.transfersToLose = 12;
  devices.trainerModes.setWorkoutTrainerModeToErg(120);
  await pass(1);
  overBluetooth.comeBack();
  loads();
  devices.trainerModes.setWorkoutTrainerModeToErg(200);
  await pass(20);
  // A late 120 W would show up in the second list as 224,1, since 120 * 4 = 480 = 224 + 256.
  expect(loads()).toEqual([['05 C8 00'], []]);
});

test('is let go over ANT+ before it gets its last target over Bluetooth, when that has come back in a pause', async () => {
  const { rider, overBluetooth, pedal, loads } = await pairedTwice();
  await (await openRide(rider)).rideTo(70);
  overBluetooth.dropOut();
  await pass(43);
  await pedal(false);
  await pass(7);
  overBluetooth.comeBack();
  await pass(10);
  loads();
  await pedal(true);
  await pass(0.3);
  // In quarters of a watt.
  expect(loads()).toEqual([['05 C8 00'], ['200,0']]);
  await pass(1.2);
  // The release sets a timer of one second, after which the driven trainer is sent its command
  // again. These 1.2 seconds cover that repeat, and 200 W appears a second time.
  expect(loads()).toEqual([['05 C8 00'], []]);
});
