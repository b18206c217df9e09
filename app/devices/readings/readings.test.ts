/*
 * Checks which device supplies each reading, how silence, loss and cadence-only use shift that
 * role, and how speed is smoothed or turned into estimated power. setUp opens an application with
 * a scripted radio, and its add function yields two handles: the sensor, which a test uses to send
 * reports, and the device, which shows what the application made of them. Tests then move a fake
 * clock and read ActiveDeviceModel or the discovery model. Since silence and smoothing depend on
 * time, the order of reports and passes is part of what is tested.
 */
import { SensorType, TrainerMode, WattlinkMode } from '@app/core/enumerations';
import { trainerTable } from '@app/data/tables/deviceTables';
import {
  connect,
  connectSimulated,
  HEART_RATE_STRAP,
  POWER_METER,
  ScriptedRadio,
  type SensorTraits,
  TRAINER,
} from '@testing/devices';
import { openDeviceAlone } from '@testing/storedRows';
import { autorun } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { Devices } from '../Devices';
import { SILENCE_LIMIT } from '../model/CompositeDevice';
import { DeviceState } from '../model/deviceStates';
import { ActiveDeviceModel } from './ActiveDeviceModel';
import { ActiveDeviceSelector } from './ActiveDeviceSelector';
import { SpeedwattDevice } from './SpeedwattDevice';

// setUp opens its storage on the real clock before it fakes the timers, so the clock has to be
// real again when the next test begins.
afterEach(() => void vi.useRealTimers());
/**
 * The async variant also lets promises settle between timers, so pass(0) finishes pending work
 * without moving the clock.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
const SPEED_SENSOR: SensorTraits = { sensorType: SensorType.Speed, supportsSpeed: true };

/**
 * With the default of 0, SpeedwattDevice finds no trainer, because it turns a trainerId of 0 into
 * null. No estimate then mixes into the power readings.
 */
async function setUp(trainerId = 0) {
  const radio = new ScriptedRadio();
  const { container, store } = await openDeviceAlone({ trainerId }, { configure: radio.install });
  vi.useFakeTimers();
  // The sensor must be on the air before connect can look for it. The pass of zero milliseconds
  // lets the work that the connection started come to its end.
  const add = async (id: string, traits: SensorTraits) => {
    const sensor = radio.add(id, traits);
    const device = await connect(container, id);
    await pass(0);
    return [sensor, device] as const;
  };
  return { container, store, add, readings: container.get(ActiveDeviceModel) };
}

test('a silent sensor gives missing readings, and its next reading when it speaks again', async () => {
  const { add, readings } = await setUp();
  const [strap, device] = await add('strap', HEART_RATE_STRAP);
  const seen: (number | null)[] = [];
  autorun(() => seen.push(readings.heartRate));

  strap.report({ heartRate: 140 });
  // The limit is exact: one millisecond before it the reading still stands, and the following
  // pass(1) takes it away.
  await pass(SILENCE_LIMIT - 1);
  expect(readings.heartRate).toBe(140);
  await pass(1);
  strap.report({ heartRate: 141 });
  strap.setLost(true);
  expect(device.state).toBe(DeviceState.Interrupted);
  strap.report({ heartRate: 120 });
  // The autorun notes null at the start, 140, null at the silence limit, 141, null at the loss,
  // and 120. The last report alone brings the device from Interrupted back to Connected, without
  // another connect.
  expect([seen, device.state]).toEqual([[null, 140, null, 141, null, 120], DeviceState.Connected]);
});

