// Every profile and make, from the bytes on the air to the device that the application sees.

import { SensorType, TrainerMode } from '@app/core/enumerations';
import type { CompositeDevice } from '@app/devices/model/CompositeDevice';
import { Chance } from '@service/sample/Chance';
import { ridersWithStick } from '@testing/ant/ridersWithStick';
import { hex } from '@testing/ant/ScriptedStick';
import { AntHeartRateStrap, AntPowerMeter, AntRotationSensor, AntTrainer } from '@testing/ant/sensors';
import { pass } from '@testing/controlledRides';
import { connect } from '@testing/devices';
import { configure } from 'mobx';
import { expect, test, vi } from 'vitest';
import { Devices } from '../../Devices';

vi.setConfig({ testTimeout: 120_000 });
// MobX then complains about an observable that is changed outside an action, even if nothing
// observes it.
configure({ enforceActions: 'always' });

const { searching } = ridersWithStick();
const READINGS = ['power', 'cadence', 'speed', 'heartRate'] as const;
const MAKE = { manufacturer: 7, model: 9 };
const IDENTITY = { antManufacturerId: 7, antModelNumber: 9, antHardwareVersion: 4 };
/**
 * A software version of 2.305 needs both bytes of the product page, 23 and 5; the main byte alone
 * gives one decimal at most.
 */
const METER = {
  name: 'Power Meter',
  ...IDENTITY,
  antSoftwareVersion: 2.305,
  batteryLevel: 0.75,
  supportsZeroCalibration: true,
};

/** Rounding in the sensor's own counters is worth up to 1 %. */
function expectReadings(device: CompositeDevice, expected: Partial<Record<(typeof READINGS)[number], number>>) {
  // A kind that is not expected must be null, so a sensor that gives a reading too many fails as
  // well. A missing reading turns into NaN, which fails the comparison. The margin shrinks with
  // the value: 2.5 for 250, and none for 0.
  for (const kind of READINGS) {
    const value = expected[kind];
    if (value === undefined) expect(device[kind], kind).toBeNull();
    else expect(Math.abs((device[kind] ?? NaN) - value), kind).toBeLessThanOrEqual(value / 100);
  }
}

test.each([
  ['power only', new AntPowerMeter(1, 'power only', MAKE), { power: 250, cadence: 90 }, METER],
  ['crank torque', new AntPowerMeter(2, 'crank torque', MAKE), { power: 250, cadence: 90 }, METER],
  [
    'wheel torque',
    new AntPowerMeter(3, 'wheel torque', MAKE),
    { power: 250, cadence: 90, speed: 30 },
    { ...METER, supportsSpeed: true },
  ],
  ['torque frequency', new AntPowerMeter(4, 'torque frequency', MAKE), { power: 250, cadence: 90 }, METER],
  [
    'cadence',
    new AntRotationSensor(5, 'cadence', MAKE),
    { cadence: 90 },
    { name: 'Cadence', ...IDENTITY, batteryLevel: 0.25 },
  ],
  [
    'speed',
    new AntRotationSensor(6, 'speed', MAKE),
    { speed: 30 },
    { name: 'Speed', ...IDENTITY, supportsCadence: false },
  ],
  [
    'speed and cadence',
    new AntRotationSensor(7, 'combined'),
    { cadence: 90, speed: 30 },
    { name: 'Speed/Cadence', antManufacturerId: null, batteryLevel: null },
  ],
])(
  'a %s sensor reads right across the wraps of its counters, and 0 at a standstill',
  async (_, sensor, readings, traits) => {
    const { pair } = await searching();
    const { compositeDevice: device } = await pair(sensor);
    // Needed by the torque frequency row: without the offset, the frequency that the meter sends
    // at rest would count as torque.
    device.setCalibrationOffset(500);
    await pass(1);
    // The slowest counter, that of the events, wraps twice in this time.
    for (let period = 0; period < 4 * 180; period++) {
      // Checked every quarter of a second, so that a single wrong value at a wrap is caught. The
      // event time in 1/1024 s wraps every 64 s, and the torque period in 1/2048 s every 32 s.
      expectReadings(device, readings);
      await pass(0.25);
    }
    // Make and battery come on rarer pages than the readings, so they are looked at after the long
    // run.
    expect(device).toMatchObject(traits);

    Object.assign(sensor, { cadence: 0, kph: 0 });
    // Longer than both standstill limits, 3000 ms for meters and 4000 ms for wheel and crank
    // sensors.
    await pass(4.5);
    expectReadings(device, Object.fromEntries(Object.keys(readings).map((kind) => [kind, 0])));
  },
);

