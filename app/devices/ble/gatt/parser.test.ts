/*
 * Feeds frames of bytes, mostly written as hex, to a BaseBleCharacteristic and compares the value
 * it makes of them with what the definitions promise. Every test that parses goes through
 * listenTo, which creates a characteristic with a clock of its own, so frames given to one
 * receiver share a history and those of two receivers do not. The tables cover single frames,
 * whole and cut short; the tests of revolutions depend on the order of frames and the time between
 * them. The last test sends noise through every definition.
 */
import { noisyFrames } from '@testing/bluetooth/noise';
import { describe, expect, test } from 'vitest';
import { BaseBleCharacteristic } from './BaseBleCharacteristic';
import { fromHexString, stringToUtf8Base64 } from './bytes';
import { CharacteristicMap, Characteristics } from './characteristics';

const PROPERTIES = {
  isIndicatable: false,
  isNotifiable: true,
  isReadable: false,
  isWritableWithResponse: false,
  isWritableWithoutResponse: false,
};

/** The returned function delivers a value so many seconds after the last, and gives what it was parsed into. */
function listenTo({ uuid }: { uuid: string }) {
  // Milliseconds, moved only by the returned function. The first value therefore arrives at 1000
  // by default, which is the timestamp expected of the battery level.
  let now = 0;
  const characteristic = new BaseBleCharacteristic(uuid, 'service', PROPERTIES, { now: () => now });
  return (bytes: string | Uint8Array, seconds = 1) => {
    now += seconds * 1000;
    characteristic.onNewValue(typeof bytes === 'string' ? fromHexString(bytes) : bytes);
    return characteristic.value;
  };
}

// The text needs characters of two and of three bytes: an encoder that takes one byte for each
// character would pass with plain ASCII.
test('a text is written as the Base64 of its UTF-8 bytes', () => {
  expect(stringToUtf8Base64('Zoë 骑')).toBe('Wm/DqyDpqpE=');
});

type Name = keyof typeof Characteristics;

test.each<[Name, string, unknown]>([
  ['FirmwareRevisionString', '34 2E 31', '4.1'],
  ['SystemId', '10 21', Uint8Array.of(0x10, 0x21)],
])('%s %s is no value object', (name, bytes, value) => {
  expect(listenTo(Characteristics[name])(bytes)).toEqual(value);
});

// Only the listed properties are compared. In the simulation frame 12 is op code 18, then 1000 /
// 1000 = 1, 300 / 100 = 3, 33 / 10000 = 0.0033 and 51 / 100 = 0.51.
test.each<[Name, string, object]>([
  ['BatteryLevel', '55', { batteryLevel: { level: 85 }, _rawFormatted: '55', timestamp: 1000 }],
  ['HeartRateMeasurement', '10 8C 00 04', { value: 140 }],
  ['HeartRateMeasurement', '01 04 01', { value: 260 }],
  ['CyclingPowerMeasurement', '00 00 F6 FF', { instantaneousPower: -10 }],
  ['CyclingPowerMeasurement', '2F 00 FA 00 64 10 27 05 00 00 04', { crank: { revolutions: 5, eventTime: 1024 } }],
  ['FitnessMachineIndoorBikeData', '41 03 FA 00 01 02 03 04 05 8C', { instantaneousPower: 250, heartRate: 140 }],
  [
    'FitnessMachineIndoorBikeData',
    '7E 00 01 00 02 00 B4 00 04 00 05 00 00 06 00 FA 00',
    { instantaneousSpeed: 1, instantaneousCadence: 180, instantaneousPower: 250 },
  ],
  [
    'FitnessMachineFeature',
    '00 40 00 00 08 00 00 00',
    { powerMeasurementSupported: true, powerTargetSettingSupported: true, cadenceSupported: false },
  ],
  ['FitnessMachineStatus', 'FF', { key: 255, controlPermissionLost: 0 }],
  ['FitnessMachineStatus', '05 E8 03', { targetSpeedChanged: 10 }],
  ['FitnessMachineStatus', '06 FF FF', { targetInclineChanged: -0.1 }],
  ['FitnessMachineStatus', '02 07', { stoppedOrPausedByUser: undefined }],
  [
    'FitnessMachineStatus',
    '12 E8 03 2C 01 21 33',
    { indoorBikeSimulationParametersChanged: { windSpeed: 1, grade: 3, crr: 0.0033, cw: 0.51 } },
  ],
])('%s %s is parsed', (name, bytes, value) => {
  expect(listenTo(Characteristics[name])(bytes)).toMatchObject(value);
});

