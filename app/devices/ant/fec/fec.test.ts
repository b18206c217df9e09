/*
 * Tests the FE-C code from the controller through the real queue and message framing down to the
 * bytes, and back from received pages to readings. Each controller test builds a fresh rider,
 * queue and controller, gives commands or feeds in pages, then compares the drained pages or the
 * controller's state. Only `console.warn` is replaced.
 */
import { StandardLevel, TrainerMode } from '@app/core/enumerations';
import { Chance } from '@service/sample/Chance';
import { hex } from '@testing/ant/ScriptedStick';
import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { ANTPlusMessageFEDeviceControllerBehavior } from './ANTPlusMessageFEDeviceControllerBehavior';
import { DATATYPE_BROADCAST, makeMessage, pageBytes, validate } from './fecMessage';
import { TacxBLEANTPlusCommandQueue } from './TacxBLEANTPlusCommandQueue';

function setUp() {
  const queue = new TacxBLEANTPlusCommandQueue();
  // The rider is observable so that a change of weight reruns the controller's autorun, as the
  // test of the single weight page needs.
  const rider = observable({ userWeight: 72.5, wheelCircumference: 2096 });
  const controller = new ANTPlusMessageFEDeviceControllerBehavior(queue, rider, true);
  // The count is read once, before the first `dequeue`, so the shrinking queue does not cut the
  // list short.
  const drain = () => Array.from({ length: queue.count }, () => hex(pageBytes(queue.dequeue()!)));
  const receive = (...page: number[]) => controller.onANTPlusMessageReceived(makeMessage(DATATYPE_BROADCAST, 1, page));
  return { controller, rider, drain, receive };
}

test('only a whole message with the right sync byte, length and checksum is valid, and each fault is logged once', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const message = makeMessage(0x4f, 5, Array<number>(8).fill(0xff));
  // The checksum is the XOR of the twelve bytes before it: A4, 09, 4F and 05 give E7, and the
  // eight FF bytes cancel out in pairs.
  expect(hex([...message])).toBe('A4 09 4F 05 FF FF FF FF FF FF FF FF E7');
  // One message for each check in `validate`: twelve bytes, a wrong length byte, changed content,
  // a wrong sync byte. The sync case needs its checksum corrected to E6, or the checksum test,
  // which comes first, would reject it.
  const broken = [
    message.subarray(1),
    message.with(1, 8).with(12, 0xe6),
    message.with(5, 0),
    message.with(0, 0xa5).with(12, 0xe6),
  ];
  expect([message, ...broken].map(validate)).toEqual([true, false, false, false, false]);
  for (const each of broken) validate(each);
  expect(warn).toHaveBeenCalledTimes(broken.length);
  expect(() => makeMessage(0x4f, 5, [1])).toThrow('exactly 8 bytes');
});

// Watts go out in quarters, low byte first: 150.3 gives 601.2, cut to 601 or 0x0259. The next two
// cases hit the limits: −50 becomes 0, and 16384 × 4 = 65536 is held at 0xFFFF.
test.each([
  [{ mode: TrainerMode.Erg, targetWatts: 150.3 }, '31 FF FF FF FF FF 59 02'],
  [{ mode: TrainerMode.Erg, targetWatts: -50 }, '31 FF FF FF FF FF 00 00'],
  [{ mode: TrainerMode.Erg, targetWatts: 16384 }, '31 FF FF FF FF FF FF FF'],
  [{ mode: TrainerMode.Resistance, scale: 0.333 }, '30 FF FF FF FF FF FF 42'],
] as const)('%o is sent as %s', (command, bytes) => {
  const { controller, drain } = setUp();
  controller.setTrainerMode(command);
  expect(drain()).toEqual([bytes]);
});

test('impossible commands queue nothing', () => {
  const { controller, drain } = setUp();
  expect(() => controller.setTrainerMode({ mode: TrainerMode.Erg, targetWatts: 70_000 })).toThrow('above 65535');
  expect(() => controller.setTrainerMode({ mode: TrainerMode.Resistance, scale: 1.2 })).toThrow('range [0, 1]');
  expect(controller.setTrainerMode({ mode: TrainerMode.Standard, level: StandardLevel.One })).toBe(false);
  expect(drain()).toEqual([]);
});

test('the weight goes out once, and only old targets give way in a full queue', () => {
  const { controller, rider, drain, receive } = setUp();
  controller.init();
  controller.requestCalibration();
  // Four targets may wait, so 57 to 60 W survive, sent as 228 to 240 quarter watts (E4 to F0). The
  // weight and the calibration request keep their places ahead of them.
  for (let watts = 1; watts <= 60; watts++) controller.requestSetErgMode(watts);
  runInAction(() => (rider.userWeight = 80));
  // Bit 0x40 in byte 6 asks for the user configuration. Neither this request nor the change to 80
  // kg may queue a second weight page.
  receive(0x19, 0, 0, 0, 0, 0, 0x40, 0);
  expect(drain()).toEqual([
    '37 52 1C FF 8F 0C 46 00',
    '01 C0 00 00 00 00 00 00',
    ...['E4', 'E8', 'EC', 'F0'].map((low) => `31 FF FF FF FF FF ${low} 00`),
  ]);
});

test('pages become readings and calibration results', () => {
  const { controller, receive } = setUp();
  const readings = () =>
    ['SPEED', 'INSTANTANEOUS_CADENCE', 'INSTANTANEOUS_POWER_TOTAL'].map((key) => controller.reading(key));
  receive(0x10, 0, 0, 0, 0x10, 0x27, 0, 0);
  // The low twelve bits of 0x412C are the power, 0x12C or 300 W. The upper 4 holds the flag bits
  // and must not count. The speed above is 0x2710, 10000 mm/s or 36 km/h.
  receive(0x19, 0, 90, 0, 0, 0x2c, 0x41, 0);
  expect(readings()).toEqual([36, 90, 300]);
  receive(0x10, 0, 0, 0, 0xff, 0xff, 0, 0);
  receive(0x19, 0, 0xff, 0, 0, 0xff, 0x0f, 0);
  expect(readings()).toEqual([null, null, null]);

  receive(0x02, 0x80, 0, 0, 0xb9, 0x22, 0, 0);
  expect(controller.spindownCalibrationReadySpeed).toBeCloseTo(32);
  // Temperature is 90 × 0.5 − 25 = 20, and 0x1388 is 5000 ms or 5 s. An offset of 0xFFFF is kept
  // as the number 65535.
  receive(0x01, 0x80, 0, 90, 0xff, 0xff, 0x88, 0x13);
  expect(controller.result).toMatchObject({ successful: true, data: { temperature: 20, offset: 65535, time: 5 } });
  receive(0x01, 0, 0, 0, 0, 0, 0, 0);
  expect(controller.result).toEqual({ successful: false });
});

test('random pages give no value that is negative or no number', () => {
  const { controller, receive } = setUp();
  const chance = new Chance(7);
  for (let count = 0; count < 2000; count++) {
    receive(
      chance.pick([1, 2, 0x10, 0x19, 0x36, 0x47, 0x50, 0xf0]),
      ...Array.from({ length: 7 }, () => Math.floor(chance.between(0, 256))),
    );
    // `!(value >= 0)` also catches NaN, which `value < 0` would let through.
    expect([...controller.data.values()].filter((value) => typeof value === 'number' && !(value >= 0))).toEqual([]);
  }
});