test('the power meter beats the trainer, which stands in while the meter is silent or used for cadence only', async () => {
  const { add, readings } = await setUp();
  const [trainer] = await add('Trainer', { ...TRAINER, supportsCadence: true });
  const [meter, meterDevice] = await add('Meter', POWER_METER);
  const now = () => [readings.power, readings.cadence, readings.powerSourceName, readings.hasPowerMeterConnected];
  meter.report({ power: 184, cadence: 90 });
  // The meter's report is now one millisecond short of the limit while the trainer's is fresh, so
  // the next millisecond silences the meter alone.
  await pass(SILENCE_LIMIT - 1);
  trainer.report({ power: 200, cadence: 80 });
  expect(now()).toEqual([184, 90, 'Meter', true]);
  await pass(1);
  // The meter is still connected, but powerSources narrows to the devices that report as soon as
  // there is one, so hasPowerMeterConnected turns false as well.
  expect(now()).toEqual([200, 80, 'Trainer', false]);
  meter.report({ power: 0, cadence: 0 });
  expect(now()).toEqual([0, 0, 'Meter', true]);
  meterDevice.useCadenceOnlyChanged(true);
  // Cadence-only use takes the meter out of powerSources but not out of the choice of cadence. The
  // power is the trainer's 200 while the cadence stays the meter's 0.
  expect(now()).toEqual([200, 0, 'Trainer', false]);
});

test("the speed is the trainer's until the wheel of a speed sensor turns, which then shows its stops too", async () => {
  const { add, readings } = await setUp();
  const [trainer] = await add('Trainer', { ...TRAINER, supportsSpeed: true });
  const [sensor] = await add('Wheel', SPEED_SENSOR);
  const speedAt = async (ofTrainer: number, ofWheel: number) => {
    trainer.report({ speed: ofTrainer });
    sensor.report({ speed: ofWheel });
    // Two samples fill the smoothing window, so after three seconds the mean equals the last
    // reported speed and the values of two steps do not blend.
    await pass(3000);
    return readings.speed;
  };
  // A speed sensor ranks before a trainer by type, yet its 0 does not hide the trainer's 31. Once
  // it has shown 28, its 0 counts as a real stop.
  expect([await speedAt(0, 0), await speedAt(31, 0), await speedAt(31, 28), await speedAt(31, 0)]).toEqual([
    0, 31, 28, 0,
  ]);
});

test("a crank that never turns hides no other sensor's cadence", async () => {
  const { add, readings } = await setUp();
  const [meter] = await add('Meter', POWER_METER);
  const [sensor] = await add('Crank', { sensorType: SensorType.Cadence, supportsCadence: true });
  meter.report({ power: 200, cadence: 90 });
  sensor.report({ cadence: 0 });
  // By type a cadence sensor comes before a power meter. The meter's 90 wins because byUse is
  // compared first and the rank only breaks ties.
  expect(readings.cadence).toBe(90);
  sensor.report({ cadence: 88 });
  sensor.report({ cadence: 0 });
  expect(readings.cadence).toBe(0);
});

test('of several trainers, the ridden one gives the power, also when it has been out of reach for a while', async () => {
  const { container, add, readings } = await setUp();
  const { model } = container.get(Devices);
  const active = () => [readings.power, model.lastActiveTrainer?.name];
  const [idle] = await add('Idle', TRAINER);
  const [ridden] = await add('Ridden', TRAINER);
  const [other] = await add('Other', TRAINER);
  idle.report({ power: 0 });
  ridden.report({ power: 200 });
  // Other delivers power too, so a value above zero does not by itself take the role from Ridden.
  other.report({ power: 150 });
  expect(active()).toEqual([200, 'Ridden']);
  ridden.setLost(true);
  expect(active()).toEqual([150, 'Other']);
  ridden.report({ power: 210 });
  expect(active()).toEqual([210, 'Ridden']);
});

test('a trainer that has stood in for the ridden one does not keep its load', async () => {
  const { container, add } = await setUp();
  const [ridden] = await add('Ridden', TRAINER);
  const [idle] = await add('Idle', TRAINER);
  ridden.report({ power: 190 });
  idle.report({ power: 0 });
  container.get(Devices).trainerModes.setWorkoutTrainerModeToErg(190);
  // The last command is the load that a trainer was left with.
  const loads = () => [ridden, idle].map(({ commands }) => commands.at(-1));
  const erg = (targetWatts: number) => ({ mode: TrainerMode.Erg, targetWatts });
  ridden.setLost(true);
  await pass(1000);
  // The target moved to the trainer that stood in, although nobody pedals on it.
  expect(loads()).toEqual([erg(190), erg(190)]);
  ridden.report({ power: 190 });
  await pass(20_000);
  // Once Ridden is back, Idle is let down from 190 to 50 watts, while Ridden keeps its target.
  expect(loads()).toEqual([erg(190), erg(50)]);
});