test.each(['power only', 'crank torque', 'wheel torque', 'torque frequency'] as const)(
  'a %s meter that stopped during a drop-out never returns with its old watts',
  async (kind) => {
    const { pair } = await searching();
    // Crank torque and wheel torque are names of equal length, so the code of the first letter is
    // added to keep the device numbers apart: 1011 and 1031.
    const meter = new AntPowerMeter(900 + kind.length + kind.charCodeAt(0), kind);
    const { compositeDevice: device } = await pair(meter);
    expect(device.power).toBeGreaterThan(0);
    // The crank stops while the meter is out of range, so no page tells of the stop as it happens.
    Object.assign(meter, { isInRange: false, cadence: 0 });
    await pass(8);
    // Its first page will be that of its battery.
    meter.receive([0x46, 0, 0, 0, 0, 0, 0x52, 1]);
    meter.isInRange = true;
    const watts = new Set<number | null>();
    for (let step = 0; step < 20; step++) {
      await pass(0.1);
      watts.add(device.power);
    }
    // A set keeps the order of first appearance: the reading is null at first, then 0, and no
    // other number shows up in the two seconds.
    expect([...watts]).toEqual([null, 0]);
  },
);

test('a strap tells its rate, its make and its battery, which it may withhold', async () => {
  const { pair } = await searching();
  const strap = new AntHeartRateStrap(10, MAKE);
  const { compositeDevice: device } = await pair(strap);
  expect(device).toMatchObject({ sensorType: SensorType.HeartRate, heartRate: 140, batteryLevel: 0.8, ...IDENTITY });
  Object.assign(strap, { heartRate: 171, batteryPercent: 255 });
  await pass(5);
  expect(device).toMatchObject({ heartRate: 171, batteryLevel: null, supportsCadence: false });
});

test('a strap off the chest goes on sending, but has no rate until it is worn again', async () => {
  const { pair } = await searching();
  const strap = new AntHeartRateStrap(12);
  const { compositeDevice: device } = await pair(strap);
  strap.heartRate = 0;
  // At about four messages a second, the twelve that end a rate take some three seconds: one
  // second is too short for that, and five are enough.
  await pass(1);
  expect(device.heartRate).toBe(140);
  await pass(4);
  // The device is not lost, so the null comes from the zero rates and not from silence.
  expect(device).toMatchObject({ isLost: false, heartRate: null });
  strap.heartRate = 95;
  await pass(2);
  expect(device.heartRate).toBe(95);
});

test('the speed follows the wheel circumference', async () => {
  const { pair } = await searching();
  const { compositeDevice: device } = await pair(new AntRotationSensor(11, 'speed'));
  device.setWheelCircumference(2096 / 2);
  await pass(1);
  expectReadings(device, { speed: 15 });
});

