// Scripted devices of the standard profiles. They spell out their bytes, and share no decoding with the application.

import { asBytes } from '@app/devices/ble/gatt/bytes';
import { Characteristics } from '@app/devices/ble/gatt/characteristics';
import { Services } from '@app/devices/ble/gatt/services';
import type { Brake } from './RiderOnTrainer';
import { type Bytes, type CharacteristicScript, ScriptedPeripheral } from './ScriptedPeripheral';

export interface Riding {
  readonly power?: number;
  readonly cadence?: number;
  readonly wheelRpm?: number;
}

/** The counters of something that turns: each call adds one revolution at the given rate. */
export class Revolutions {
  constructor(
    private readonly countWidth: 2 | 4,
    private readonly ticksPerSecond: number,
    private count = 0,
    private ticks = 0,
  ) {}

  /** No bytes without a rate. */
  next(rpm: number | undefined): number[] {
    if (rpm === undefined) return [];
    if (rpm > 0) {
      this.count++;
      this.ticks += Math.floor((60 * this.ticksPerSecond) / rpm);
    }
    return [...asBytes(this.count, this.countWidth), ...asBytes(this.ticks, 2)];
  }
}

/** Adds the Cycling Power Measurement, and returns what sends one. Rates show from the second measurement on. */
export function addCyclingPower(peripheral: ScriptedPeripheral): (riding: Riding) => void {
  const [wheel, crank] = [new Revolutions(4, 2048), new Revolutions(2, 1024)];
  peripheral.add(Services.CyclingPower, Characteristics.CyclingPowerMeasurement, { notifies: true });
  return ({ power = 0, cadence, wheelRpm }) => {
    const flags = (wheelRpm === undefined ? 0 : 0x10) | (cadence === undefined ? 0 : 0x20);
    const bytes = [flags, 0, ...asBytes(power, 2), ...wheel.next(wheelRpm), ...crank.next(cadence)];
    peripheral.notify(Characteristics.CyclingPowerMeasurement, bytes);
  };
}

/**
 * Adds the CSC Measurement, and returns what sends one. Rates show from the second measurement on. Some sensors never
 * notify, and have to be read.
 */
export function addSpeedAndCadence(
  peripheral: ScriptedPeripheral,
  { mustBeRead = false } = {},
): (riding: Riding) => void {
  const [wheel, crank] = [new Revolutions(4, 1024), new Revolutions(2, 1024)];
  const script: CharacteristicScript = { notifies: true, ...(mustBeRead && { value: '00' }) };
  peripheral.add(Services.CyclingSpeedAndCadence, Characteristics.CscMeasurement, script);
  return ({ cadence, wheelRpm }) => {
    const flags = (wheelRpm === undefined ? 0 : 1) | (cadence === undefined ? 0 : 2);
    const bytes = [flags, ...wheel.next(wheelRpm), ...crank.next(cadence)];
    if (mustBeRead) script.value = bytes;
    else peripheral.notify(Characteristics.CscMeasurement, bytes);
  };
}

export class ScriptedPowerMeter extends ScriptedPeripheral {
  readonly report = addCyclingPower(this);
  /** The answer to the request for a zero offset; null leaves it unanswered. */
  offsetAnswer: Bytes | null = '20 0C 01 F6 FF';

  constructor(name: string | null = 'Crank Meter 7', sensorLocation = 5) {
    super(name);
    const { SensorLocation, CyclingPowerControlPoint } = Characteristics;
    this.add(Services.CyclingPower, SensorLocation, { value: [sensorLocation] });
    this.add(Services.CyclingPower, CyclingPowerControlPoint, {
      indicates: true,
      writable: 'with-response',
      onWrite: () => this.offsetAnswer && this.answer(CyclingPowerControlPoint, this.offsetAnswer),
    });
  }
}

export class ScriptedSpeedCadenceSensor extends ScriptedPeripheral {
  readonly report: (riding: Riding) => void;