test.each([
  ['trainer', TRAINER],
  ['power meter', POWER_METER],
])('a %s that was ridden earlier leaves the power to the trainer that is ridden now', async (_, traits) => {
  const { container, add, readings } = await setUp();
  const { model } = container.get(Devices);
  const [earlier] = await add('Earlier', traits);
  const [present] = await add('Present', TRAINER);
  earlier.report({ power: 200 });
  // The minute puts the 200 watts of the earlier device well into the past before the present
  // trainer is ridden.
  await pass(60_000);
  // The earlier device reports 0 rather than nothing, so it is a live candidate that has to lose
  // by comparison and not by silence.
  const ride = (power: number, ofEarlier = 0) => {
    earlier.report({ power: ofEarlier });
    present.report({ power });
    return [readings.powerSourceName, model.lastActiveTrainer?.name];
  };
  expect(ride(150)).toEqual(['Present', 'Present']);
  // With both at 0 the role must not fall back. This matters most for the power meter, which would
  // win a tie against a trainer by type.
  expect(ride(0)).toEqual(['Present', 'Present']);
});

test('a power meter keeps its part while the flywheel coasts', async () => {
  const { add, readings } = await setUp();
  const [trainer] = await add('Trainer', TRAINER);
  const [meter] = await add('Meter', POWER_METER);
  meter.report({ power: 200 });
  for (let second = 0; second < 20; second++) {
    // The trainer falls from 150 to 150 - 7 × 19 = 17 watts, so it reports power in all twenty
    // rounds while the meter reports 0.
    trainer.report({ power: 150 - 7 * second });
    meter.report({ power: 0 });
    await pass(1000);
  }
  expect(readings.power).toBe(0);
});

test('a test trainer that was ridden before gives way to a real one', async () => {
  const { container, add, readings } = await setUp();
  const { model } = container.get(Devices);
  const { device } = await connectSimulated(container, SensorType.Trainer, {
    powerToReport: 150,
    useErgFollow: false,
  });
  const [trainer] = await add('Real', TRAINER);
  // The real trainer is connected and reports, but its 0 is no sign of riding, so the simulated
  // 150 watts stay in place.
  trainer.report({ power: 0 });
  await pass(2000);
  const active = () => [readings.power, model.lastActiveTrainer?.name];
  expect(active()).toEqual([150, device.name]);
  trainer.report({ power: 200 });
  expect(active()).toEqual([200, 'Real']);
});

test('power matching that is off for the driven trainer is not that of another one', async () => {
  const { container, add } = await setUp();
  const { model } = container.get(Devices);
  const [ridden, device] = await add('Ridden', TRAINER);
  await add('Other', TRAINER);
  ridden.report({ power: 200 });
  expect(model.trainerWithWattlink?.name).toBe('Ridden');
  device.wattlinkChanged(WattlinkMode.Disable);
  // The answer is null and not Other: the setting of the driven trainer decides, and the search
  // does not move on to one that still allows matching.
  expect(model.trainerWithWattlink).toBeNull();
});

test('a power meter that wakes on another bicycle leaves the power to the trainer', async () => {
  const { add, readings } = await setUp();
  const [trainer] = await add('Trainer', TRAINER);
  trainer.report({ power: 200 });
  const [meter] = await add('Meter', POWER_METER);
  // A 0 is a reading and not null, so the meter enters the comparison here. Its type would win a
  // tie, and use has to decide for the trainer first.
  meter.report({ power: 0, cadence: 0 });
  expect(readings.powerSourceName).toBe('Trainer');
  meter.report({ power: 190, cadence: 90 });
  expect(readings.powerSourceName).toBe('Meter');
});

