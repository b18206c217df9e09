// Whole rides with trainers and browsers that behave as real ones do.

import { ScriptedPowerBeam } from '@testing/bluetooth/makersTrainers';
import { mountWithBluetooth } from '@testing/bluetooth/ScriptedBluetooth';
import type { ScriptedPeripheral } from '@testing/bluetooth/ScriptedPeripheral';
import { addCyclingPower, addHeartRate, ScriptedFitnessMachine } from '@testing/bluetooth/standardDevices';
import { openRide, pass, ridersForFile } from '@testing/controlledRides';
import { storedRide } from '@testing/rides';
import { configure } from 'mobx';
import { describe, expect, test, vi } from 'vitest';
import { Bluetooth } from './Bluetooth';
import { Characteristics } from './gatt/characteristics';
import { Services } from './gatt/services';

// MobX then warns whenever observable state is changed outside an action.
configure({ enforceActions: 'always' });
vi.setConfig({ testTimeout: 60_000 });
const { mount } = ridersForFile();

/**
 * Stands for the user picking a device in the browser's dialog. It gives the id under which the
 * model knows the device.
 */
type Choose = (peripheral: ScriptedPeripheral) => Promise<string | null>;

/**
 * The habit completes the title of the test, the settings are copied onto a new trainer before it
 * is paired, and duringRide runs once the ride has reached 70 seconds. Without duringRide the
 * habit alone is what the ride has to survive.
 */
class Scenario {
  constructor(
    readonly habit: string,
    readonly settings: Partial<ScriptedFitnessMachine>,
    readonly duringRide: (trainer: ScriptedFitnessMachine, choose: Choose) => unknown = () => {},
  ) {}
}

/**
 * Returns the disturbance instead of causing it, so that it can stand in the table and run in the
 * middle of the ride.
 */
function dropOutFor(seconds: number) {
  return async (trainer: ScriptedFitnessMachine) => {
    trainer.dropOut();
    await pass(seconds);
    trainer.comeBack();
  };
}

// The numbers are op codes of the control point: 0x01 is Reset and 0x08 StopOrPause; the
// unanswered 0x00, 0x05 and 0x07 are RequestControl, SetLoad and StartOrResume.
test.each([
  new Scenario('sends nothing before a reset', { wokenBy: 0x01 }),
  new Scenario('sends nothing before a stop', { wokenBy: 0x08 }),
  new Scenario('refuses each command at the first try', { refusesFirstTry: true }),
  new Scenario('answers no command', { unanswered: [0x00, 0x05, 0x07] }, dropOutFor(2)),
  new Scenario('sends only while nothing else is subscribed to', { notifiesOnlyFor: Services.FitnessMachine }),
  new Scenario('dies of a subscription to its status', { unbearable: [Characteristics.TrainingStatus] }),
  new Scenario('is deaf over its first link', { muteConnections: 1 }),
  new Scenario('takes 25 seconds to connect again', { absence: 'hangs' }, (trainer) => {
    // Set only now, so that the first pairing is quick and just the reconnection is slow.
    trainer.connectingTakes = 25_000;
    return dropOutFor(2)(trainer);
  }),
  new Scenario('is deaf after a quick reconnection', { deafAfterClosing: 3000 }, (trainer) => trainer.fallSilent()),
  new Scenario('is heard by the page', { memory: 'linux', isWatchable: true }, dropOutFor(40)),
  new Scenario('is chosen again', { memory: 'linux' }, async (trainer, choose) => {
    await dropOutFor(40)(trainer);
    expect(await choose(trainer)).not.toBeNull();
  }),
  new Scenario('shows its main service late', { dormant: [Services.FitnessMachine] }, (trainer) => {
    // The service has to be visible before the drop-out, since it is the new connection that finds
    // it.
    trainer.dormant = [];
    return dropOutFor(1)(trainer);
  }),
])('a trainer that $habit is ridden', async ({ settings, duringRide }) => {
  const { app, pair, choose, devices } = await mountWithBluetooth(mount);
  const trainer = Object.assign(new ScriptedFitnessMachine(), settings);
  const reportPower = addCyclingPower(trainer);
  trainer.add(Services.BatteryService, Characteristics.BatteryLevel, { value: [80], notifies: true });
  // Gives the scenario with the unbearable subscription something to subscribe to.
  trainer.add(Services.FitnessMachine, Characteristics.TrainingStatus, { value: [0, 1], notifies: true });
  const pairing = pair(trainer);
  // Runs from before the connection until the end, as a trainer reports whether or not it is
  // listened to. The power follows the target, so a target that never arrived shows in the
  // readings: they stay at 50.
  setInterval(() => {
    trainer.report();
    reportPower({ power: trainer.targetWatts ?? 50 });
  }, 500);
  // The pairing is awaited only after this time has passed, which leaves room for a trainer that
  // needs a second connection.
  await pass(25);
  const { id } = await pairing;
  expect(devices.model.getDevice(id)?.power).toBe(50);
  const { ride, rideTo } = await openRide(app);
  await rideTo(70);
  await duringRide(trainer, choose);
  // The longest of these takes 15 seconds to notice the silence, and as long again to be back.
  await pass(35);
  // The target shows that commands get through again, the power that readings do. Both have to
  // recover from whatever happened at 70.
  expect([trainer.targetWatts, devices.model.getDevice(id)?.power]).toEqual([200, 200]);
  await rideTo(240);
  await vi.waitFor(() => expect(ride.isProcessingComplete).toBe(true), { timeout: 30_000 });
  const { workoutData } = await storedRide(app, ride.rideGuid!);
  // The longest absence, 40 seconds from 70 on, and the 35 seconds after it end at about 145. From
  // 170 on no record may lack its power.
  expect(workoutData.slice(170).every(({ power }) => power !== null)).toBe(true);
});

