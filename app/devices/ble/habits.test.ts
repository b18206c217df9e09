// Whole rides with trainers and browsers that behave as real ones do.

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

configure({ enforceActions: 'always' });
vi.setConfig({ testTimeout: 60_000 });
const { mount } = ridersForFile();

class Scenario {
  constructor(
    readonly name: string,
    readonly habits: Partial<ScriptedFitnessMachine>,
    readonly duringRide: (trainer: ScriptedFitnessMachine) => void = () => {},
  ) {}
}

function dropOutFor(seconds: number) {
  return (trainer: ScriptedFitnessMachine) => {
    trainer.dropOut();
    setTimeout(() => trainer.comeBack(), seconds * 1000);
  };
}

test.each([
  new Scenario('sends nothing before a reset', { wokenBy: 0x01 }),
  new Scenario('sends nothing before a stop', { wokenBy: 0x08 }),
  new Scenario('takes 25 seconds to connect again', { connectingTakes: 25_000, absence: 'hangs' }, dropOutFor(2)),
  new Scenario('is deaf after a quick reconnection', { deafAfterClosing: 3000 }, (trainer) => trainer.fallSilent()),
  new Scenario('sends only while nothing else is subscribed to', { notifiesOnlyFor: Services.FitnessMachine }),
  new Scenario('drops the link when its battery is subscribed to', { unbearable: [Characteristics.BatteryLevel] }),
  new Scenario('is heard by the page', { memory: 'linux', isWatchable: true }, dropOutFor(40)),
])('a trainer that $name is ridden', async ({ habits, duringRide }) => {
  const { app, pair } = await mountWithBluetooth(mount);
  const trainer = new ScriptedFitnessMachine();
  const reportPower = addCyclingPower(trainer);
  trainer.add(Services.BatteryService, Characteristics.BatteryLevel, { value: [80], notifies: true });
  const { connectingTakes = 0, ...others } = habits;
  Object.assign(trainer, others);
  const device = await pair(trainer);
  trainer.connectingTakes = connectingTakes;
  setInterval(() => {
    trainer.report();
    reportPower({ power: trainer.targetWatts ?? 0 });
  }, 500);
  await pass(20);
  expect(device.power).toBe(50);
  const { ride, rideTo } = await openRide(app);
  await rideTo(70);
  duringRide(trainer);
  await pass(65);
  expect(trainer.targetWatts).toBe(200);
  await rideTo(240);
  await vi.waitFor(() => expect(ride.isProcessingComplete).toBe(true), { timeout: 30_000 });
  const { workoutData } = await storedRide(app, ride.rideGuid!);
  expect(workoutData.slice(140).every(({ power }) => power !== null)).toBe(true);
});

async function paired(habits: Partial<ScriptedFitnessMachine>) {
  const trainer = Object.assign(new ScriptedFitnessMachine(), habits);
  const rig = await mountWithBluetooth(mount);
  const reportPower = addCyclingPower(trainer);
  const { id } = await rig.pair(trainer);
  setInterval(() => {
    trainer.report();
    reportPower({ power: 50 });
  }, 500);
  const device = () => rig.devices.model.getDevice(id);
  const toChooseAgain = () => rig.app.container.get(Bluetooth).devicesToChooseAgain.map(({ name }) => name);
  await pass(200);
  return { ...rig, trainer, device, toChooseAgain };
}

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
  expect([trainer.isConnected, toChooseAgain()]).toEqual([false, [trainer.name]]);
  expect(trainer.connectionAttempts).toBeLessThan(40);
  await choose(trainer);
  await pass(4);
  expect(toChooseAgain()).toEqual([]);
  expect(device()?.power).toBe(50);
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
    expect(device()).toMatchObject({ isTrainer: false, power: 50 });
    trainer.dormant = [];
    await meetAgain(trainer, choose);
    await pass(6);
    expect(device()).toMatchObject({ isTrainer: true, isConnected: true, power: 50 });
    expect(trainer.targetWatts).toBe(50);
  });
});

test('a strap that a trainer passes on gives the heart rate', async () => {
  const trainer = new ScriptedFitnessMachine();
  const reportHeartRate = addHeartRate(trainer);
  const device = await (await mountWithBluetooth(mount)).pair(trainer);
  await pass(3);
  trainer.report({ power: 180 });
  reportHeartRate(141);
  expect(device).toMatchObject({ supportsHeartRate: true, heartRate: 141, power: 180 });
});
