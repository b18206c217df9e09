// The pages of heart rate, speed and cadence sensors. Each handler's readings are observable.

import { makeObservable, observable } from 'mobx';
import { calculateSpeed } from '../../../model/sensors';
import { byteAt, wordAt } from '../../fec/fecMessage';
import {
  DeviceType,
  HeartRateBackgroundDataPages as HeartRatePage,
  SpeedCadenceBackgroundDataPages as BackgroundPage,
} from '../antPlusProfiles';
import { readBatteryStatus } from './commonPages';
import { RotationData } from './counters';
import type { PageContext, PageHandler, ReceivedPage } from './PageHandler';

/** These sensors do not answer requests. They send their make now and then, in the first half of a page. */
abstract class BackgroundPages {
  manufacturerId: number | undefined = undefined;
  hardwareRevision: number | undefined = undefined;
  softwareVersion: number | undefined = undefined;
  modelNumber: number | undefined = undefined;

  constructor() {
    makeObservable(this, {
      manufacturerId: observable,
      hardwareRevision: observable,
      softwareVersion: observable,
      modelNumber: observable,
    });
  }

  /** The two pages have the same numbers and layout for all three sensors. Tells whether the page was one of them. */
  protected readIdentity({ pageNumber, bytes }: ReceivedPage): boolean {
    if (pageNumber === BackgroundPage.ManufacturerId_0x02) this.manufacturerId = bytes[1];
    else if (pageNumber === BackgroundPage.ProductId_0x03)
      [, this.hardwareRevision, this.softwareVersion, this.modelNumber] = bytes;
    else return false;
    return true;
  }
}

/** A strap off the chest goes on sending, with a rate of 0. After so many such messages in a row its last rate ends. */
const MESSAGES_WITHOUT_RATE = 12;

export class ANTHeartRateStat extends BackgroundPages implements PageHandler {
  heartRate: number | undefined = undefined;
  batteryLevel: number | undefined = undefined;

  private beatCount = -1;
  private messagesWithoutRate = 0;

  constructor() {
    super();
    makeObservable(this, { heartRate: observable, batteryLevel: observable });
  }

  onANTMessageReceived(page: ReceivedPage): void {
    if (page.deviceTypeId !== DeviceType.HeartRate_0x78 || this.readIdentity(page)) return;
    const { bytes } = page;
    if (page.pageNumber === HeartRatePage.BatteryStatus_0x07) {
      const percent = byteAt(bytes, 1);
      this.batteryLevel = percent <= 100 ? percent / 100 : undefined;
      return;
    }
    const [beatCount, heartRate] = [byteAt(bytes, 6), byteAt(bytes, 7)];
    if (beatCount !== this.beatCount && heartRate > 0 && heartRate < 255) this.heartRate = heartRate;
    this.beatCount = beatCount;
    this.messagesWithoutRate = heartRate === 0 ? this.messagesWithoutRate + 1 : 0;
    if (this.messagesWithoutRate >= MESSAGES_WITHOUT_RATE) this.heartRate = undefined;
  }
}

/** The event time and the count of revolutions that follows it. */
function rpmAt(index: number, rotation: RotationData, { bytes, time }: ReceivedPage): number | undefined {
  return rotation.calculateRpm(time, wordAt(bytes, index), wordAt(bytes, index + 2));
}

abstract class RotationSensorPages extends BackgroundPages {
  batteryStatus: number | undefined = undefined;

  private readonly rotation = new RotationData();

  constructor() {
    super();
    makeObservable(this, { batteryStatus: observable });
  }

  /** Every page carries the measurement. The result is in revolutions per minute. */
  protected read(page: ReceivedPage): number | undefined {
    this.readIdentity(page);
    if (page.pageNumber === BackgroundPage.BatteryStatus_0x04)
      this.batteryStatus = readBatteryStatus(byteAt(page.bytes, 3));
    return rpmAt(4, this.rotation, page);
  }
}

export class ANTCadenceStat extends RotationSensorPages implements PageHandler {
  cadence: number | undefined = undefined;

  constructor() {
    super();
    makeObservable(this, { cadence: observable });
  }

  onANTMessageReceived(page: ReceivedPage): void {
    if (page.deviceTypeId === DeviceType.BicycleCadence_0x7A) this.cadence = this.read(page);
  }
}

export class ANTSpeedStat extends RotationSensorPages implements PageHandler {
  speed: number | undefined = undefined;

  constructor(private readonly context: PageContext) {
    super();
    makeObservable(this, { speed: observable });
  }

  onANTMessageReceived(page: ReceivedPage): void {
    if (page.deviceTypeId !== DeviceType.BicycleSpeed_0x7B) return;
    const rpm = this.read(page);
    if (rpm !== undefined) this.speed = calculateSpeed(rpm, this.context.wheelCircumference());
  }
}

export class ANTSpeedCadenceStat implements PageHandler {
  cadence: number | undefined = undefined;
  speed: number | undefined = undefined;

  private readonly crank = new RotationData();
  private readonly wheel = new RotationData();

  constructor(private readonly context: PageContext) {
    makeObservable(this, { cadence: observable, speed: observable });
  }

  onANTMessageReceived(page: ReceivedPage): void {
    if (page.deviceTypeId !== DeviceType.BicycleSpeedAndCadence_0x79) return;
    this.cadence = rpmAt(0, this.crank, page) ?? this.cadence;
    const rpm = rpmAt(4, this.wheel, page);
    if (rpm !== undefined) this.speed = calculateSpeed(rpm, this.context.wheelCircumference());
  }
}
