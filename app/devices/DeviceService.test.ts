/*
 * Runs the device layer against a scripted radio and simulated devices, with time under the
 * control of each test. `setUp` opens the layer and then fakes the timers; a test adds sensors to
 * the radio, lets time pass with `pass`, and compares what the service and the discovery model
 * say. The tests cover the search states, loss and removal, calibration, the way several Bluetooth
 * behaviours work as one device, and the simulated devices.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { SensorType, TrainerMode, WorkoutRecordMlClassificationType } from '@app/core/enumerations';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import {
  connectSimulated,
  POWER_METER,
  ScriptedRadio,
  ScriptedSensor,
  type SensorTraits,
  TRAINER,
} from '@testing/devices';
import { openDeviceAlone } from '@testing/storedRows';
import { runInAction } from 'mobx';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { Devices } from './Devices';
import { CalibrationModel, SpindownCalibrationModel } from './model/CalibrationModel';
import { DateClock } from './model/Clock';
import { DeviceState } from './model/deviceStates';
import type { BLEBehavior } from './model/sides';
import { CreateFromBLECompositeDeviceFactory } from './transports/CreateFromBLECompositeDeviceFactory';

afterEach(() => void vi.useRealTimers());
/**
 * Even with 0 milliseconds this lets waiting promise callbacks run, which is what a newly added
 * sensor needs before it is in the model.
 */
const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

async function setUp() {
  const radio = new ScriptedRadio();
  const { container, logs } = await openDeviceAlone({}, { configure: radio.install });
  // The timers are faked only after the container has opened, so the opening itself runs on real
  // time.
  vi.useFakeTimers();
  const { service, model, trainerModes } = container.get(Devices);
  return { container, logs, radio, service, model, trainerModes, manager: service.simulatedDeviceManager };
}

describe('searching', () => {
  test('the last of several overlapping changes counts, even when the radio fails during one', async () => {
    const { radio, service, model, logs } = await setUp();
    radio.add('meter', POWER_METER);
    await pass();
    vi.spyOn(radio, 'suspend').mockRejectedValue(new Error('busy'));
    // All three are called before the first has finished. Each sets its flag at once and queues
    // its work, so `resume` finds the search blocked, clears the flag, and its work runs last.
    await Promise.all([service.goLightweight(), service.suspend(), service.resume()]);
    await pass();
    expect([radio.isSearching, model.isDeviceDiscovered('meter')]).toEqual([true, true]);
    expect(logs.join()).toContain('Error running suspend on BLE');
  });

  test('a device that is purged or lost while its name is looked up does not enter the list', async () => {
    const { radio, service, model } = await setUp();
    const purged = radio.add('purged', POWER_METER);
    model.removeDevices('all');
    // The purge came while the name was still being looked up. Neither the finished lookup nor
    // this later loss may bring the device back, and its behaviours must have been disposed of.
    purged.setLost(true);
    const lost = radio.add('lost', POWER_METER);
    lost.setLost(true);
    await pass();
    expect([model.discoveredDevices.length, purged.liveBehaviors]).toEqual([0, 0]);
    // A lost device keeps its composite in the service although the model does not list it. That
    // is why it can return below without being created anew.
    expect(service.discoveredDevices.map(({ id }) => id)).toEqual(['lost']);
    lost.setLost(false);
    expect(model.isDeviceDiscovered('lost')).toBe(true);
  });

  test('a trainer stays the last active one after the radio has dropped it', async () => {
    const { radio, service, model } = await setUp();
    const sensor = radio.add('trainer', TRAINER);
    await pass();
    expect(model.trainerTimeOffset).toBe(0);
    service.connectDevice('trainer');
    // Stands for the radio dropping the sensor by itself. The model forgets the device, but
    // `lastActiveTrainer` still holds it, now disconnected, and the time offset stays at 2 instead
    // of falling back to 0.
    radio.onRemovedDevice?.(sensor);
    expect([model.getDevice('trainer'), model.hasTrainerDeviceConnected]).toEqual([undefined, false]);
    expect([model.lastActiveTrainer?.state, model.trainerTimeOffset]).toEqual([DeviceState.Disconnected, 2]);
  });
});

