import { expect, test } from 'vitest';
import { fromHexString } from '../gatt/bytes';
import {
  obfuscateData,
  processSmartControlConfig,
  processSmartControlPower,
  setERGMode,
  setResistanceMode,
} from './smartControlProtocol';
import { CadenceHistory, processZeZidoPower, ZeZidoSensorState, ZeZidoSpindownResult } from './zeZidoProtocol';

const SYSTEM_ID = fromHexString('10 21 32 43 54 65');
const PACKET = fromHexString('40 65 0A 13 0A 07 36 16 19 14 F5 1A 14 3E 8E 4A 6B 17 22 0F');
const adjusted = (rawCadence: number) => 0.8652 * rawCadence + 5.2617;

test("a ZeZido's packet is unscrambled, unless it or the System ID has the wrong length", () => {
  expect(processZeZidoPower(PACKET, SYSTEM_ID, new CadenceHistory())).toMatchObject({
    state: ZeZidoSensorState.Normal,
    speedKPH: expect.closeTo(24.97),
    cadenceRPM: adjusted(90) / 2,
    spindownTime: 1.75,
    calibrationResult: ZeZidoSpindownResult.Success,
  });
  expect(processZeZidoPower(PACKET.subarray(1), SYSTEM_ID)).toBeNull();
  expect(processZeZidoPower(PACKET, SYSTEM_ID.subarray(1))).toBeNull();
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

test.each([
  ['00 C8', 30.54],
  ['00 00', 0],
  ['FF FF', 0],
])('an older Smart Control that counts %s ticks runs at %d km/h', (ticks, speed) => {
  const packet = obfuscateData(fromHexString(`00 0000 012C ${ticks} 0000000000 5A 7F`), 'encode');
  expect(processSmartControlPower(packet)).toEqual({ power: 300, cadenceRPM: 90, speedKPH: expect.closeTo(speed) });
});

test('a Smart Control configuration that is cut before its time completes no spindown', () => {
  const packet = obfuscateData(fromHexString('01 002710 00 0000 0A 000040 7F'), 'encode');
  expect(processSmartControlConfig(packet).calibrationState).toBeNull();
});