test('each make of trainer is recognised', async () => {
  const { pair, stick, service } = await searching();
  // Manufacturer, model, test resistance, cadence, spindown, its speed.
  const makes = [
    [86, 20, 0.1, true, false, null],
    [86, 17, 0.33, true, true, 32],
    [89, 2800, 0.15, true, false, null],
    [89, 2900, 0.2, true, true, 32],
    [89, 3100, 0.6, true, true, 32],
    [67, 1, 0.2, true, false, null],
    [293, 1, 0.33, true, true, 25],
    [32, 32, 0.2, true, true, 32],
    [9, 1, 0.33, true, true, 32],
    [69, 1, 0.33, true, false, null],
    [15, 1, 0.33, true, true, 32],
    [144, 6, 0.33, true, true, 25],
    [144, 7, 0.33, false, true, 25],
  ] as const;
  for (const [index, [manufacturer, model, ...expected]] of makes.entries()) {
    const { compositeDevice: device, defaultTestMode } = await pair(
      new AntTrainer(100 + index, { manufacturer, model }),
    );
    const { supportsCadence, supportsSpindownCalibration, spindownCalibrationReadySpeed } = device;
    expect(
      [defaultTestMode.Scale, supportsCadence, supportsSpindownCalibration, spindownCalibrationReadySpeed],
      `${manufacturer}/${model}`,
    ).toEqual(expected);
    expect(device).toMatchObject({ name: 'ANT+ Trainer', speed: 36, cadence: 90 });
    expect(device.supportedTrainerModes.includes(TrainerMode.Resistance)).toBe(model !== 32);
    // The trainer is taken off the air and the service restarted, so that the next row starts
    // without it. Time passes while `suspend` is awaited, hence the two together.
    stick.sensors.length = 0;
    await Promise.all([service.suspend(), pass(1)]);
    await service.resume();
  }
});

test('a trainer that ignores requests is asked five times for each page', async () => {
  const { pair } = await searching();
  const trainer = new AntTrainer(20);
  // Replaces the simulated reception, so that no request is answered, but still records each call.
  // It has to be in place before pairing, since the first requests may go out then.
  const receive = vi.spyOn(trainer, 'receive').mockReturnValue();
  await pair(trainer);
  await pass(30);
  const requests = receive.mock.calls.map(([page]) => hex(page)).filter((page) => page.startsWith('46'));
  // Sorted, because the three pages are requested independently and their requests may interleave.
  // 04 is the number of repetitions, and the byte after it is the page asked for.
  expect(requests.toSorted()).toEqual(
    ['50', '51', '52'].flatMap((page) => Array<string>(5).fill(`46 FF FF FF FF 04 ${page} 01`)),
  );
});

// The last two rows fail in different ways: one meter answers with a failure, and the other not at
// all, so that the limit of 10 s has to end the calibration within the 11 s that pass.
test.each([
  [30, 'crank torque', 'succeeds', { successful: true, data: { offset: 500 } }],
  [31, 'torque frequency', 'succeeds', { successful: true, data: { offset: 500 } }],
  [32, 'power only', 'fails', { successful: false }],
  [33, 'power only', 'is ignored', { successful: false }],
] as const)('meter %i (%s): a zero calibration that %s ends', async (number, kind, calibration, result) => {
  const { pair } = await searching();
  const meter = Object.assign(new AntPowerMeter(number, kind), { calibration });
  const device = await pair(meter);
  const request = device.requestCalibration();
  expect(device.isCalibrating).toBe(true);
  await Promise.all([request, pass(11)]);
  expect(meter.commands.map(hex)).toEqual(['01 AA FF FF FF FF FF FF']);
  expect(device).toMatchObject({ isCalibrating: false, zeroCalibrationResult: result });
});

test('a bike that sends power and cadence on a page of its own is read like a trainer', async () => {
  const { pair } = await searching();
  const bike = Object.assign(new AntTrainer(60), { isBike: true });
  const { compositeDevice: device } = await pair(bike);
  expect(device).toMatchObject({ cadence: 90, speed: 36 });
  device.setTrainerMode({ mode: TrainerMode.Erg, targetWatts: 300 });
  await pass(2);
  expect([bike.power, device.power]).toEqual([300, 300]);
});

test.each([
  ['trainer', new AntTrainer(62)],
  ['meter', new AntPowerMeter(63)],
])('a %s that tells no cadence once the pedals stand does not go on with the last one', async (_, sensor) => {
  const { pair } = await searching();
  const { compositeDevice: device } = await pair(sensor);
  expect(device.cadence).toBe(90);
  sensor.cadence = 0xff;
  await pass(2);
  expect(device.cadence).toBe(90);
  // Six seconds in all, which is past the silence limit, so the last cadence no longer stands in.
  await pass(4);
  expect(device.cadence).toBeNull();
  expect(device.power).not.toBeNull();
});