test('the model tells what the connected devices offer together, and whether all are calibrated', async () => {
  const { radio, service, model } = await setUp();
  const offers = () => [
    model.hasSpeedCadenceDeviceConnected,
    model.hasCadenceDeviceConnected,
    model.allDevicesCalibrated,
  ];
  // With no device connected there is nothing left to calibrate, so the last value is true.
  expect(offers()).toEqual([false, false, true]);
  radio.add('wheel', { sensorType: SensorType.SpeedCadence, supportsSpeed: true, supportsCadence: true });
  await pass();
  service.connectDevice('wheel');
  expect(offers()).toEqual([true, true, true]);
  // Using the device for heart rate only takes its cadence away, but its speed still counts.
  model.getDevice('wheel')!.useHeartRateOnlyChanged(true);
  expect(offers()).toEqual([true, false, true]);

  radio.add('meter', { ...POWER_METER, supportsZeroCalibration: true });
  await pass();
  service.connectDevice('meter');
  // The wheel still gives no cadence here, so the second value comes from the meter. The meter can
  // be zeroed and has not been yet, which makes the last value false.
  expect(offers()).toEqual([true, true, false]);
  model.getDevice('meter')!.updateLastCalibration(812, utcNow());
  expect(model.allDevicesCalibrated).toBe(true);
  // Moves the clock on by 4 × 3,600,000 ms, which is four hours. A calibration that old no longer
  // counts.
  vi.setSystemTime(Date.now() + 4 * 3_600_000);
  expect(model.allDevicesCalibrated).toBe(false);
});

test.each<[string, Partial<SensorTraits>, typeof CalibrationModel | null]>([
  ['nothing', {}, null],
  ['a manual zero', { supportsZeroCalibration: true }, CalibrationModel],
  ['a spindown', { supportsSpindownCalibration: true }, SpindownCalibrationModel],
  ['both', { supportsZeroCalibration: true, supportsSpindownCalibration: true }, SpindownCalibrationModel],
])('a device that tells late that it offers %s has a calibration for that', async (_, traits, Kind) => {
  const { radio, model } = await setUp();
  radio.add('device', TRAINER);
  await pass();
  const device = model.getDevice('device')!;
  expect(device.calibration).toBeNull();
  // The traits change after the device was created and its calibration was read as null, so the
  // calibration must follow the behaviour and not be fixed at creation.
  runInAction(() => Object.assign(device.compositeDevice.bleBehavior!, traits));
  const { calibration } = device;
  // Comparing constructors asks for the exact class, which `instanceof` would not do if one model
  // extended the other. With both traits the spindown wins.
  expect(calibration?.constructor ?? null).toBe(Kind);
  // A second read must give the same object, or the state of a running calibration would be lost
  // between reads.
  expect(device.calibration).toBe(calibration);
});

