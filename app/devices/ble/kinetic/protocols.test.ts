import { expect, test } from 'vitest';
import { fromHexString } from '../gatt/bytes';
import {
  obfuscateData,
  processSmartControlConfig,
  processSmartControlPower,
  setERGMode,
  setResistanceMode,
  SmartControlMode,
  SmartControlSpindownState,
} from './smartControlProtocol';
import {
  CadenceHistory,
  processZeZidoPower,
  ZeZidoCommandResult,
  ZeZidoSensorState,
  ZeZidoSpindownResult,
} from './zeZidoProtocol';

const SYSTEM_ID = fromHexString('10 21 32 43 54 65');
const PACKET = fromHexString('40 65 0A 13 0A 07 36 16 19 14 F5 1A 14 3E 8E 4A 6B 17 22 0F');
const adjusted = (rawCadence: number) => 0.8652 * rawCadence + 5.2617;

// A new history holds zeros for its two older samples, so the first cadence comes out as (2 *
// adjusted(90) + 0 + 0) / 4, half of the adjusted value. With the shared history the figure would
// depend on earlier calls.
test("a ZeZido's packet is unscrambled, unless it or the System ID has the wrong length", () => {
  expect(processZeZidoPower(PACKET, SYSTEM_ID, new CadenceHistory())).toMatchObject({
    state: ZeZidoSensorState.Normal,
    commandResult: ZeZidoCommandResult.None,
    coasting: false,
    proFlywheel: false,
    lastSpindownResultTime: expect.closeTo(1.75),
    speedKPH: expect.closeTo(24.97),
    cadenceRPM: adjusted(90) / 2,
    spindownTime: 1.75,
    calibrationResult: ZeZidoSpindownResult.Success,
  });
  expect(processZeZidoPower(PACKET.subarray(1), SYSTEM_ID)).toBeNull();
  expect(processZeZidoPower(PACKET, SYSTEM_ID.subarray(1))).toBeNull();
});

// The low four bits carry the result: 1, 10 and 15 are known, while 7 is not and becomes None. The
// high half stays 4, so the packet is still unscrambled by the same row.
test.each([
  [0x41, ZeZidoCommandResult.Success],
  [0x4a, ZeZidoCommandResult.CalibrationResult],
  [0x4f, ZeZidoCommandResult.UnknownError],
  [0x47, ZeZidoCommandResult.None],
])('a ZeZido that answers a command with %i reports the result %i', (first, commandResult) => {
  expect(processZeZidoPower(PACKET.with(0, first), SYSTEM_ID)).toMatchObject({ commandResult });
});

test("a ZeZido's cadence drops to 0 at once, and after a pause is still averaged with the older samples", () => {
  const history = new CadenceHistory();
  for (const [second, cadence] of [60, 70, 80].entries()) history.adjustCadence(cadence, second);
  expect(history.adjustCadence(0, 3)).toBe(0);
  expect(history.adjustCadence(100, 4.5)).toBeCloseTo(adjusted((2 * 100 + 70 + 60) / 4));
  expect(history.adjustCadence(90, 5.5)).toBeCloseTo(adjusted((2 * 90 + 100 + 60) / 4));
});

test.each([
  [setERGMode(-5), [0, 0, 0, 0, 0]],
  [setERGMode(300), [0, 0, 1, 44, 0]],
  [setERGMode(70_000), [0, 0, 255, 255, 0]],
  [setResistanceMode(1.2), [0, 2, 255, 255, 0]],
  [setResistanceMode(-0.1), [0, 2, 0, 0, 0]],
])('a Smart Control command stays within its range (%#)', (command, plain) => {
  expect([...obfuscateData(command, 'decode')]).toEqual(plain);
});

// 200 ticks (00 C8) give 6107.256 / 200 = 30.54 km/h, while 0 and FFFF count as standing still.
// The packet has 14 bytes, fewer than the 18 from which the speed has a field of its own.
test.each([
  ['00 C8', 30.54],
  ['00 00', 0],
  ['FF FF', 0],
])('an older Smart Control that counts %s ticks runs at %d km/h', (ticks, speed) => {
  const packet = obfuscateData(fromHexString(`00 0000 012C ${ticks} 0000000000 5A 7F`), 'encode');
  expect(processSmartControlPower(packet)).toMatchObject({
    power: 300,
    cadenceRPM: 90,
    speedKPH: expect.closeTo(speed),
  });
});

test('a Smart Control tells its mode and the resistance that it aims for', () => {
  const packet = obfuscateData(fromHexString('02 8000 012C 00C8 0000000000 5A 7F'), 'encode');
  const { SMART_CONTROL_MODE_BRAKE: mode } = SmartControlMode;
  expect(processSmartControlPower(packet)).toMatchObject({ mode, targetResistance: 0x8000 });
});

/**
 * Twenty bytes, grouped by field. 000040FF is 16,639 ten-thousandths of a second, hence 1.6639,
 * and 9C40 is 40,000, hence 40 km/h.
 */
const CONFIGURATION = '05 0003E8 01 0203 0A 000040FF 9C40 AFC8 30 70 02 7F';
const AT_FIRST = {
  updateRate: 1,
  tickRate: 10_000,
  firmwareUpdateState: 0,
  systemStatus: 0,
  calibrationState: SmartControlSpindownState.NotPerformed,
  spindownTime: 0,
  calibrationThresholdKPH: 33.8,
  brakeCalibrationThresholdKPH: 45,
  brakeStrength: 55,
  brakeOffset: 128,
  noiseFilter: 1,
};
const RATES = { ...AT_FIRST, updateRate: 5, tickRate: 1000, firmwareUpdateState: 1 };
const CALIBRATED = {
  ...RATES,
  systemStatus: 0x0203,
  calibrationState: SmartControlSpindownState.Complete,
  spindownTime: 1.6639,
};
test.each([
  [4, AT_FIRST],
  // Such a packet ends before the time of a spindown, and so completes none.
  [12, { ...RATES, systemStatus: null, calibrationState: null, spindownTime: null }],
  [13, CALIBRATED],
  [15, { ...CALIBRATED, calibrationThresholdKPH: 40 }],
  [
    20,
    {
      ...CALIBRATED,
      calibrationThresholdKPH: 40,
      brakeCalibrationThresholdKPH: 45,
      brakeStrength: 48,
      brakeOffset: 112,
      noiseFilter: 2,
    },
  ],
])('a Smart Control configuration of %d bytes has defaults for what it leaves out', (length, expected) => {
  const packet = obfuscateData(fromHexString(CONFIGURATION).subarray(0, length), 'encode');
  expect(processSmartControlConfig(packet)).toEqual(expected);
});
