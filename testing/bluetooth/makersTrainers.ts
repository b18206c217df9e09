// Scripted trainers that speak their makers' protocols. They spell out their bytes, and share no codec with the application.

import { asBytes, fromHexString, toHexString } from '@app/devices/ble/gatt/bytes';
import { Characteristics } from '@app/devices/ble/gatt/characteristics';
import { Services } from '@app/devices/ble/gatt/services';
import { type Bytes, ScriptedPeripheral } from './ScriptedPeripheral';
import { addCyclingPower, addSpeedAndCadence, type Riding, ScriptedFitnessMachine } from './standardDevices';

/** A trainer with one characteristic for its commands. */
export abstract class ScriptedTrainer extends ScriptedPeripheral {
  /** The target power. Null in other modes, and after every new connection until the application sets one. */
  targetWatts: number | null = null;
  protected abstract readonly controlPoint: { readonly uuid: string };

  get commands(): string[] {
    return this.writesTo(this.controlPoint);
  }

  abstract report(riding: Riding): void;

  protected override onConnected(): void {
    this.targetWatts = null;
  }
}

/** The firmware of a trainer with the Wahoo control point, for one Bluetooth or network connection. */
export class WahooFirmware {
  targetWatts: number | null = null;
  acceptsSpindown = true;
  private isUnlocked = false;

  constructor(private readonly refuse: (reason: string) => void) {}

  /** Executes a command and returns the trainer's answer. */
  obey(command: Uint8Array): number[] {
    const [opCode = 0, low = 0, high = 0] = command;
    if (toHexString(command) === '20 EE FC') {
      this.isUnlocked = true;
      return [0x01, 0x20, 0x02];
    }
    if (!this.isUnlocked) this.refuse('A command came before the unlock.');
    if (command.length !== { 0x40: 3, 0x41: 2, 0x42: 3, 0x49: 1 }[opCode])
      this.refuse(`Unknown: ${toHexString(command)}`);
    if (opCode === 0x49) return [0x01, opCode, this.acceptsSpindown && this.targetWatts === null ? 0x01 : 0x02];
    this.targetWatts = opCode === 0x42 ? low + 256 * high : null;
    return [0x01, opCode, 0x01, 0x00, ...command.subarray(1)];
  }
}

/** What a Wahoo trainer reports at the end of a spindown. A time of 0 is a failure. */
export function spindownResult(milliseconds: number): number[] {
  return [0x02, 0x5a, ...asBytes(milliseconds, 2), 0, 0, 0, 0];
}

/** The name makes it a KICKR, E-Motion rollers or a 1Up USA trainer. */
export class ScriptedWahooTrainer extends ScriptedTrainer {
  readonly report = addCyclingPower(this);
  firmware = new WahooFirmware((reason) => this.refuse(reason));
  /** Some firmware executes commands without answering them. */
  answers = true;
  protected readonly controlPoint = Characteristics.WahooCyclingPowerControlPoint;

  constructor(name: string | null = 'KICKR CORE 1A2B') {
    super(name);
    const onWrite = (command: Uint8Array) => {
      const answer = this.firmware.obey(command);
      this.targetWatts = this.firmware.targetWatts;
      if (this.answers) this.answer(this.controlPoint, answer);
    };
    this.add(Services.CyclingPower, this.controlPoint, { indicates: true, writable: 'with-response', onWrite });
  }

  addClimb(): this {
    const { WahooAdvancedFitnessMachineControlPoint: tilt } = Characteristics;
    const onWrite = () => this.answer(tilt, 'FE 66 01');
    return this.add(Services.WahooAdvancedFitnessMachineService, tilt, {
      notifies: true,
      writable: 'without-response',
      onWrite,
    });
  }

  /** A time of 0 is a failure. */
  endSpindown(milliseconds: number): void {
    this.notify(this.controlPoint, spindownResult(milliseconds));
  }

  protected override onConnected(): void {
    super.onConnected();
    this.firmware = new WahooFirmware((reason) => this.refuse(reason));
  }
}

const { WahooCyclingPowerControlPoint } = Characteristics;

/**
 * A trainer that takes commands through its maker's control point and through the standard one, and follows the latest
 * command. The name makes it a KICKR or a 1Up USA trainer: the application prefers the maker's control point for a
 * KICKR, and the standard one for a 1Up.
 */
