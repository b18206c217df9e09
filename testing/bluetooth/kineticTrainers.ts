// Scripted Kinetic units. They scramble their packets themselves, and share no codec with the application.

import { asBytes, toHexString } from '@app/devices/ble/gatt/bytes';
import { Characteristics } from '@app/devices/ble/gatt/characteristics';
import { Services } from '@app/devices/ble/gatt/services';
import { ScriptedTrainer } from './makersTrainers';
import type { Riding } from './standardDevices';

const SYSTEM_ID = '10 21 32 43 54 65';
/**
 * Each row holds the numbers 1 to 19 once, one for each of the 19 bytes in a plain packet, so it
 * can serve as a permutation as well as a source of masks.
 */
const ROWS = [
  '14 15 12 16 11 5 17 3 2 1 19 13 6 4 8 9 10 18 7',
  '12 14 8 11 16 4 7 13 18 1 3 19 6 15 9 5 10 17 2',
  '11 5 1 9 4 18 7 15 6 2 10 12 16 3 14 13 19 17 8',
  '13 5 18 1 3 12 15 10 14 19 16 8 6 11 2 9 4 17 7',
].map((row) => row.split(' ').map(Number));

const rowAt = (position: number) => ROWS[position % ROWS.length]!;

/** Ticks of 1/32768 s, and the revolutions of the roller in that time. */
type Rotation = readonly [ticks: number, revolutions: number];

/**
 * A write moves `state` to 1, and `report` puts that state into the head of each packet.
 * `endSpindown` then steps through the later states and back to 0.
 */
export class ScriptedZeZido extends ScriptedTrainer {
  protected readonly controlPoint = Characteristics.KineticZeZidoControlPoint;
  private state = 0;
  private spindownSeconds = 1.75;
  private packets = 0;

  constructor(name = 'ZeZido 77', systemId: string | null = SYSTEM_ID) {
    super(name);
    const onWrite = (command: Uint8Array) => {
      // The accepted bytes are fixed, so another `systemId` in the constructor does not change
      // them.
      if (toHexString(command) !== '21 65 03') this.refuse(`Wrong key or command: ${toHexString(command)}`);
      this.state = 1;
    };
    if (systemId) this.add(Services.DeviceInformation, Characteristics.SystemId, { value: systemId });
    this.add(Services.KineticZeZido, Characteristics.KineticZeZidoPowerMeasurement, { notifies: true });
    this.add(Services.KineticZeZido, this.controlPoint, { writable: 'with-response', onWrite });
  }

  /** By default the roller turns at 30 km/h. Each packet uses the next row of the table. */
  report({ cadence = 0 }: Riding, rotation: Rotation = [26_633, 40], reference = rotation): void {
    const row = this.packets++ % 4;
    const rotations = [rotation, reference].flatMap(([ticks, revolutions]) => [...asBytes(ticks, 4), revolutions]);
    const plain = [0, 0, 0, ...rotations, ...asBytes(cadence, 2), ...asBytes(this.spindownSeconds * 32_768, 4)];
    // The packet's own row sets the order and the next two rows make the mask. `rowAt` wraps, so
    // row 3 is masked with rows 0 and 1.
    const [order, first, second] = [rowAt(row), rowAt(row + 1), rowAt(row + 2)];
    // Plain byte i lands at position `order[i] - 1`. In row 0 the first byte goes to index 13,
    // masked with 15 + 3 = 18.
    const scrambled = order.map((_, index) => plain[order.indexOf(index + 1)]! ^ (first[index]! + second[index]!));
    // The head stays unscrambled, because it names the row needed to undo the rest: row 2 in state
    // 1 gives 0x90.
    this.notify(Characteristics.KineticZeZidoPowerMeasurement, [(row << 6) | (this.state << 4), ...scrambled]);
  }

  /** Does nothing unless a spindown was asked for. A time of 0 is a failure. */
  endSpindown(milliseconds: number): void {
    if (this.state === 0) return;
    // The loop assigns the field itself, since `report` reads it. These two packets still carry
    // the previous spindown time; only the last one, in state 0, has the new one.
    for (this.state of [2, 3]) this.report({});
    this.state = 0;
    this.spindownSeconds = milliseconds / 1000;
    this.report({});
  }
}

