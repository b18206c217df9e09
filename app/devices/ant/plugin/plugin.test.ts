/*
 * Runs the whole path from the device service down to the plug-in modules, with a scripted plug-in
 * in place of Android's services. Each test makes the plug-in find sensors, connects them and
 * sends events, then checks both the calls that reached the modules and the values that the device
 * shows. The recorded calls are strings such as 'speed.close(2)', and many checks depend on their
 * order. Each test calls setUp for a plug-in and container of its own.
 */
import { SensorType, TrainerMode } from '@app/core/enumerations';
import { Devices } from '@app/devices/Devices';
import { LowLevelDeviceState } from '@app/devices/model/deviceStates';
import { ScriptedPlugin } from '@testing/ant/ScriptedPlugin';
import { pass, ridersForFile } from '@testing/controlledRides';
import { configure } from 'mobx';
import { expect, test, vi } from 'vitest';
import { bindAntPlugin } from './AndroidANTConnector';
import {
  AntPlusBikePowerPcc_CalibrationId as CalibrationId,
  ANTPlusDeviceType as Type,
  BatteryStatus,
  RequestStatus,
} from './pluginCodes';

vi.setConfig({ testTimeout: 60_000 });
// Makes MobX complain about state that is changed outside an action, also where nothing observes
// it.
configure({ enforceActions: 'always' });

const { mount } = ridersForFile();

async function setUp() {
  const plugin = new ScriptedPlugin();
  const { container } = await mount({ configure: (root) => bindAntPlugin(root, plugin.modules, plugin.checker) });
  const { service, model } = container.get(Devices);
  await service.startANT();
  await pass(0);

  // Several types for one number make one device with several profiles. The search must report
  // them before connecting, since the profiles decide which module is opened.
  async function connect(number: number, ...types: Type[]) {
    for (const type of types) {
      plugin.find(number, type);
      await pass(1);
    }
    const device = service.findDeviceByNativeID(String(number))!;
    // Drops the calls made while searching, so that the first entry afterwards is the first call
    // that connecting makes.
    plugin.calls.length = 0;
    await device.connect();
    await pass(0);
    return device;
  }
  const callsOf = (module: string) => plugin.calls.filter((call) => call.startsWith(module));
  return { plugin, ...plugin.modules, service, model, connect, callsOf };
}

test('a combined sensor is opened speed first, and reads both', async () => {
  const { connect, callsOf, plugin, AntPlusBikeCadencePcc, AntPlusBikeSpeedDistancePcc } = await setUp();
  const device = await connect(1, Type.BikeSpdCad);
  // The true marks the sensor as combined. Cadence must not come first, because it waits for the
  // speed side.
  expect(plugin.calls[0]).toBe('speed.requestAccess(1, 1, true)');
  const details = (module: string) =>
    ['battery', 'manufacturer', 'rssi', 'version'].map((name) => `${module}.${name}(1)`);
  // The slice skips the access request checked above. 2.096 is the wheel circumference in metres.
  expect(callsOf('speed').slice(1)).toEqual(['speed.readings(1, 2.096)', ...details('speed')]);
  expect(callsOf('cadence')).toEqual([
    'cadence.requestAccess(1, 1, true)',
    'cadence.readings(1)',
    ...details('cadence'),
  ]);

  AntPlusBikeSpeedDistancePcc.report('1', 'EVENT_CALCULATED_SPEED', { calculatedSpeed: 10 });
  AntPlusBikeCadencePcc.report('1', 'EVENT_CALCULATED_CADENCE', { calculatedCadence: 88 });
  AntPlusBikeCadencePcc.report('1', 'EVENT_BATTERY_STATUS', { batteryStatus: BatteryStatus.Critical });
  // 10 metres per second shows as 36 kilometres per hour, and Critical as a level of 0.1.
  expect(device).toMatchObject({ name: 'Speed/Cadence', isConnected: true, speed: 36, cadence: 88, batteryLevel: 0.1 });
});

test('a combined sensor whose cadence side is refused is closed entirely', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { connect, plugin } = await setUp();
  // Speed opens and cadence is refused, which leaves the half-open sensor that the router has to
  // close on both sides.
  plugin.refusedProfiles.add(Type.BikeCadence);
  const device = await connect(2, Type.BikeSpdCad);
  expect(device.state).toBe(LowLevelDeviceState.Disconnected);
  expect(plugin.calls).toEqual(expect.arrayContaining(['speed.close(2)', 'cadence.close(2)']));
});