export class ScriptedDualTrainer extends ScriptedFitnessMachine {
  private readonly reportPower = addCyclingPower(this);
  private firmware = new WahooFirmware((reason) => this.refuse(reason));

  constructor(name = 'KICKR CORE 5F77') {
    super(name);
    const onWrite = (command: Uint8Array) => {
      this.firmware.targetWatts = this.targetWatts;
      const answer = this.firmware.obey(command);
      this.targetWatts = this.firmware.targetWatts;
      this.answer(WahooCyclingPowerControlPoint, answer);
    };
    this.add(Services.CyclingPower, WahooCyclingPowerControlPoint, {
      indicates: true,
      writable: 'with-response',
      onWrite,
    });
  }

  /** The commands since `forgetWrites`, in words, from both control points. */
  get orders(): string[] {
    return this.writes.map(({ uuid, hex }) => {
      const [opCode = 0, low = 0, high = 0] = fromHexString(hex);
      const operand = low + 256 * high;
      if (uuid === WahooCyclingPowerControlPoint.uuid) {
        return (
          {
            0x20: 'unlock',
            0x40: `resistance ${(1 - operand / 0x3fff).toFixed(2)}`,
            0x41: `level ${low}`,
            0x42: `${operand} W`,
            0x49: 'spindown',
          }[opCode] ?? hex
        );
      }
      const orders: Record<number, string> = {
        0x00: 'take control',
        0x04: `resistance ${(operand / 100).toFixed(2)}`,
        0x05: `${operand} W`,
        0x07: 'start',
        0x13: low === 1 ? 'spindown' : 'no spindown',
      };
      return orders[opCode] ?? hex;
    });
  }

  override report({ power = this.targetWatts ?? 0, cadence = 90, speed = 30 } = {}): void {
    super.report({ power, cadence, speed });
    this.reportPower({ power, cadence, wheelRpm: speed && (speed * 1_000_000) / 60 / 2096 });
  }

  /** A time of 0 is a failure. */
  endSpindown(milliseconds: number): void {
    this.notify(WahooCyclingPowerControlPoint, spindownResult(milliseconds));
    this.sendStatus(milliseconds ? [0x14, 0x02, ...asBytes(milliseconds, 2)] : '14 03');
  }

  protected override onConnected(): void {
    super.onConnected();
    this.firmware = new WahooFirmware((reason) => this.refuse(reason));
  }
}

/** It takes one command for each message that it has sent. */
export class ScriptedTacxTrainer extends ScriptedTrainer {
  readonly reportRevolutions = addSpeedAndCadence(this);
  protected readonly controlPoint = Characteristics.TacxNotifyTx;
  private openTurns = 0;

  constructor(name: string | null = 'Tacx Flux S 5678') {
    super(name);
    this.add(Services.TacxNotify, Characteristics.TacxNotifyRx, { notifies: true });
    this.add(Services.TacxNotify, this.controlPoint, {
      writable: 'without-response',
      onWrite: (message) => this.obey(message),
    });
  }

  /** The wheel has 2096 mm. The trainer uses two channels, as real ones do. */
  report({ power = 0, cadence = 0xff, wheelRpm = 0 }: Riding): void {
    this.sendPage([0x10, 0x19, 0, 0, ...asBytes(Math.round((wheelRpm * 2096) / 60), 2), 0xff, 0x30]);
    this.sendPage([0x19, 0, cadence, 0, 0, ...asBytes(power, 2), 0x30], 0x01);
  }

  sendPage(page: readonly number[], channel = 0x05): void {
    const message = [0xa4, 0x09, 0x4e, channel, ...page];
    this.notify(Characteristics.TacxNotifyRx, [...message, xorOf(message)]);
  }

  /** A time of 0 is a failure. */
  endSpindown(milliseconds: number): void {
    this.sendPage([0x01, milliseconds ? 0x80 : 0x00, 0, 90, 0xff, 0xff, ...asBytes(milliseconds, 2)]);
  }

  override notify(characteristic: { readonly uuid: string }, bytes: Bytes): void {
    if (characteristic.uuid === Characteristics.TacxNotifyRx.uuid) this.openTurns++;
    super.notify(characteristic, bytes);
  }

