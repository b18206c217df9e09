/*
 * Runs scripted Bluetooth peripherals against the mounted app and checks the readings that come
 * out. A test pairs a peripheral, lets it report, moves the time on with pass where timing
 * matters, and then looks at the device, the combined readings or the log. Power meters, speed and
 * cadence sensors, straps and a Wattbike each have their own cases, and the last test sends noise
 * to the whole range.
 */
import { AutoZeroStatus, SensorType } from '@app/core/enumerations';
import { expectSoundReadingsUnderNoise } from '@testing/bluetooth/noise';
import { mountWithBluetooth } from '@testing/bluetooth/ScriptedBluetooth';
import type { ScriptedPeripheral } from '@testing/bluetooth/ScriptedPeripheral';
import {
  addHeartRate,
  addSpeedAndCadence,
  ScriptedFitnessMachine,
  ScriptedPowerMeter,
  ScriptedSpeedCadenceSensor,
  ScriptedStrap,
  ScriptedWattbike,
} from '@testing/bluetooth/standardDevices';
import { pass, ridersForFile } from '@testing/controlledRides';
import { configure, reaction } from 'mobx';
import { describe, expect, test } from 'vitest';
import { ActiveDeviceModel } from '../../readings/ActiveDeviceModel';
import { BATTERY_READ_PERIOD } from '../BaseBLEBehavior';
import { Characteristics } from '../gatt/characteristics';
import { Services } from '../gatt/services';

// With this setting MobX warns about state that is changed outside an action, even when nothing
// observes it.
configure({ enforceActions: 'always' });
const { mount } = ridersForFile();
/**
 * Mounts the app anew for each call and hands back the device alone. Tests that need the app
 * itself or a second peripheral call mountWithBluetooth directly.
 */
const paired = async (peripheral: ScriptedPeripheral) => (await mountWithBluetooth(mount)).pair(peripheral);

/** A rate needs two measurements. */
function twice(report: () => void): void {
  report();
  report();
}

describe('a power meter', () => {
  test('gives power and cadence, and a speed that follows the wheel once it reports one', async () => {
    const meter = new ScriptedPowerMeter();
    const device = await paired(meter);
    twice(() => meter.report({ power: 250, cadence: 96 }));
    expect(device).toMatchObject({ sensorType: SensorType.Power, power: 250, cadence: 96, supportsSpeed: false });
    // A power below zero is expected as null, not as 0 or -3. The wheel data in the same report is
    // what turns supportsSpeed on.
    twice(() => meter.report({ power: -3, wheelRpm: 240 }));
    expect(device).toMatchObject({ power: null, cadence: 96, speed: 30.31, supportsSpeed: true });
    device.compositeDevice.setWheelCircumference(2000);
    // 240 turns a minute of a 2000 mm wheel make 480 m a minute, which is 28.8 km/h. No report
    // comes in between, so a power meter's speed must follow the new wheel at once.
    expect(device.speed).toBe(28.8);
  });

  // The two ASSIOMA rows differ in location alone, 7 against 0, and give 200 W and 100 W, so the
  // name is not enough for that meter. The row with a null name shows that location 5 is not
  // enough either.
  test.each([
    ['PowerTap P1.L', 5, 200],
    ['powertap.l', 5, 200],
    ['Polar PWR 12', 5, 200],
    ['ASSIOMA12345L', 7, 200],
    ['ASSIOMA12345L', 0, 100],
    [null, 5, 100],
  ])('named %s at location %d turns 100 W into %d', async (name, location, watts) => {
    const meter = new ScriptedPowerMeter(name, location);
    const device = await paired(meter);
    meter.report({ power: 100 });
    expect(device.power).toBe(watts);
  });

  test('that measures both legs is not doubled while its connection is being set up', async () => {
    const meter = new ScriptedPowerMeter('ASSIOMA12345L', 0);
    const device = await paired(meter);
    const seen = new Set<number | null>();
    // A reaction does not report the value it starts with, so the null expected in the set has to
    // come from a later change.
    reaction(
      () => device.power,
      (watts) => seen.add(watts),
    );
    meter.report({ power: 100 });
    meter.latency = 100;
    meter.dropOut();
    meter.comeBack();
    // One hundred steps of 0.05 s cover 5 s of reconnecting, with a report in each step. A reading
    // that was doubled for a moment would leave 200 in the set, though the final power were right.
    for (let step = 0; step < 100; step++) {
      meter.report({ power: 100 });
      await pass(0.05);
    }
    expect(device.power).toBe(100);
    expect(seen).toEqual(new Set([null, 100]));
  });

  test.each(['PowerTap P1.R', 'powertap.r', 'ASSIOMA12345R', '4iR 5512'])('named %s is turned down', async (name) => {
    const meter = new ScriptedPowerMeter(name);
    // Choosing such a meter must fail with an error, and it must not leave a connection open.
    await expect((await mountWithBluetooth(mount)).choose(meter)).rejects.toThrow('no trainer or sensor');
    expect(meter.isConnected).toBe(false);
  });

  test('named Misuro B+ offers neither speed nor a zero offset', async () => {
    const meter = new ScriptedPowerMeter('Misuro B+');
    const device = await paired(meter);
    // The wheel rate is sent twice, enough to yield a speed on another meter, so the null shows
    // that the data is ignored and not merely late.
    twice(() => meter.report({ wheelRpm: 240 }));
    expect(device).toMatchObject({ speed: null, supportsSpeed: false, supportsZeroCalibration: false });
  });

  // The third answer starts with the same three bytes as the first but has no offset after them,
  // and must end as unsuccessful.
  test.each([
    [
      '20 0C 01 F6 FF',
      {
        successful: true,
        data: { offset: -10, autoZeroStatus: AutoZeroStatus.NotSupported, timestamp: expect.any(Number) },
      },
    ],
    ['20 0C 03', { successful: false }],
    ['20 0C 01', { successful: false }],
  ])('ends its zero offset with the answer %s', async (offsetAnswer, result) => {
    const meter = Object.assign(new ScriptedPowerMeter(), { offsetAnswer });
    const device = await paired(meter);
    await device.requestCalibration();
    expect(meter.writesTo(Characteristics.CyclingPowerControlPoint)).toEqual(['0C']);
    // The request resolves before the meter has answered, so calibration is still running here and
    // ends during the next 0.1 s.
    expect(device.isCalibrating).toBe(true);
    await pass(0.1);
    expect(device.isCalibrating).toBe(false);
    expect(device.zeroCalibrationResult).toEqual(result);
  });

  test('takes no answer after a cancellation, and stops calibrating when it drops out', async () => {
    const meter = new ScriptedPowerMeter();
    const device = await paired(meter);
    await device.requestCalibration();
    await device.cancelCalibration();
    // The same wait brings the answer in the test before, so a result that slipped through after
    // the cancellation would show.
    await pass(0.1);
    expect(device.zeroCalibrationResult).toBeNull();
    await device.requestCalibration();
    meter.dropOut();
    // A lost connection ends in a failed result, whereas the cancellation above leaves null.
    expect(device).toMatchObject({ isCalibrating: false, zeroCalibrationResult: { successful: false } });
  });
});