function crc8(byte: number, bits = 8): number {
  // One bit is shifted out per call, so 0 stays 0 and 1 becomes 0x91.
  return bits === 0 ? byte : crc8((byte >> 1) ^ (byte % 2 ? 0xe0 : 0), bits - 1);
}

const highFirst = (value: number, width: number) => asBytes(value, width).reverse();

export class ScriptedSmartControl extends ScriptedTrainer {
  protected readonly controlPoint = Characteristics.KineticSmartControlControlPoint;
  private calibration = { state: 0, ticks: 0 };
  private isSpindownAsked = false;
  private nonce = 0;

  constructor(name = 'Kinetic 3C:0A', systemId: string | null = SYSTEM_ID) {
    super(name);
    const service = Services.KineticSmartControl;
    if (systemId) this.add(Services.DeviceInformation, Characteristics.SystemId, { value: systemId });
    this.add(service, Characteristics.KineticSmartControlPowerCharacteristic, { notifies: true });
    this.add(service, Characteristics.KineticSmartControlConfigCharacteristic, { notifies: true });
    this.add(service, this.controlPoint, { writable: 'with-response', onWrite: (command) => this.obey(command) });
  }

  /** The wheel has 2096 mm. The configuration follows, and only after it does a spindown that was asked for begin. */
  report({ power = 0, cadence = 0, wheelRpm = 0 }: Riding): void {
    // 2.096 m times 60 minutes is 125.76, which makes this metres per hour: 200 rpm gives 25152.
    const speed = highFirst(Math.round(wheelRpm * 125.76), 4);
    this.sendPower([0, 0, 0, ...highFirst(power, 2), 0, 0, 0, 0, 0, 0, 0, cadence, ...speed]);
    this.sendConfiguration();
    if (this.isSpindownAsked) this.enter(2);
    this.isSpindownAsked = false;
  }

  sendPower(plain: readonly number[]): void {
    this.notify(Characteristics.KineticSmartControlPowerCharacteristic, this.scramble(plain));
  }

  /** Does nothing unless a spindown has begun. */
  endSpindown(milliseconds: number): void {
    if (this.calibration.state !== 2) return;
    // The time goes out in tenths of a millisecond, 1750 ms as 17500. State 10 remains afterwards,
    // so a second call does nothing.
    for (const state of [3, 4, 10]) this.enter(state, milliseconds * 10);
  }

  private enter(state: number, ticks = 0): void {
    this.calibration = { state, ticks };
    this.sendConfiguration();
  }

  private sendConfiguration(): void {
    const { state, ticks } = this.calibration;
    const plain = [1, ...highFirst(10_000, 3), 0, 0, 0, state, ...highFirst(ticks, 4)];
    this.notify(Characteristics.KineticSmartControlConfigCharacteristic, this.scramble(plain));
  }

  private scramble(plain: readonly number[]): number[] {
    // The step is odd, so all 256 values come up before one repeats.
    this.nonce = (this.nonce + 37) % 256;
    let previous = 0x42 ^ this.nonce;
    // Each scrambled byte keys the next one, so the bytes must be handled in order. The nonce
    // follows in the clear, as the receiver needs it for the first key.
    return [...plain.map((byte) => (previous = byte ^ crc8(previous))), this.nonce];
  }

  private obey(command: Uint8Array): void {
    const plain = command
      .slice(0, -1)
      .map((byte, index) => byte ^ crc8(index ? command[index - 1]! : 0x42 ^ command.at(-1)!));
    const [kind, , high = 0, low = 0] = plain;
    const text = toHexString(plain);
    if (!/^(00 0[02] .. ..|03 01 00)$/.test(text)) this.refuse(`Unknown: ${text}`);
    // A request stays pending through other commands until the next `report`.
    this.isSpindownAsked ||= kind === 3;
    // 00 00 00 C8 sets 200 W; the other accepted commands, a spindown included, clear the target.
    this.targetWatts = text.startsWith('00 00') ? 256 * high + low : null;
  }
}
