// The main pages of a bicycle power meter. Each handler's readings are observable.

import { makeObservable, observable } from 'mobx';
import { DefaultWheelCircumference } from '../../../model/CompositeDevice';
import { calculateSpeed } from '../../../model/sensors';
import { bigEndianWordAt, type Page, wordAt } from '../../fec/fecMessage';
import { DeviceType, PageIDForBicyclePower as PageID } from '../antPlusProfiles';
import { CrankTorqueFrequencyCalculator, STANDSTILL, TorquePowerDataCalculator, type TorqueTotals } from './counters';
import { below, LIMITS, type PageContext, type PageHandler, type ReceivedPage } from './PageHandler';

function isPowerPage({ deviceTypeId, pageNumber }: ReceivedPage, id: PageID): boolean {
  return deviceTypeId === DeviceType.BicyclePower_0x0B && pageNumber === id;
}

/** A trainer may broadcast as a power meter too, but it is not one. */
function isPowerMeter({ connection }: PageContext): boolean {
  return connection.channelConfig.deviceTypeId === DeviceType.BicyclePower_0x0B;
}

function readTorqueTotals(bytes: Page): TorqueTotals {
  return { eventCount: bytes[1], period: wordAt(bytes, 4), torque: wordAt(bytes, 6) };
}

abstract class PowerPageHandler {
  power: number | undefined = undefined;
  cadence: number | undefined = undefined;

  constructor(protected readonly context: PageContext) {
    makeObservable(this, { power: observable, cadence: observable });
  }

  protected take(power: number | undefined, cadence: number | undefined): void {
    this.power = below(LIMITS.power, power) ?? this.power;
    this.cadence = below(LIMITS.cadence, cadence) ?? this.cadence;
  }
}

export class ANTBikePowerStandardPowerOnlyPageHandler extends PowerPageHandler implements PageHandler {
  private eventCount = 0;
  private lastEventTime = this.context.now();

  onANTMessageReceived(page: ReceivedPage): void {
    if (!isPowerPage(page, PageID.StandardPowerOnly_0x10) || !isPowerMeter(this.context)) return;
    const { bytes, time } = page;
    if (bytes[1] !== this.eventCount) this.lastEventTime = time;
    this.eventCount = bytes[1];
    // A meter that stands still repeats its last page.
    if (time - this.lastEventTime >= STANDSTILL) this.take(0, 0);
    else this.take(wordAt(bytes, 6), bytes[3]);
  }
}

export class ANTBikePowerStandardCrankTorquePageHandler extends PowerPageHandler implements PageHandler {
  private readonly calculator = new TorquePowerDataCalculator(this.context.now());

  onANTMessageReceived(page: ReceivedPage): void {
    if (!isPowerPage(page, PageID.StandardCrankTorque_0x12)) return;
    this.calculator.update(page.time, readTorqueTotals(page.bytes));
    this.take(this.calculator.power, this.calculator.rpm);
  }
}

export class ANTBikePowerStandardWheelTorquePageHandler extends PowerPageHandler implements PageHandler {
  speed: number | undefined = undefined;

  private readonly calculator = new TorquePowerDataCalculator(this.context.now());

  constructor(context: PageContext) {
    super(context);
    makeObservable(this, { speed: observable });
  }

  get supportsSpeed(): boolean {
    return this.speed !== undefined;
  }

  onANTMessageReceived(page: ReceivedPage): void {
    if (!isPowerPage(page, PageID.StandardWheelTorqueOnly_0x11) || !isPowerMeter(this.context)) return;
    this.calculator.update(page.time, readTorqueTotals(page.bytes));
    const { power, rpm } = this.calculator;
    this.take(power, page.bytes[3]);
    if (rpm !== undefined)
      this.speed = below(LIMITS.speed, calculateSpeed(rpm, DefaultWheelCircumference)) ?? this.speed;
  }
}

export class ANTBikePowerCtfPageHandler implements PageHandler {
  private readonly calculator = new CrankTorqueFrequencyCalculator();

  constructor(private readonly context: PageContext) {}

  get power(): number | undefined {
    return this.calculator.power;
  }

  get cadence(): number | undefined {
    return this.calculator.cadence;
  }

  onANTMessageReceived(page: ReceivedPage): void {
    if (!isPowerPage(page, PageID.CrankTorqueFrequency_0x20)) return;
    const [slope, timeStamp, torqueTicks] = [2, 4, 6].map((index) => bigEndianWordAt(page.bytes, index));
    this.calculator.update(
      page.time,
      { eventCount: page.bytes[1], slope, timeStamp, torqueTicks },
      this.context.offset(),
    );
  }
}