describe('a Bluetooth device with several behaviours', () => {
  const base = { init() {}, dispose() {} };

  // Builds a composite from one stub factory per behaviour. An 'undecided' one creates nothing and
  // keeps saying that it needs more information.
  async function compose(advertisingDataCount: number, ...behaviors: (BLEBehavior | 'undecided')[]) {
    const { container } = await setUp();
    const factories = behaviors.map((behavior) => ({
      needsMoreInfo: () => behavior === 'undecided',
      create: () => (behavior === 'undecided' ? null : behavior),
    }));
    const side = new ScriptedSensor('id', {});
    runInAction(() => Object.assign(side, { advertisingDataCount }));
    const factory = new CreateFromBLECompositeDeviceFactory(factories, container.get(LoggerFactory), new DateClock());
    return factory.createFromBLEDevice(side);
  }

  test.each([
    [10, 1],
    [11, 2],
  ])('after %i advertisements an undecided factory leaves it %i of them', async (count, expected) => {
    // At 10 advertisements only one of the two `base` behaviours is in use; at 11 the undecided
    // factory no longer holds the other back.
    expect((await compose(count, base, 'undecided', base))?.bleBehaviors).toHaveLength(expected);
  });

  test('the first that has a reading gives it, and each that knows a mode gets its command, whatever the others do', async () => {
    const [failing, resisting] = [vi.fn().mockRejectedValue(new Error('refused')), vi.fn()];
    const composite = await compose(
      1,
      { ...base, power: 100, supportedTrainerModes: [TrainerMode.Erg], setTrainerMode: failing },
      {
        ...base,
        power: 200,
        cadence: 90,
        supportedTrainerModes: [TrainerMode.Resistance, TrainerMode.Erg],
        setTrainerMode: resisting,
      },
    );
    // Erg is known to both behaviours, Resistance only to the second and Standard to neither,
    // which gives 1 and 2 calls. The calls are counted without waiting, so the rejection of the
    // first must not delay or stop the second.
    composite!.setTrainerMode({ mode: TrainerMode.Erg, targetWatts: 150 });
    composite!.setTrainerMode({ mode: TrainerMode.Resistance, scale: 0.5 });
    composite!.setTrainerMode({ mode: TrainerMode.Standard, level: 3 });
    // Both have a power, so the first one's 100 is taken; only the second has a cadence, so 90
    // comes from there.
    expect([composite!.power, composite!.cadence]).toEqual([100, 90]);
    expect([failing.mock.calls.length, resisting.mock.calls.length]).toEqual([1, 2]);
  });
});

describe('simulated devices', () => {
  test('a trainer follows the ERG target as well as its rider can', async () => {
    const { container, trainerModes } = await setUp();
    const classification = WorkoutRecordMlClassificationType.Fail;
    const { device } = await connectSimulated(container, SensorType.None, { classification });
    trainerModes.setWorkoutTrainerModeToErg(200);
    await pass(1000);
    // The rider is set to fail the workout and therefore reaches 160 of the 200 watts asked for.
    expect(device).toMatchObject({ power: 160, cadence: 65, speed: 30, heartRate: null, signalStrengthAsBars: 5 });
    expect(device.name).toMatch(/^Sim 0[0-9A-Z]{3}$/);
  });

  test('one that is switched off is gone at once, even while connecting, and reconnects when switched on', async () => {
    const { container, manager, model } = await setUp();
    const { device } = await connectSimulated(container, SensorType.HeartRate);
    await manager.turnOffDevice(device.id);
    expect([device.state, device.heartRate]).toEqual([DeviceState.Disconnected, null]);

    await manager.turnOnDevice(device.id);
    await pass(500);
    expect(device.state).toBe(DeviceState.Connecting);
    await manager.turnOffDevice(device.id);
    // A reading is there one second after switching on, as the end of this test shows, so within
    // five seconds a connection attempt that had survived the switch-off would have come through.
    await pass(5000);
    expect([device.state, model.isDeviceDiscovered(device.id)]).toEqual([DeviceState.Disconnected, false]);

    await manager.turnOnDevice(device.id);
    await pass(1000);
    expect(device.heartRate).toBe(85);
  });

  test('a zero calibration answers after two seconds, unless it is cancelled', async () => {
    const { container } = await setUp();
    const { device } = await connectSimulated(container, SensorType.Power, { zeroCalibrationReportSuccess: false });
    // The request resolves before the answer is there; the answer needs two more seconds of faked
    // time.
    await device.requestCalibration();
    await device.cancelCalibration();
    await pass(2000);
    // Had the cancelled request still been running, its failure would have arrived by now.
    expect(device.zeroCalibrationResult).toBeNull();
    await device.requestCalibration();
    await pass(2000);
    expect(device.zeroCalibrationResult).toMatchObject({ successful: false, data: { offset: -100 } });
  });
});
