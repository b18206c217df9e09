// The main pages of a bicycle power meter. Each handler's readings are observable.

import { makeObservable, observable } from 'mobx';
import { DefaultWheelCircumference } from '../../../model/CompositeDevice';
import { calculateSpeed } from '../../../model/sensors';
import { bigEndianWordAt, byteAt, type Page, wordAt } from '../../fec/fecMessage';
import { DeviceType, PageIDForBicyclePower as PageID } from '../antPlusProfiles';
import { CrankTorqueFrequencyCalculator, STANDSTILL, TorquePowerDataCalculator, type TorqueTotals } from './counters';
import { below, LatestReading, LIMITS, type PageContext, type PageHandler, type ReceivedPage } from './PageHandler';

function isPowerPage({ deviceTypeId, pageNumber }: ReceivedPage, id: PageID): boolean {
  return deviceTypeId === DeviceType.BicyclePower_0x0B && pageNumber === id;
}

/** A trainer may broadcast as a power meter too, but it is not one. */
function isPowerMeter({ connection }: PageContext): boolean {
  return connection.channelConfig.deviceTypeId === DeviceType.BicyclePower_0x0B;
}

function readTorqueTotals(bytes: Page): TorqueTotals {
  return { eventCount: byteAt(bytes, 1), period: wordAt(bytes, 4), torque: wordAt(bytes, 6) };
}

interface PowerReadings {
  readonly power?: number;
  readonly cadence?: number;
}

/**
 * Judges the two values separately, so an unknown cadence of 0xff is dropped while the power
 * beside it stays. A power of 1999 passes and 2000 does not.
 */
function sound(power: number | undefined, cadence: number | undefined): PowerReadings {
  return { power: below(LIMITS.power, power), cadence: below(LIMITS.cadence, cadence) };
}

abstract class PowerPageHandler implements PageHandler {
  power: number | undefined = undefined;
  cadence: number | undefined = undefined;

  /**
   * Two memories, because cadence may go missing and expire while power keeps arriving.
   */
  private readonly latest = { power: new LatestReading(), cadence: new LatestReading() };

  constructor(protected readonly context: PageContext) {
    makeObservable(this, { power: observable, cadence: observable });
  }

  onANTMessageReceived(page: ReceivedPage): void {
    // A page of another kind proves that the meter is there, but not that its last watts still hold.
    const { power, cadence }: PowerReadings = this.accepts(page) ? this.read(page) : {};
    // Runs for other pages too, with undefined: that is what lets a value expire once it has
    // reached the silence limit.
    this.power = this.latest.power.update(page.time, power);
    this.cadence = this.latest.cadence.update(page.time, cadence);
  }

  /**
   * `read` advances event counts and totals, so it runs only on pages that pass this check.
   */
  protected abstract accepts(page: ReceivedPage): boolean;
  protected abstract read(page: ReceivedPage): PowerReadings;
}

export class ANTBikePowerStandardPowerOnlyPageHandler extends PowerPageHandler {
  private eventCount = 0;
  /**
   * Field initialisers run after the base constructor, so `context` is already set. Starting from
   * the present rather than 0 keeps the first page from looking like a standstill.
   */
  private lastEventTime = this.context.now();

  protected accepts(page: ReceivedPage): boolean {
    return isPowerPage(page, PageID.StandardPowerOnly_0x10) && isPowerMeter(this.context);
  }

  protected read({ bytes, time }: ReceivedPage): PowerReadings {
    const eventCount = byteAt(bytes, 1);
    // With an unchanged count, the page's watts still hold after 2999 ms; at 3000 ms both readings
    // become 0, though the bytes may still carry the old ones.
    if (eventCount !== this.eventCount) this.lastEventTime = time;
    this.eventCount = eventCount;
    // A meter that stands still repeats its last page.
    return time - this.lastEventTime >= STANDSTILL ? sound(0, 0) : sound(wordAt(bytes, 6), bytes[3]);
  }
}

export class ANTBikePowerStandardCrankTorquePageHandler extends PowerPageHandler {
  private readonly calculator = new TorquePowerDataCalculator(this.context.now());

  protected accepts(page: ReceivedPage): boolean {
    return isPowerPage(page, PageID.StandardCrankTorque_0x12);
  }

  protected read({ bytes, time }: ReceivedPage): PowerReadings {
    this.calculator.update(time, readTorqueTotals(bytes));
    // The events are turns of the crank, so their rate is the cadence. One event over a period of
    // 1365 gives 2048 * 60 / 1365 = 90, and a torque advance of 849 gives 128π * 849 / 1365 = 250
    // W.
    return sound(this.calculator.power, this.calculator.rpm);
  }
}

export class ANTBikePowerStandardWheelTorquePageHandler extends PowerPageHandler {
  speed: number | undefined = undefined;

  private readonly calculator = new TorquePowerDataCalculator(this.context.now());

  constructor(context: PageContext) {
    super(context);
    makeObservable(this, { speed: observable });
  }

  /**
   * Once true it stays true, because a speed out of range leaves the last one in place.
   */
  get supportsSpeed(): boolean {
    return this.speed !== undefined;
  }

  protected accepts(page: ReceivedPage): boolean {
    return isPowerPage(page, PageID.StandardWheelTorqueOnly_0x11) && isPowerMeter(this.context);
  }

  protected read({ bytes, time }: ReceivedPage): PowerReadings {
    this.calculator.update(time, readTorqueTotals(bytes));
    const { power, rpm } = this.calculator;
    // Here the rate is that of the wheel, so it gives the speed, and the cadence has to come from
    // byte 3 of the page.
    if (rpm !== undefined)
      this.speed = below(LIMITS.speed, calculateSpeed(rpm, DefaultWheelCircumference)) ?? this.speed;
    return sound(power, bytes[3]);
  }
}

export class ANTBikePowerCtfPageHandler extends PowerPageHandler {
  private readonly calculator = new CrankTorqueFrequencyCalculator();

  protected accepts(page: ReceivedPage): boolean {
    return isPowerPage(page, PageID.CrankTorqueFrequency_0x20);
  }

  protected read({ bytes, time }: ReceivedPage): PowerReadings {
    // This page holds its words in big-endian order, unlike the other power pages.
    const totals = {
      eventCount: byteAt(bytes, 1),
      slope: bigEndianWordAt(bytes, 2),
      timeStamp: bigEndianWordAt(bytes, 4),
      torqueTicks: bigEndianWordAt(bytes, 6),
    };
    // The offset is read anew for each page, so a new calibration counts from the next one. At
    // 1000 ticks per second, an offset of 500 and a slope of 200, the torque is (1000 - 500) / 20
    // = 25 Nm.
    this.calculator.update(time, totals, this.context.offset());
    return this.calculator;
  }
}