  constructor(name = 'Wheel Sensor 3', habits?: { readonly mustBeRead: boolean }) {
    super(name);
    this.report = addSpeedAndCadence(this, habits);
  }
}

/** Adds the Heart Rate Measurement, and returns what sends one. A rate of null tells that the strap has no contact. */
export function addHeartRate(peripheral: ScriptedPeripheral): (heartRate: number | null) => void {
  peripheral.add(Services.HeartRate, Characteristics.HeartRateMeasurement, { notifies: true });
  return (heartRate) =>
    peripheral.notify(Characteristics.HeartRateMeasurement, heartRate === null ? '04 00' : [0, heartRate]);
}

export class ScriptedStrap extends ScriptedPeripheral {
  /** A rate of null tells that the strap has no contact. */
  readonly report = addHeartRate(this);
  readonly battery = { value: [85] };

  constructor(name = 'Chest Strap 12') {
    super(name);
    this.add(Services.BatteryService, Characteristics.BatteryLevel, this.battery);
  }
}

export class ScriptedWattbike extends ScriptedPeripheral {
  readonly reportPower = addCyclingPower(this);
  readonly reportRevolutions = addSpeedAndCadence(this);

  constructor(name = 'WattbikePM 2203') {
    super(name);
  }
}

const { FitnessMachineControlPoint: CONTROL_POINT, FitnessMachineStatus: STATUS } = Characteristics;

/** Takes one command at a time, none before it has granted control, and sends no data until it is started. */
export class ScriptedFitnessMachine extends ScriptedPeripheral {
  /** How the trainer answers a request for control. */
  control: 'grants' | 'refuses' | 'ignores' = 'grants';
  /** The op codes of commands that the machine obeys without an answer. */
  unanswered: readonly number[] = [];
  /** The result that each target gets. Machines that give control and refuse every target as not permitted (05) do exist. */
  targetResult: '01' | '02' | '05' = '01';
  /** The op codes that the machine answers with "not supported", whatever its features promise. */
  lacks: readonly number[] = [];
  /** The lowest and the highest target power that the machine takes. */
  range: readonly [lowest: number, highest: number] = [0, 4000];
  /** The answer to a target outside of it: "invalid parameter" or "operation failed". */
  outOfRangeResult: '03' | '04' = '03';
  /** The machine fails each target while its pedals stand. */
  failsWhileStanding = false;
  leastResistance = 0;
  /** The machine reports a cadence, which is always 0. */
  countsNoTurns = false;
  /** The control point refuses each write, and takes it at the next try. */
  refusesFirstTry = false;
  /** The machine sends nothing until it has had this command ("stop" or "reset") and then a start. */
  wokenBy: 0x01 | 0x08 | null = null;
  /** The target power. Null after every new connection until the application sets one. */
  targetWatts: number | null = null;
  /** What the legs feel. */
  brake: Brake = 0;
  /** Milliseconds until a command is answered. */
  answerDelay = 50;
  /** What follows 80 13 in the answer to a spindown request: success, then 10 and 30 km/h. */
  spindownAnswer = '01 E8 03 B8 0B';
  private hasRefused = false;
  private isControlled = false;
  private hasRevokedSilently = false;
  private isStarted = false;
  private isAwake = false;
  private answerDueAt = 0;
  private isTurning = false;

  /** The default features are cadence and power, then targets for resistance and power, and spindown. */
  constructor(name: string | null = 'Roadrunner 4F21', features = '02 40 00 00  0C 80 00 00') {
    super(name);
    const service = Services.FitnessMachine;
    this.add(service, Characteristics.FitnessMachineIndoorBikeData, { notifies: true });
    this.add(service, CONTROL_POINT, {
      indicates: true,
      writable: 'with-response',
      onWrite: (bytes) => this.obey(bytes),
    });
    this.add(service, STATUS, { notifies: true });
    this.add(service, Characteristics.FitnessMachineFeature, { value: features });
  }

