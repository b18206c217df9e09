/*
 * Tests device naming, the cache of ANT+ ids and the search for catalogue rows, with stored rows
 * and a scripted radio. setUp opens the application, stores the rows and switches to fake timers,
 * after which a timer fires only when pass moves the clock. antMeter builds an ANT+ power meter
 * whose ids a test can change later.
 */
import { SensorType } from '@app/core/enumerations';
import { loggerTo } from '@app/core/logging/TaggedLogger';
import { antManufacturerTable, deviceDetailTable } from '@app/data/tables/deviceTables';
import { POWER_METER, ScriptedRadio } from '@testing/devices';
import { openDeviceAlone } from '@testing/storedRows';
import { observable, runInAction } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { Devices } from '../Devices';
import { CompositeDevice } from '../model/CompositeDevice';
import { Device } from '../model/Device';
import { LowLevelDeviceState } from '../model/deviceStates';
import type { ANTDevice } from '../model/sides';
import { DeviceDetailService } from './DeviceDetailService';
import { DeviceFriendlyNames } from './DeviceFriendlyNames';

afterEach(() => void vi.useRealTimers());
/**
 * Even 0 milliseconds has a use: the asynchronous advance lets callbacks of pending promises run.
 */
const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

async function setUp() {
  const radio = new ScriptedRadio();
  const application = await openDeviceAlone({}, { configure: radio.install });
  // withHelp passes over rows without best practices, so these rows carry an id for them.
  const row = { sensorType: SensorType.Power, bestPracticesId: 1 };
  await application.store(antManufacturerTable, { id: 7, name: 'Maker' });
  await application.store(
    deviceDetailTable,
    { ...row, id: 1, name: 'Part', supportsBluetooth: true, advertisingData: 'crank' },
    { ...row, id: 2, name: 'Exact', supportsBluetooth: true, advertisingData: ' Crank 2' },
    { ...row, id: 3, name: 'Pedal', supportsAnt: true, antManufacturerId: 7, antModelId: 70 },
    { ...row, id: 4, name: 'Generic' },
  );
  vi.useFakeTimers();
  const { container } = application;
  const { model, service } = container.get(Devices);
  // Gives the names that the callback has received so far: an empty array while the lookup waits,
  // and two entries if it was called twice.
  const detailOf = async (device: Device, wait = 0) => {
    const callback = vi.fn();
    container.get(DeviceDetailService).getDeviceDetails(device, (detail) => callback(detail?.name));
    await pass(wait);
    return callback.mock.calls.flat();
  };
  return { ...application, radio, model, service, detailOf, names: container.get(DeviceFriendlyNames) };
}

function antMeter() {
  // Observable, so that tell sets off the reactions under test; Object.assign below returns this
  // same object as the side. The tests count on an id of 0 being read as not yet told.
  const identity = observable({ manufacturerId: 0, modelNumber: 0 });
  const link = { connectionState: LowLevelDeviceState.Disconnected, isLost: false, connect() {}, disconnect() {} };
  const side: ANTDevice = Object.assign(identity, link, {
    deviceNumber: 4711,
    displayName: 'Power 4711',
    productInfoTimeout: 5000,
    sensorType: SensorType.Power,
    isFecDevice: false,
    supportsPower: true,
    supportsCadence: true,
    supportsSpeed: false,
    supportsHeartRate: false,
    reportCount: 0,
    setUserConfigurationStore() {},
    setCalibrationEventListener() {},
    async requestZeroCalibration() {},
    async requestSpindownCalibration() {},
    async cancelSpindownCalibration() {},
  });
  const composite = new CompositeDevice(loggerTo(() => {}));
  composite.setANT(side, { ...POWER_METER, init() {}, dispose() {} });
  return { device: new Device(composite), tell: (ids: object) => runInAction(() => Object.assign(identity, ids)) };
}

test("devices of one name are numbered, and the rider's own name outlasts a purge", async () => {
  const { radio, model, service, names } = await setUp();
  const shown = () => model.discoveredDevices.map(({ name }) => name);
  for (const id of ['a', 'b', 'c']) radio.add(id, POWER_METER, 'Crank');
  radio.add('d', POWER_METER, "x'\n--");
  await pass();
  expect(shown()).toEqual(['Crank', 'Crank #2', 'Crank #3', "x' --"]);

  // The first name is stored trimmed, as "Left". The second is blank and brings back "Crank"
  // without a number, although device a shows that name too.
  await names.setUserSpecifiedDeviceName(model.getDevice('b')!, '  Left ');
  await names.setUserSpecifiedDeviceName(model.getDevice('c')!, '  ');
  // Found anew after this, the devices report the same names again. These equal the stored
  // deviceName, so the stored rows stand.
  await service.suspend();
  await service.resume();
  await pass();
  expect(shown()).toEqual(['Crank', 'Left', 'Crank', "x' --"]);
});

test('a device whose name cannot be looked up is listed under the name that it reports', async () => {
  const { radio, model, disk } = await setUp();
  // With its table gone, a request for a stored name fails.
  await disk.database.executeSql('DROP TABLE DeviceName');
  radio.add('a', POWER_METER, 'Crank');
  await pass(60_000);
  expect(model.discoveredDevices.map(({ name }) => name)).toEqual(['Crank']);
});

test('an ANT+ device is named better as it tells more, and is known at once the next time', async () => {
  const { model } = await setUp();
  const { device, tell } = antMeter();
  await model.deviceDiscovered(device);
  const nameAfter = async (ids: object) => (tell(ids), await pass(), device.name);
  expect(await nameAfter({})).toBe('Power 4711');
  expect(await nameAfter({ manufacturerId: 7 })).toBe('Maker Power 4711');
  expect(await nameAfter({ modelNumber: 70 })).toBe('Pedal');

  model.removeDevices('all');
  // This device has the same number but has told no ids, so they come from the cache. Its name
  // comes from the stored row, whose priority is above that of a reported name.
  const again = antMeter().device;
  await model.deviceDiscovered(again);
  await pass();
  expect(again).toMatchObject({ name: 'Pedal', antManufacturerId: 7, antModelId: 70 });
});

// The first name equals " Crank 2" once both are trimmed and in lower case, the second contains
// "crank" but not "crank 2", and the third contains neither.
test.each([
  ['CRANK 2  ', 'Exact'],
  ['My Crank 3', 'Part'],
  ['%', 'Generic'],
])('the Bluetooth name "%s" matches the row %s', async (advertised, expected) => {
  const { radio, model, detailOf } = await setUp();
  radio.add('a', POWER_METER, advertised);
  await pass();
  // Waiting beyond the three-second limit shows that the timer brings no second answer.
  expect(await detailOf(model.getDevice('a')!, 5000)).toEqual([expected]);
});

test('an ANT+ device has three seconds to tell its identity before it gets the generic row', async () => {
  const { detailOf } = await setUp();
  expect(await detailOf(antMeter().device, 2999)).toEqual([]);
  expect(await detailOf(antMeter().device, 3000)).toEqual(['Generic']);
  const { device, tell } = antMeter();
  // This timer is fake too and fires inside detailOf, 1000 ms into the wait and so before the
  // limit.
  setTimeout(() => tell({ manufacturerId: 7, modelNumber: 70 }), 1000);
  expect(await detailOf(device, 5000)).toEqual(['Pedal']);
});