  private obey(message: Uint8Array): void {
    const isFramed =
      message.length === 13 && toHexString(message).startsWith('A4 09 4F 05') && xorOf([...message]) === 0;
    if (!isFramed) this.refuse(`No FE-C command: ${toHexString(message)}`);
    if (this.openTurns-- <= 0) this.refuse('A command came out of turn.');
    const [pageNumber, , , , , , low = 0, high = 0] = message.subarray(4);
    if (pageNumber === 0x31) this.targetWatts = (low + 256 * high) / 4;
    if (pageNumber === 0x30) this.targetWatts = null;
  }
}

function xorOf(bytes: readonly number[]): number {
  return bytes.reduce((sum, byte) => sum ^ byte, 0);
}

export class ScriptedEliteTrainer extends ScriptedTrainer {
  protected readonly controlPoint = Characteristics.EliteControlPoint;
  private readonly reportPower = addCyclingPower(this);
  private readonly reportRevolutions = addSpeedAndCadence(this);

  constructor(name: string | null = 'DI') {
    super(name);
    this.add(Services.Elite, this.controlPoint, {
      writable: 'with-response',
      onWrite: (command) => this.obey(command),
    });
  }

  report({ power, cadence, wheelRpm }: Riding): void {
    const isKura = this.name === 'KU';
    this.reportPower({ power, wheelRpm: isKura ? undefined : wheelRpm });
    this.reportRevolutions({ cadence, wheelRpm: isKura ? wheelRpm : undefined });
  }

  private obey(command: Uint8Array): void {
    const [opCode = 0, low = 0, high = 0] = command;
    const isPower = opCode === 0 && command.length === 3 && low + 256 * high <= 4000;
    const isResistance = opCode === 1 && command.length === 2 && low <= 200;
    if (!isPower && !isResistance) this.refuse(`Unknown: ${toHexString(command)}`);
    this.targetWatts = isPower ? low + 256 * high : null;
  }
}

/**
 * The name makes it a PowerBeam, a Magnus or a Hammer. It reports a step of a spindown only in the mode for that step, and
 * ignores a target that comes less than about three seconds after another one.
 */
export class ScriptedPowerBeam extends ScriptedTrainer {
  readonly report = addCyclingPower(this);
  protected readonly controlPoint = Characteristics.PowerBeamControlPoint;
  /** Each report carries this byte of the trainer's own. */
  reportNumber = 0;
  private mode = 0;
  private lastTargetAt = -Infinity;

  constructor(name: string | null = 'Hammer 40123') {
    super(name);
    const onWrite = (frame: Uint8Array) => this.obey(frame);
    this.add(Services.PowerBeam, this.controlPoint, { indicates: true, writable: 'with-response', onWrite });
  }

  endWarmUp(): void {
    if (this.mode === 4) this.notify(this.controlPoint, [0x01, this.reportNumber, 0x05, 0x10, 0, 0, 0, 0, 0, 0]);
  }

  /** A time of 0 is a failure. */
  endSpindown(milliseconds: number): void {
    const report = [0x01, this.reportNumber, 0x09, 0x10, ...asBytes(milliseconds, 2), 0, 0, 0, milliseconds ? 5 : 6];
    if (this.mode === 5) this.notify(this.controlPoint, report);
  }

  protected override onConnected(): void {
    super.onConnected();
    this.mode = 0;
    this.lastTargetAt = -Infinity;
  }

  private obey(frame: Uint8Array): void {
    if (frame.length !== 10 || !/^00 10 0[01245]/.test(toHexString(frame)))
      this.refuse(`Unknown: ${toHexString(frame)}`);
    const [, , mode = 0, low = 0, high = 0] = frame;
    if (mode >= 4 && [1, 2].includes(this.mode)) this.refuse('A spindown began while the brake was on.');
    if (mode === 1 || mode === 2) {
      if (Date.now() - this.lastTargetAt < 2800) return;
      this.lastTargetAt = Date.now();
    }
    this.mode = mode;
    this.targetWatts = this.mode === 1 ? low + 256 * high : null;
    if (this.mode === 4) this.answer(this.controlPoint, [0x01, this.reportNumber, 0x00, 0x10, 0x04, 0, 0, 0, 0, 0]);
  }
}