test('a slow crank gives power in every revolution, also while the search hears each page a second time', async () => {
  const { pair } = await searching();
  // One turn at 32 rpm takes 1.875 s, or 7 to 8 pages at about four a second. Counted twice they
  // would be about 15, more than the 12 pages without an event that mean a standstill.
  const meter = Object.assign(new AntPowerMeter(61, 'torque frequency'), { cadence: 32 });
  const { compositeDevice: device } = await pair(meter);
  device.setCalibrationOffset(500);
  await pass(5);
  const lowest = { power: Infinity, cadence: Infinity };
  for (let period = 0; period < 60; period++) {
    await pass(0.25);
    // A missing reading counts as 0, so even a single gap seen during the 15 s shows in the lowest
    // value.
    lowest.power = Math.min(lowest.power, device.power ?? 0);
    lowest.cadence = Math.min(lowest.cadence, device.cadence ?? 0);
  }
  expect(lowest.cadence).toBe(32);
  expect(Math.abs(lowest.power - 250)).toBeLessThan(5);
});

test('an Elite power meter, which has no zero calibration, does not offer one once it has told its make', async () => {
  const { stick, container, model } = await searching();
  stick.add(new AntPowerMeter(34, 'power only', { manufacturer: 86, model: 1 }));
  await pass(1);
  expect(model.getDevice('34')?.supportsZeroCalibration).toBe(true);
  const device = await connect(container, '34');
  await pass(5);
  expect([device.antManufacturerId, device.supportsZeroCalibration]).toEqual([86, false]);
});

test('a trainer that misses its target for seconds gets it once it hears again, but not in a spindown', async () => {
  const { pair, stick, container } = await searching();
  const { trainerModes } = container.get(Devices);
  const trainer = new AntTrainer(62, { manufacturer: 32, model: 1 });
  const device = await pair(trainer);
  // The simulated stick loses this many transfers, so the target gets through only if it is sent
  // again.
  stick.transfersToLose = 8;
  trainerModes.setWorkoutTrainerModeToErg(200);
  await pass(8);
  expect(trainer.power).toBe(200);

  // The new target is still undelivered when the spindown starts, and it must not arrive during
  // it: the power stays at 200.
  stick.transfersToLose = 4;
  trainerModes.setWorkoutTrainerModeToErg(210);
  await pass(0.3);
  await Promise.all([device.requestCalibration(), pass(6)]);
  expect([device.isCalibrating, trainer.power]).toEqual([true, 200]);
});

test('a trainer that takes only targets gets those of a road while the rider sets the pace', async () => {
  const { pair, container } = await searching();
  const trainer = Object.assign(new AntTrainer(63, { manufacturer: 32, model: 32 }), { cadence: 0xff });
  await pair(trainer);
  container.get(Devices).trainerModes.setWorkoutTrainerModeToTestMode();
  const loads = [];
  for (const kph of [20, 30, 40]) {
    trainer.kph = kph;
    await pass(3);
    loads.push(trainer.power);
  }
  // Doubling the speed from 20 to 40 multiplies the load by 6.2. That lies between the factor 2 of
  // rolling resistance and the factor 8 of air drag, which together make up a road's load.
  expect(loads).toEqual([62, 175, 387]);
});

test('a spindown succeeds when the trainer reports the success of any calibration, and can be cancelled', async () => {
  const { pair } = await searching();
  const trainer = new AntTrainer(40, { manufacturer: 32, model: 1 });
  const device = await pair(trainer);
  async function spinDown(end: () => unknown) {
    await Promise.all([device.requestCalibration(), pass(2)]);
    expect(device).toMatchObject({ isCalibrating: true, isCalibrationReady: true, spindownCalibrationReadySpeed: 36 });
    await Promise.all([end(), pass(2)]);
    expect(device).toMatchObject({ isCalibrating: false, isCalibrationReady: false });
    return device.spindownCalibrationResult;
  }
  expect(await spinDown(() => device.cancelCalibration())).toBeNull();
  expect(trainer.commands.map(hex).filter((page) => page.startsWith('01'))).toEqual([
    '01 80 FF FF FF FF FF FF',
    '01 00 FF FF FF FF FF FF',
  ]);
  // Either bit alone counts as a success; with neither, as in the last case below, the calibration
  // has failed.
  for (const successBit of [0x80, 0x40]) {
    expect(await spinDown(() => trainer.endCalibration(successBit))).toMatchObject({
      successful: true,
      data: { time: 12, offset: 500, temperature: 20 },
    });
  }
  expect(await spinDown(() => trainer.endCalibration(0))).toEqual({ successful: false });
});