// A field that is flagged as missing or cut short must leave no property at all, not even an
// undefined one. The first frame has two bytes to spare, but its bit 0 says that they are no
// speed.
test.each<[Name, string, string]>([
  ['FitnessMachineIndoorBikeData', '01 00 EA 0B', 'instantaneousSpeed'],
  ['FitnessMachineIndoorBikeData', '41 00 FA', 'instantaneousPower'],
  // The one byte that is left belongs to the power, and must not pass for the heart rate.
  ['FitnessMachineIndoorBikeData', '41 02 FA', 'heartRate'],
  ['CyclingPowerMeasurement', '00 00', 'instantaneousPower'],
  ['CscMeasurement', '02 05 00 00', 'crankRpm'],
  ['HeartRateMeasurement', '01 8C', 'value'],
  ['FitnessMachineStatus', '08', 'targetPowerChanged'],
  ['FitnessMachineControlPoint', '80 00', 'response'],
])('%s %s has no %s', (name, bytes, prop) => {
  expect(listenTo(Characteristics[name])(bytes)).not.toHaveProperty(prop);
});

// A rate is the revolutions between two measurements times 60, divided by the seconds between
// their event times. Over the wrap, FFFF to 0002 is 3 revolutions and FE00 to 0600 is 2048 ticks,
// or 2 seconds: 90. The same 4 wheel turns in 1024 ticks give 240 at 1024 ticks a second and 480
// at 2048. A wheel counter that falls counts as a restart, not as a wrap.
describe('revolutions per minute', () => {
  test.each<[string, Name, string[], object]>([
    ['need a second measurement', 'CscMeasurement', ['02 05 00 00 04'], { crankRpm: undefined }],
    [
      'survive the wrap of crank counter and clock',
      'CscMeasurement',
      ['02 FF FF 00 FE', '02 02 00 00 06'],
      { crankRpm: 90 },
    ],
    [
      'count 1024 wheel ticks a second',
      'CscMeasurement',
      ['01 0A 00 00 00 00 00', '01 0E 00 00 00 00 04'],
      { wheelRpm: 240 },
    ],
    [
      'count 2048 in a power measurement',
      'CyclingPowerMeasurement',
      ['10 00 00 00 0A 00 00 00 00 00', '10 00 00 00 0E 00 00 00 00 04'],
      { wheelRpm: 480 },
    ],
    [
      'start afresh when the wheel counter falls',
      'CscMeasurement',
      ['01 10 27 00 00 00 00', '01 00 00 00 00 00 04'],
      { wheelRpm: undefined },
    ],
    [
      'remember the crank over a value without it',
      'CscMeasurement',
      ['02 05 00 00 04', '01 0A 00 00 00 00 00', '02 08 00 00 0C'],
      { crankRpm: 90 },
    ],
  ])('%s', (_, name, values, last) => {
    const receive = listenTo(Characteristics[name]);
    // All frames are delivered in order, a second apart, and only the last value is checked.
    expect(values.map((bytes) => receive(bytes)).at(-1)).toMatchObject(last);
  });

  test('are held for two seconds without a revolution, then 0, and a long stop does not end in a spike', () => {
    const receive = listenTo(Characteristics.CscMeasurement);
    receive('02 05 00 00 04');
    const held = [1, 1, 1, 1].map((seconds) => receive('02 06 00 00 08', seconds));
    expect(held).toMatchObject([{ crankRpm: 60 }, { crankRpm: 60 }, { crankRpm: 60 }, { crankRpm: 0 }]);
    // The sensor's clock wraps every 64 seconds. This event comes 64.25 seconds after the last one
    // but shows only 256 ticks, a quarter of a second, which would make 240 a minute if the time
    // of arrival were ignored.
    expect(receive('02 07 00 00 09', 61.25)).toMatchObject({ crankRpm: 0 });
    expect(receive('02 08 00 00 0D')).toMatchObject({ crankRpm: 60 });
  });

  // The event time stays at 0800 while the count rises from 6 to 9. The rate of the first step is
  // held for two more seconds; after that 0 would be wrong, because the crank does turn.
  test('are unknown, and not 0, once the clock of a sensor that still counts has stopped', () => {
    const receive = listenTo(Characteristics.CscMeasurement);
    receive('02 05 00 00 04');
    const rates = ['06', '07', '08', '09'].map((count) => receive(`02 ${count} 00 00 08`));
    expect(rates).toMatchObject([{ crankRpm: 60 }, { crankRpm: 60 }, { crankRpm: 60 }, { crankRpm: undefined }]);
  });
});

test('no frame makes a definition throw or give a number that is not finite', () => {
  for (const entry of CharacteristicMap.values()) {
    // One receiver takes all frames of a definition, so rates worked out between two noisy frames
    // are tested as well.
    const receive = listenTo(entry);
    for (const frame of noisyFrames([], entry.fields ? 2000 : 50)) {
      // The replacer visits every nested value. The check has to be made there, as JSON itself
      // writes NaN and Infinity as null without complaint. The raw bytes are left out.
      JSON.stringify(receive(frame), (key, value: unknown) => {
        if (typeof value === 'number' && !Number.isFinite(value)) throw new Error(`${entry.name}: ${key} is ${value}`);
        return key === '_raw' ? null : value;
      });
    }
  }
});