test('a trainer is opened as a trainer only, takes targets and spins down', async () => {
  const {
    connect,
    plugin,
    AntPlusFitnessEquipmentPcc: { report },
  } = await setUp();
  // Found under two types, yet no power call may appear below: FitnessEquipment takes precedence.
  const device = await connect(3, Type.BikePower, Type.FitnessEquipment);
  // The target of 50 is part of connecting. The test has not set a mode yet.
  expect(plugin.calls).toEqual(['trainer.requestAccess(3, 3)', 'trainer.all(3)', 'trainer.targetPower(3, 50)']);
  report('3', 'EVENT_NEW_MANUFACTURER_IDENTIFICATION', { manufacturerId: 32, modelNumber: 1, hardwareRevision: 2 });
  report('3', 'EVENT_GENERAL_FITNESS_EQUIPMENT_DATA', { instantaneousSpeed: 5 });
  report('3', 'EVENT_RAW_TRAINER_DATA', { instantaneousCadence: -1 });
  report('3', 'EVENT_CALCULATED_TRAINER_POWER', { calculatedPower: 4200 });
  // 5 metres per second is 18 kilometres per hour. NativeANTDevice stores the -1 and the 4200 as
  // they come, so the null and the 0 are made in the layer above it.
  expect(device).toMatchObject({ sensorType: SensorType.Trainer, speed: 18, cadence: null, power: 0 });

  device.setTrainerMode({ mode: TrainerMode.Erg, targetWatts: 250 });
  device.setTrainerMode({ mode: TrainerMode.Resistance, scale: 0.35 });
  await device.requestCalibration();
  // 0.35 arrives as 35, and the calibration of a trainer is a spindown.
  expect(plugin.calls.slice(-3)).toEqual([
    'trainer.targetPower(3, 250)',
    'trainer.resistance(3, 35)',
    'trainer.calibrate(3)',
  ]);
  report('3', 'EVENT_SPINDOWN_CALIBRATION_REQUEST_FINISHED', { requestStatus: RequestStatus.SUCCESS });
  report('3', 'EVENT_SPINDOWN_CALIBRATION_NEW_CALIBRATION_IN_PROGRESS', { targetSpeed: 10 });
  // The target speed of 10 is converted as well, to 36.
  expect(device).toMatchObject({ isCalibrationReady: true, spindownCalibrationReadySpeed: 36 });
  for (const successful of [true, false]) {
    // The zero offset succeeds in both rounds, so the result has to follow the spindown flag
    // alone.
    const response = { spinDownCalibrationSuccess: successful, zeroOffsetCalibrationSuccess: true, spinDownTime: 9 };
    report('3', 'EVENT_SPINDOWN_CALIBRATION_NEW_CALIBRATION_RESPONSE', response);
    expect(device).toMatchObject({ isCalibrating: false, spindownCalibrationResult: { successful } });
  }
});

test('a power meter gains speed, and its calibration succeeds, fails or is refused', async () => {
  const {
    connect,
    plugin,
    AntPlusBikePowerPcc: { report },
  } = await setUp();
  const device = await connect(4, Type.BikePower);
  // A power meter is subscribed with a single call, which carries the circumference for its wheel
  // speed.
  expect(plugin.calls).toEqual(['power.requestAccess(4, 4)', 'power.all(4, 2.096)']);
  report('4', 'EVENT_CALCULATED_POWER', { calculatedPower: 212 });
  // Stays 30, since this event is not converted. It also turns supportsSpeed on.
  report('4', 'EVENT_CALCULATED_WHEEL_SPEED', { calculatedWheelSpeed: 30 });
  expect(device).toMatchObject({ power: 212, speed: 30, supportsSpeed: true });

  // Each message carries both 11 and 500, so the expected offset shows which field was used for
  // which id. A failure gives 0.
  for (const [calibrationId, successful, offset] of [
    [CalibrationId.GENERAL_CALIBRATION_SUCCESS, true, 11],
    [CalibrationId.CTF_ZERO_OFFSET, true, 500],
    [CalibrationId.GENERAL_CALIBRATION_FAIL, false, 0],
  ] as const) {
    await device.requestCalibration();
    report('4', 'EVENT_MANUAL_CALIBRATION_NEW_CALIBRATION_MESSAGE', {
      calibrationId,
      calibrationData: 11,
      ctfOffset: 500,
    });
    expect(device).toMatchObject({ isCalibrating: false, zeroCalibrationResult: { successful, data: { offset } } });
  }
  await device.requestCalibration();
  // Here the request itself fails and no calibration message follows, yet the calibration must
  // end.
  report('4', 'EVENT_MANUAL_CALIBRATION_REQUEST_FINISHED', { requestStatus: RequestStatus.FAIL_OTHER });
  expect(device.isCalibrating).toBe(false);
});

test('a silent sensor is lost, and the search is repeated only where it tells no signal strength', async () => {
  const { plugin, service, model, callsOf } = await setUp();
  const resultId = plugin.find(5, Type.HeartRate);
  await pass(15);
  expect(model.isDeviceDiscovered('5')).toBe(false);
  // The signal strength is tied to the sensor by the id of its search result, not by its device
  // number.
  plugin.reportSearch('RSSI_UPDATE', { resultId, rssi: -60 });
  await pass(0);
  expect(model.discoveredDevices).toMatchObject([{ id: '5', signalStrength: -60 }]);

  plugin.calls.length = 0;
  service.ant.setDoLostDeviceDetection(true);
  await pass(5);
  plugin.reportSearch('SEARCH_STARTED', true);
  await pass(10);
  // One stop and one start are expected over both waits together.
  expect(callsOf('search')).toEqual(['search.stop()', 'search.start()']);
});

test('pruning keeps the connected devices, and suspending closes them', async () => {
  const { plugin, service, model, connect, callsOf, AntPlusHeartRatePcc } = await setUp();
  const strap = await connect(6, Type.HeartRate);
  // Found but never connected, so this is the device that pruning has to remove and close.
  plugin.find(7, Type.BikeSpd);
  await service.ant.removeDisconnectedLikeDevices();
  await pass(0);
  AntPlusHeartRatePcc.report('6', 'EVENT_HEARTRATE_DATA', { computedHeartRate: 150 });
  // The strap still takes a reading after the pruning, which shows that its link was left alone.
  expect([model.discoveredDevices.length, strap.heartRate, callsOf('speed')]).toEqual([1, 150, ['speed.close(7)']]);
  await service.suspend();
  // The search has to stop before the connected device is closed.
  expect(plugin.calls.slice(-2)).toEqual(['search.stop()', 'heart.close(6)']);
});