test('random, cut and oversized frames raise nothing and give no impossible reading', async () => {
  const { stick, service, pair, logs } = await searching();
  const chance = new Chance(11);
  // Two of the four choices are 0 and 0xff, so edge values, such as the 0xff of an unknown
  // cadence, come up often.
  const byte = () => chance.pick([0, 0xff, Math.floor(chance.between(0, 256)), Math.floor(chance.between(0, 256))]);
  const bytes = (length: number) => Array.from({ length }, byte);
  // 0x84 is page 4 with the toggle bit set: 0x84 & 0x7f = 4.
  const pages = [1, 2, 3, 4, 7, 0x10, 0x11, 0x12, 0x19, 0x20, 0x50, 0x51, 0x52, 0x57, 0x84];
  // One power meter for each kind of page, because a device's first kind would hide the others.
  const senders = [
    ...[0x10, 0x11, 0x12, 0x20].map((page) => ({ type: 0x0b, pages: [page, 1, 0x50, 0x52] })),
    ...[0x11, 0x78, 0x79, 0x7a, 0x7b, 0x18].map((type) => ({ type, pages })),
  ];
  const limits = { power: 2500, cadence: 255, speed: 255, heartRate: 254, batteryLevel: 1 };
  const seen = new Set<string>();

  for (let round = 0; round < 1500; round++) {
    for (const [index, sender] of senders.entries()) {
      // A whole frame: channel, page number and seven bytes, then a flag byte, the device number
      // with its low byte first, the device type and the transmission type. The sender at index 3
      // is thus device 9 * 256 + 3 = 2307.
      const content = [0, chance.pick(sender.pages), ...bytes(7), 0x80, index, 9, sender.type, 5];
      stick.emit(0x4e, content);
      // There are ten senders, so one in each round goes on to the broken frames, and each gets
      // them in 150 of the 1500 rounds.
      if (round % 10 !== index) continue;
      // A whole frame has 14 bytes, so `round % 14` cuts it to between 0 and 13; the other choice
      // adds up to 59 bytes.
      stick.emit(0x4e, chance.pick([content.slice(0, round % 14), [...content, ...bytes(round % 60)]]));
      stick.emit(chance.pick([0x40, 0x54, 0x5d, 0x6f]), bytes(round % 12));
      // Raw bytes behind the sync byte 0xa4, with neither length nor checksum made to fit.
      stick.emitBytes([0xa4, ...bytes(round % 9)]);
    }
    await pass(chance.between(0, 0.5));
    for (const device of service.discoveredDevices) {
      for (const kind of [...READINGS, 'batteryLevel'] as const) {
        const raw = device.ant?.[kind] ?? 0;
        const value = device[kind] ?? 0;
        // Written as a negation so that NaN, which fails every such comparison, ends up here too.
        // The upper limit applies to the device's value, not to the raw one.
        if (!(raw >= 0 && Number.isFinite(raw) && value <= limits[kind]))
          expect.fail(`${device.name}: ${kind} is ${raw}`);
        if (value > 0) seen.add(`${device.id} ${kind}`);
      }
    }
  }
  // Keeps the test from passing on a run in which hardly anything was read, since missing readings
  // count as 0 above.
  expect(seen.size).toBeGreaterThan(20);
  expect(logs.filter((line) => /Error:/.test(line) && !line.includes('hardware is not available'))).toEqual([]);
  expect((await pair(new AntHeartRateStrap(50))).compositeDevice.heartRate).toBe(140);
});
