// Sensors that broadcast to a scripted stick. Their counters start just below the value at which they wrap.

const word = (value: number) => [Math.round(value) & 0xff, (Math.round(value) >> 8) & 0xff];
const bigEndianWord = (value: number) => word(value).reverse();

export interface Make {
  readonly manufacturer: number;
  readonly model: number;
}

export abstract class ScriptedAntSensor {
  abstract readonly type: number;
  isInRange = true;
  /** The pages that were sent to the sensor, except requests for its common pages. */
  readonly commands: number[][] = [];

  protected pagesSent = 0;
  /** These are sent before the next ordinary page. */
  protected readonly answers: number[][] = [];

  constructor(
    readonly number: number,
    readonly make: Make = { manufacturer: 255, model: 1 },
  ) {}

  protected abstract measure(seconds: number): number[];

  nextPage(seconds: number): number[] {
    const page = this.measure(seconds);
    this.pagesSent++;
    return this.answers.shift() ?? page;
  }

  receive(page: number[]): void {
    const commonPages: Record<number, number[]> = {
      0x50: [0x50, 0xff, 0xff, 4, ...word(this.make.manufacturer), ...word(this.make.model)],
      0x51: [0x51, 0xff, 5, 23, 1, 2, 3, 4],
      0x52: [0x52, 0xff, 0xff, 0, 0, 0, 0x80, 0xa2],
    };
    const answer = page[0] === 0x46 && commonPages[page[6] ?? 0];
    if (answer) this.answers.push(answer);
    else this.commands.push(page);
  }
}

/** A crank or a wheel. Its totals are those of its last whole revolution. */
class Rotation {
  count = 65_530;
  /** Seconds. All of the 16-bit clocks wrap between 64 and 66. */
  time = 60;
  /** The sum of each revolution's mean torque, in Nm. */
  torque = 2000;
  /** The integral of the torque over time, in Nm s. */
  impulse = 0;

  private sinceLast = 0;

  turn(seconds: number, rpm: number, watts = 0): this {
    if (!rpm) return this;
    const period = 60 / rpm;
    const torque = (watts * period) / (2 * Math.PI);
    for (this.sinceLast += seconds; this.sinceLast >= period; this.sinceLast -= period) {
      this.count++;
      this.time += period;
      this.torque += torque;
      this.impulse += torque * period;
    }
    return this;
  }

  get timeAndCount(): number[] {
    return [...word(this.time * 1024), ...word(this.count)];
  }
}

const wheelRpm = (kph: number) => kph / 0.06 / 2.096;

/** An FE-C trainer whose rider holds every target power exactly. */
export class AntTrainer extends ScriptedAntSensor {
  readonly type = 0x11;
  followsTargets = true;
  /** Exercise bikes have a page of their own for power and cadence. */
  isBike = false;
  power = 120;
  cadence = 90;
  kph = 36;

  private isCalibrating = false;

  override receive(page: number[]): void {
    super.receive(page);
    const [low = 0, high = 0] = page.slice(6);
    if (page[0] === 0x31 && this.followsTargets) this.power = Math.round((low + 256 * high) / 4);
    if (page[0] === 0x01) this.isCalibrating = page[1] !== 0;
  }

  /** Bit 7 of the flags says that the spindown succeeded, bit 6 the zero offset. It took 12 s at 20 °C. */
  endCalibration(flags: number): void {
    this.isCalibrating = false;
    this.answers.push([0x01, flags, 0, 90, ...word(500), ...word(12_000)]);
  }

  protected measure(): number[] {
    if (this.isCalibrating && this.pagesSent % 4 === 0) return [0x02, 0x80, 0, 90, ...word(10_000), 0xff, 0xff];
    if (this.pagesSent % 2 === 0) return [0x10, 25, 0, 0, ...word((this.kph / 3.6) * 1000), 0xff, 0x34];
    if (this.isBike) return [0x15, 0xff, 0xff, 0xff, this.cadence, ...word(this.power), 0x30];
    return [0x19, this.pagesSent & 0xff, this.cadence, 0, 0, ...word(this.power | 0x4000), 0x30];
  }
}