test('a speed and cadence sensor truncates the cadence, skips an absurd speed, and takes a new wheel later', async () => {
  const sensor = new ScriptedSpeedCadenceSensor();
  const device = await paired(sensor);
  twice(() => sensor.report({ cadence: 87.8, wheelRpm: 240 }));
  expect(device).toMatchObject({ sensorType: SensorType.SpeedCadence, cadence: 87, speed: 30.31 });
  device.compositeDevice.setWheelCircumference(2000);
  // With the 2000 mm wheel this would be 153.6 km/h, over the limit of 150, so the old 30.31
  // stays. The next report, at 240 turns a minute, is the first to show the new wheel.
  sensor.report({ wheelRpm: 1280 });
  expect(device).toMatchObject({ cadence: 87, speed: 30.31 });
  sensor.report({ wheelRpm: 240 });
  expect(device.speed).toBe(28.8);
});

test('a speed and cadence sensor that never notifies is read again and again', async () => {
  const sensor = new ScriptedSpeedCadenceSensor('Magnet 1', { mustBeRead: true });
  const device = await paired(sensor);
  for (let second = 0; second < 30; second++) {
    sensor.report({ cadence: 60, wheelRpm: 240 });
    await pass(1);
    // The first four rounds go unchecked, because the value has to be read more than once before
    // there is a rate.
    if (second > 3) expect(device).toMatchObject({ cadence: 60, speed: 30.31 });
  }
  // Nothing is reported any more, so the reads find counts that stand still and both rates drop to
  // 0. A connection count of 1 shows that the sensor was not connected anew to get there.
  await pass(6);
  expect([device.cadence, device.speed, sensor.connections]).toEqual([0, 0, 1]);
});

test('a speed sensor on a bicycle without a rear wheel leaves the speed to the trainer', async () => {
  const { app, pair } = await mountWithBluetooth(mount);
  const [trainer, sensor] = [new ScriptedFitnessMachine(), new ScriptedSpeedCadenceSensor()];
  await pair(trainer);
  await pair(sensor);
  for (let second = 0; second < 6; second++) {
    trainer.report({ speed: 31 });
    // The sensor does send a wheel rate, but it is 0. Its cadence must still be used, and its
    // speed must not displace the trainer's 31.
    sensor.report({ cadence: 88, wheelRpm: 0 });
    await pass(1);
  }
  expect(app.container.get(ActiveDeviceModel)).toMatchObject({ speed: 31, cadence: 88 });
});