  get commands(): string[] {
    return this.writesTo(CONTROL_POINT);
  }

  /** The power is the target's unless it is given. */
  report({ power = this.targetWatts ?? 0, cadence = 90, speed = 30 } = {}): void {
    const turns = this.countsNoTurns ? 0 : cadence;
    const bytes = [0x44, 0, ...asBytes(Math.round(speed * 100), 2), ...asBytes(turns * 2, 2), ...asBytes(power, 2)];
    this.isTurning = cadence > 0;
    if (this.isStarted) this.notify(Characteristics.FitnessMachineIndoorBikeData, bytes);
  }

  sendStatus(bytes: Bytes): void {
    this.notify(STATUS, bytes);
  }

  revokeControl({ silently = false } = {}): void {
    this.isControlled = false;
    this.hasRevokedSilently = silently;
    this.targetWatts = null;
    if (!silently) this.sendStatus('FF');
  }

  protected override onConnected(): void {
    this.isControlled = this.isStarted = this.isAwake = false;
    this.targetWatts = null;
    this.answerDueAt = 0;
  }

  private obey(command: Uint8Array): void {
    const [opCode = 0, low = 0, high = 0] = command;
    if (Date.now() < this.answerDueAt) this.refuse('A command came while the last answer was due.');
    this.hasRefused = this.refusesFirstTry && !this.hasRefused;
    if (this.hasRefused) throw new DOMException('GATT Error: Not supported.', 'NotSupportedError');
    if (opCode === 0x00) {
      this.isControlled = this.control === 'grants';
      if (this.control !== 'ignores') this.respond(opCode, this.isControlled ? '01' : '05');
      return;
    }
    if (!this.isControlled) {
      const isExcused = this.hasRevokedSilently || this.control === 'ignores';
      if (!isExcused) this.violations.push('A command came before control was granted.');
      return this.respond(opCode, '05');
    }
    const isTarget = [0x04, 0x05, 0x11].includes(opCode);
    const { targetResult } = this;
    if (this.lacks.includes(opCode)) return this.respond(opCode, '02');
    if (targetResult !== '01' && isTarget) return this.respond(opCode, targetResult);
    if (isTarget && this.failsWhileStanding && !this.isTurning) return this.respond(opCode, '04');
    const watts = low + 256 * high;
    const isInRange = watts >= this.range[0] && watts <= this.range[1];
    if (opCode === 0x05 && !isInRange) return this.respond(opCode, this.outOfRangeResult);
    if (opCode === 0x04 && low < this.leastResistance) return this.respond(opCode, this.outOfRangeResult);
    this.isAwake ||= this.wokenBy === null || opCode === this.wokenBy;
    if (opCode === 0x07) this.isStarted = this.isAwake;
    if (opCode === 0x05) this.targetWatts = this.brake = watts;
    if (opCode === 0x04) this.brake = (speed) => 0.2 * low * speed;
    if (opCode === 0x11) this.brake = asOnRoad(command);
    this.respond(opCode, opCode === 0x13 && low === 1 ? this.spindownAnswer : '01');
  }

  private respond(opCode: number, result: string): void {
    if (this.unanswered.includes(opCode)) return;
    this.answerDueAt = Date.now() + this.answerDelay;
    this.answer(CONTROL_POINT, `80 ${opCode.toString(16).padStart(2, '0')} ${result}`, this.answerDelay);
  }
}

/** The watts that a rider and a bicycle of 85 kg need on the road that a simulation command describes. */
function asOnRoad([, , , low = 0, high = 0, rolling = 0, air = 0]: Uint8Array): Brake {
  const grade = (low + 256 * ((high << 24) >> 24)) / 10_000;
  return (speed) => {
    const metres = speed / 3.6;
    return Math.max(0, metres * (85 * 9.81 * (grade + rolling / 10_000) + (air / 200) * metres ** 2));
  };
}