export type PowerMeterKind = 'power only' | 'wheel torque' | 'crank torque' | 'torque frequency';

export class AntPowerMeter extends ScriptedAntSensor {
  readonly type = 0x0b;
  readonly zeroOffset = 500;
  power = 250;
  cadence = 90;
  kph = 30;
  calibration: 'succeeds' | 'fails' | 'is ignored' = 'succeeds';

  private readonly rotation = new Rotation();

  constructor(
    number: number,
    private readonly kind: PowerMeterKind = 'power only',
    make?: Make,
  ) {
    super(number, make);
  }

  override receive(page: number[]): void {
    super.receive(page);
    if (page[0] !== 0x01 || page[1] !== 0xaa || this.calibration === 'is ignored') return;
    if (this.calibration === 'fails') this.answers.push([0x01, 0xaf, 0xff, 0xff, 0xff, 0xff, 0, 0]);
    else if (this.kind !== 'torque frequency')
      this.answers.push([0x01, 0xac, 0xff, 0xff, 0xff, 0xff, ...word(this.zeroOffset)]);
    else this.answers.push([0x01, 0x10, 0x01, 0xff, 0xff, 0xff, ...bigEndianWord(this.zeroOffset)]);
  }

  protected measure(seconds: number): number[] {
    const rpm = this.kind === 'wheel torque' && this.cadence ? wheelRpm(this.kph) : this.cadence;
    const { count, time, torque, impulse } = this.rotation.turn(seconds, rpm, this.power);
    const events = count & 0xff;
    if (this.kind === 'power only') return [0x10, events, 0xff, this.cadence, 0, 0, ...word(this.power)];
    if (this.kind === 'torque frequency') {
      // The meter's frequency rises by 25 Hz for each Nm.
      const ticks = time * this.zeroOffset + impulse * 25;
      return [0x20, events, ...bigEndianWord(250), ...bigEndianWord(time * 2000), ...bigEndianWord(ticks)];
    }
    return [
      this.kind === 'wheel torque' ? 0x11 : 0x12,
      events,
      events,
      this.cadence,
      ...word(time * 2048),
      ...word(torque * 32),
    ];
  }
}

/** It tells its make and its battery only in pages whose toggle bit is set. */
abstract class TogglingSensor extends ScriptedAntSensor {
  protected firstHalf(batteryPage: number[]): number[] {
    const { manufacturer, model } = this.make;
    const background = [[2, manufacturer, 0, 0], [3, 4, 5, model], batteryPage];
    const [number = 0, ...rest] = background[(this.pagesSent % 16) - 4] ?? [0, 0xff, 0xff, 0xff];
    return [this.pagesSent & 4 ? number | 0x80 : number, ...rest];
  }
}

export class AntHeartRateStrap extends TogglingSensor {
  readonly type = 0x78;
  heartRate = 140;
  batteryPercent = 80;

  private readonly beats = new Rotation();

  protected measure(seconds: number): number[] {
    const { time, count } = this.beats.turn(seconds, this.heartRate);
    return [...this.firstHalf([7, this.batteryPercent, 0, 0]), ...word(time * 1024), count & 0xff, this.heartRate];
  }
}

/** A cadence sensor, a speed sensor, or the two in one. */
export class AntRotationSensor extends TogglingSensor {
  readonly type: number;
  cadence = 90;
  kph = 30;

  private readonly crank = new Rotation();
  private readonly wheel = new Rotation();

  constructor(
    number: number,
    private readonly kind: 'cadence' | 'speed' | 'combined',
    make?: Make,
  ) {
    super(number, make);
    this.type = { combined: 0x79, cadence: 0x7a, speed: 0x7b }[kind];
  }

  protected measure(seconds: number): number[] {
    const crank = this.crank.turn(seconds, this.cadence).timeAndCount;
    const wheel = this.wheel.turn(seconds, wheelRpm(this.kph)).timeAndCount;
    if (this.kind === 'combined') return [...crank, ...wheel];
    return [...this.firstHalf([4, 0xff, 0, 0x42]), ...(this.kind === 'cadence' ? crank : wheel)];
  }
}