describe('a strap', () => {
  test('gives the heart rate, tells what it is, and is asked for its battery every five minutes', async () => {
    const strap = new ScriptedStrap().add(Services.DeviceInformation, Characteristics.FirmwareRevisionString, {
      value: '34 2E 31 00',
    });
    const { app, pair } = await mountWithBluetooth(mount);
    const device = await pair(strap);
    // The level changes after pairing, yet 6 s later the device must still show 0.85. The 0 may
    // appear once the battery period has passed.
    strap.battery.value = [0];
    await pass(6);
    expect(device.batteryLevel).toBe(0.85);
    expect(app.logs.join()).toContain('deviceInformation: name: Chest Strap 12,  firmwareRevision: 4.1, ');
    await pass(BATTERY_READ_PERIOD / 1000);
    strap.report(140);
    expect(device).toMatchObject({
      sensorType: SensorType.HeartRate,
      heartRate: 140,
      supportsCadence: false,
      batteryLevel: 0,
    });
  });

  test('that loses contact leaves the heart rate to another one, and not to a trainer that always sends 0', async () => {
    const { app, pair } = await mountWithBluetooth(mount);
    const [chest, arm, trainer] = [new ScriptedStrap(), new ScriptedStrap('Arm Band 3'), new ScriptedFitnessMachine()];
    for (const peripheral of [trainer, chest, arm]) await pair(peripheral);
    const readings = app.container.get(ActiveDeviceModel);
    const report = (chestRate: number | null, armRate: number | null) => {
      trainer.notify(Characteristics.FitnessMachineIndoorBikeData, '40 02 EA 0B FA 00 00');
      chest.report(chestRate);
      arm.report(armRate);
      return [readings.heartRate, readings.power];
    };
    // Array elements are evaluated from left to right, so the four reports happen in this order
    // and each pair is read straight after its own report. When both straps send null the result
    // must be null and not the trainer's 0, and the chest strap takes over again at 141.
    expect([report(140, 138), report(null, 139), report(null, null), report(141, 139)]).toEqual([
      [140, 250],
      [139, 250],
      [null, 250],
      [141, 250],
    ]);
  });

  test('that a trainer passes on counts, though the trainer itself always sends 0', async () => {
    const trainer = new ScriptedFitnessMachine();
    const reportRate = addHeartRate(trainer);
    const device = await paired(trainer);
    trainer.notify(Characteristics.FitnessMachineIndoorBikeData, '40 02 EA 0B FA 00 00');
    reportRate(140);
    expect(device).toMatchObject({ power: 250, heartRate: 140 });
  });

  test('that also counts revolutions gives cadence, but no speed', async () => {
    const strap = new ScriptedStrap();
    const reportRevolutions = addSpeedAndCadence(strap);
    const device = await paired(strap);
    strap.report(140);
    twice(() => reportRevolutions({ cadence: 96, wheelRpm: 240 }));
    // The wheel rate sent here gives other sensors a speed, so null shows that a strap's wheel
    // data is left unused.
    expect(device).toMatchObject({ heartRate: 140, cadence: 96, speed: null, supportsUseHeartRateOnly: true });
  });
});

test('a Wattbike takes its power from one service, and cadence and speed only from the other', async () => {
  const bike = new ScriptedWattbike();
  const device = await paired(bike);
  twice(() => bike.reportPower({ power: 310, cadence: 60 }));
  // The power message says cadence 60, but the cadence must stay null until the other service
  // reports.
  expect(device).toMatchObject({
    sensorType: SensorType.Power,
    power: 310,
    cadence: null,
    isCalibrationSupported: false,
  });
  // Six seconds without a power message are enough for the power to lapse to null, while cadence
  // and speed are kept fresh.
  for (let second = 0; second < 6; second++) {
    bike.reportRevolutions({ cadence: 96, wheelRpm: 240 });
    await pass(1);
  }
  expect(device).toMatchObject({ power: null, cadence: 96, speed: 30.31 });
  for (let second = 0; second < 6; second++) {
    bike.reportPower({ power: 310, cadence: 60 });
    await pass(1);
  }
  // Now it is the revolutions that have lapsed. The cadence of 60 in each power message must not
  // keep the cadence alive.
  expect(device).toMatchObject({ power: 310, cadence: null, speed: null });
});

test.each([
  ['fitness machine', () => new ScriptedFitnessMachine()],
  ['power meter', () => new ScriptedPowerMeter('Polar PWR')],
  ['speed and cadence sensor', () => new ScriptedSpeedCadenceSensor()],
  ['strap', () => new ScriptedStrap()],
  ['Wattbike', () => new ScriptedWattbike()],
])('a %s that sends noise gives no impossible reading', async (_, make) => {
  const peripheral = make();
  const { app, pair } = await mountWithBluetooth(mount);
  const samples = [
    '44 02 EA 0B B4 00 FA 00 8C',
    '30 00 FA 00 0A 00 00 00 00 04 05 00 00 04',
    '03 0A 00 00 00 00 04 05 00 00 04',
  ];
  expectSoundReadingsUnderNoise(peripheral, await pair(peripheral), samples);
  await pass(0);
  // Readings can look sound although a handler threw, so the log is searched for failed
  // notifications as well.
  expect(app.logs.filter((line) => line.includes('notification failed'))).toEqual([]);
});