test('every report wakes a watcher once, also when its values repeat', async () => {
  const { container, add, readings } = await setUp();
  const [meter] = await add('Meter', POWER_METER);
  const selector = container.get(ActiveDeviceSelector);
  // The ticks are read along with the values because MobX does not wake a watcher when a computed
  // value stays the same, as with the second 200.
  const watcher = vi.fn(() => [selector.powerTick, selector.cadenceTick, readings.power, readings.cadence]);
  autorun(watcher);
  for (const power of [200, 200, 210]) meter.report({ power, cadence: 90 });
  // One run comes from autorun itself and three from the reports. Power and cadence of one report
  // must change in one batch, or the count would be higher.
  expect(watcher).toHaveBeenCalledTimes(1 + 3);
});

test('readings are rounded, and an impossible one is missing rather than cut to the limit', async () => {
  const { add } = await setUp();
  const [sensor, device] = await add('all', TRAINER);
  sensor.report({ power: 2500, cadence: 89.6, speed: 12.576, heartRate: 254 });
  expect(device).toMatchObject({ power: 2500, cadence: 90, speed: 12.58, heartRate: 254 });
  // Power and heart rate lie one step beyond the values accepted above: 2501 after 2500 and 255
  // after 254. They become null, as do NaN and a speed of 256.
  sensor.report({ power: 2501, cadence: NaN, speed: 256, heartRate: 255 });
  expect(device).toMatchObject({ power: null, cadence: null, speed: null, heartRate: null });
});

test('speed is smoothed over three seconds, and reaches zero without further reports', async () => {
  const { add, readings } = await setUp();
  const [sensor] = await add('speed', SPEED_SENSOR);
  sensor.report({ speed: 30 });
  await pass(2000);
  sensor.report({ speed: 0 });
  // The samples are 30 and 30 when the 0 arrives, so the mean is (0 + 30 + 30) / 3 = 20. A second
  // later it is (0 + 30 + 0) / 3 = 10, then 0. The elements are evaluated in order, so the first
  // is read before the clock moves.
  expect([readings.speed, (await pass(1000), readings.speed), (await pass(1000), readings.speed)]).toEqual([20, 10, 0]);
});

// 4.8 km/h is about 2.98 mph, under the limit of 3, and gives 0. 120 km/h is about 74.6 mph, where
// the curve yields some 5070 watts, which are cut to 1500.
test.each([
  [4.8, 0],
  // 20 mph: 5 × 20 + 0.1 × 400 + 0.01 × 8000.
  [32.19, 220],
  [120, 1500],
])('at %s km/h the chosen trainer takes %s W, until a power meter connects', async (speed, watts) => {
  const { container, store, add, readings } = await setUp(3);
  const curve = { coefficientB: 5, coefficientC: 0.1, coefficientD: 0.01 };
  // The parents form the chain 3, 2, 1, which SpeedwattDevice turns around, so that the entry
  // without a parent comes out as the manufacturer.
  await store(trainerTable, { id: 1 }, { id: 2, parentId: 1 }, { id: 3, parentId: 2, description: 'Roller', ...curve });
  const speedwatt = container.get(SpeedwattDevice);
  const [sensor] = await add('speed', SPEED_SENSOR);
  sensor.report({ speed });
  expect([readings.power, readings.powerSourceName, readings.hasRealPower]).toEqual([watts, 'Roller', false]);
  const { trainerManufacturer, trainerModel, trainerResistance } = speedwatt;
  expect([trainerManufacturer?.id, trainerModel?.id, trainerResistance?.id]).toEqual([1, 2, 3]);

  const [meter] = await add('Meter', POWER_METER);
  meter.report({ power: 111 });
  expect([readings.power, readings.powerSourceName, speedwatt.isConnected]).toEqual([111, 'Meter', false]);
});