test('a Hammer, which ignores a target that comes too soon, is ridden', async () => {
  const { app, pair } = await mountWithBluetooth(mount);
  const trainer = new ScriptedPowerBeam();
  const device = await pair(trainer);
  setInterval(() => trainer.report({ power: trainer.targetWatts ?? 0, cadence: 90, wheelRpm: 240 }), 500);
  const { rideTo } = await openRide(app);
  // Pairs of a time in the ride and the watts due by then. 178 and 185 lie on either side of a
  // change, so a target that was sent too soon and ignored would leave 200 at the second.
  for (const [tick, watts] of [
    [58, 100],
    [65, 200],
    [178, 200],
    [185, 80],
  ] as const) {
    await rideTo(tick);
    // The tick is compared with itself so that a failure shows at which moment it happened.
    expect([tick, trainer.targetWatts, device.power, device.cadence]).toEqual([tick, watts, watts, 90]);
  }
});

/**
 * Brings a trainer with the given habits to a steady state: paired, reporting for 200 seconds, and
 * not in a ride. The power is fixed at 50 here and does not follow the target, so tests of control
 * must look at targetWatts.
 */
async function paired(habits: Partial<ScriptedFitnessMachine>) {
  const trainer = Object.assign(new ScriptedFitnessMachine(), habits);
  const rig = await mountWithBluetooth(mount);
  const reportPower = addCyclingPower(trainer);
  const { id } = await rig.pair(trainer);
  setInterval(() => {
    trainer.report();
    reportPower({ power: 50 });
  }, 500);
  // Both helpers look up the state at each call, so they can be used before and after a
  // reconnection.
  const device = () => rig.devices.model.getDevice(id);
  const toChooseAgain = () => rig.app.container.get(Bluetooth).devicesToChooseAgain.map(({ name }) => name);
  await pass(200);
  return { ...rig, trainer, device, toChooseAgain };
}

// Each row has its own way of being lost: the memory of the browser, the length of the absence, or
// a new address. The Linux trainer differs from the one ridden above in that it is not watchable,
// so here its return goes unnoticed.
test.each([
  ['on a Mac, however short the drop-out', { memory: 'mac' }, 1, (trainer: ScriptedPeripheral) => trainer.comeBack()],
  ['on Linux', { memory: 'linux' }, 31, (trainer: ScriptedPeripheral) => trainer.comeBack()],
  ['when it has changed its address', {}, 40, (trainer: ScriptedPeripheral) => (trainer.address++, trainer.comeBack())],
] as const)('a trainer that the browser forgets is to be chosen again %s', async (_, habits, seconds, comeBack) => {
  const { trainer, device, toChooseAgain, choose } = await paired(habits);
  expect(toChooseAgain()).toEqual([]);
  trainer.dropOut();
  await pass(seconds);
  comeBack(trainer);
  await pass(60);
  // After a minute the app must have stopped waiting and ask for the trainer by name.
  expect([trainer.isConnected, toChooseAgain()]).toEqual([false, [trainer.name]]);
  // Bounds the attempts, which would run far higher if a failed connection were retried without a
  // pause.
  expect(trainer.connectionAttempts).toBeLessThan(40);
  await choose(trainer);
  await pass(4);
  expect(toChooseAgain()).toEqual([]);
  expect(device()?.power).toBe(50);
  // Readings alone would not prove it: the app must also have taken control again and sent a
  // target.
  expect(trainer.targetWatts).toBe(50);
});

describe('a trainer that shows its main service only once somebody pedals', () => {
  test.each([
    ['after a reconnection', async (trainer: ScriptedPeripheral) => (trainer.dropOut(), trainer.comeBack())],
    [
      'once it is chosen again',
      (trainer: ScriptedPeripheral, choose: (peripheral: ScriptedPeripheral) => unknown) => choose(trainer),
    ],
  ])('is driven %s', async (_, meetAgain) => {
    const { trainer, device, choose } = await paired({ dormant: [Services.FitnessMachine] });
    // Without its main service the trainer still serves as a power sensor.
    expect(device()).toMatchObject({ isTrainer: false, power: 50 });
    // This alone changes nothing for the app, which learns of the service when it meets the
    // trainer again, by either of the two ways in the table.
    trainer.dormant = [];
    await meetAgain(trainer, choose);
    await pass(6);
    expect(device()).toMatchObject({ isTrainer: true, isConnected: true, power: 50 });
    expect(trainer.targetWatts).toBe(50);
  });
});

// Unlike the trainers above, this one has no cycling power service. With its main service hidden
// only the battery is left, and that is not enough to be accepted.
test('a trainer that shows nothing of use is refused, and accepted once it has woken', async () => {
  const { choose, devices } = await mountWithBluetooth(mount);
  const trainer = Object.assign(new ScriptedFitnessMachine(), { dormant: [Services.FitnessMachine] });
  trainer.add(Services.BatteryService, Characteristics.BatteryLevel, { value: [80] });
  await expect(choose(trainer)).rejects.toThrow('no trainer or sensor');
  trainer.dormant = [];
  await pass(1);
  const id = await choose(trainer);
  await pass(0);
  expect(devices.model.getDevice(id!)?.isTrainer).toBe(true);
});

// The heart rate is a service of the trainer itself here, so one device has to give both readings
// and no second one is paired.
test('a strap that a trainer passes on gives the heart rate', async () => {
  const trainer = new ScriptedFitnessMachine();
  const reportHeartRate = addHeartRate(trainer);
  const device = await (await mountWithBluetooth(mount)).pair(trainer);
  await pass(3);
  trainer.report({ power: 180 });
  reportHeartRate(141);
  expect(device).toMatchObject({ supportsHeartRate: true, heartRate: 141, power: 180 });
});
