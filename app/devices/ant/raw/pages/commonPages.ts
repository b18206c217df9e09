// The pages that all ANT+ profiles share. Each handler's values are observable.

import { makeObservable, observable } from 'mobx';
import { byteAt, type Page, wordAt } from '../../fec/fecMessage';
import { CommonPageID, DeviceType, RequestDataPageCommandType } from '../antPlusProfiles';
import type { PageContext, PageHandler, ReceivedPage } from './PageHandler';

const MOST_REQUESTS = 5;
/** Milliseconds. */
const REQUEST_PAUSE = 1000;
/** How often the device is to send the page, in case one is lost. */
const REPETITIONS = 4;
/**
 * Checked against the type of the channel, not that of the page that came in.
 */
const ANSWER_REQUESTS: readonly number[] = [DeviceType.BicyclePower_0x0B, DeviceType.FitnessEquipment_0x11];

/**
 * Keeps bits 4 to 6 and drops the rest: 0xB5 is 1011 0101, so the result is 011, or 3.
 */
export function readBatteryStatus(byte: number): number {
  return (byte >> 4) & 0b111;
}

interface LogLines {
  readonly request: string;
  readonly receipt: string;
  readonly failure: string;
}

/** A page that a device sends only about twice a minute, unless it is asked for it. */
abstract class RequestedPage implements PageHandler {
  private hasArrived = false;
  private requests = 0;
  /**
   * Makes the first request due at once, whatever the clock says.
   */
  private lastRequestTime = -Infinity;
  private isRequesting = false;

  constructor(
    private readonly context: PageContext,
    private readonly id: CommonPageID,
    private readonly lines: LogLines,
  ) {}

  /**
   * Called each time the page arrives, asked for or not, so the values follow later changes.
   */
  protected abstract read(bytes: Page): void;

  /**
   * Requests have no timer of their own: the device's other pages drive them, so a silent device
   * is not asked.
   */
  onANTMessageReceived({ pageNumber, bytes, time }: ReceivedPage): void {
    if (pageNumber === this.id) {
      if (!this.hasArrived) this.context.logger.log(this.lines.receipt, this.context.connection.channelConfig, bytes);
      this.hasArrived = true;
      this.read(bytes);
    } else if (this.isRequestDue(time)) {
      void this.request(time);
    }
  }

  private isRequestDue(time: number): boolean {
    const { channelNumber, channelConfig } = this.context.connection;
    if (this.hasArrived || this.isRequesting || channelNumber === undefined) return false;
    // After a request at 0 ms, a page at 1000 ms is too early for the next one, and a page at 1001
    // ms is not. The fifth request is the last.
    const isDue = this.requests < MOST_REQUESTS && time - this.lastRequestTime > REQUEST_PAUSE;
    return isDue && ANSWER_REQUESTS.includes(channelConfig.deviceTypeId);
  }

  /** Only one request waits at a time, because a trainer's targets wait in the same queue. */
  private async request(time: number): Promise<void> {
    const { connection, logger } = this.context;
    // Counted before the send, so a request that fails uses up one of the five as well.
    this.requests++;
    this.lastRequestTime = time;
    this.isRequesting = true;
    logger.log(this.lines.request, connection.channelConfig);
    const command = RequestDataPageCommandType.RequestDataPage_0x01;
    // The second argument lets `send` find out whether the page has come in meanwhile. A failure
    // is caught here because nobody awaits this method, and because the flag below has to be
    // lowered in either case, or no further request would be due.
    await connection
      .send(
        [CommonPageID.REQUEST_PAGE_0x46, 0xff, 0xff, 0xff, 0xff, REPETITIONS, this.id, command],
        () => this.hasArrived,
      )
      .catch((failure: unknown) => logger.log(this.lines.failure, failure));
    this.isRequesting = false;
  }
}

export class ANTBatteryStatusStat extends RequestedPage {
  batteryStatus: number | undefined = undefined;

  constructor(context: PageContext) {
    super(context, CommonPageID.BatteryStatus_0x52, {
      request: 'Requesting Battery Status from device',
      receipt: 'Received Battery Status from device',
      failure: 'Error requesting Battery Status',
    });
    // A subclass field exists only once `super` has returned, so the base constructor could not
    // make it observable.
    makeObservable(this, { batteryStatus: observable });
  }

  protected read(bytes: Page): void {
    this.batteryStatus = readBatteryStatus(byteAt(bytes, 7));
  }
}

export class ANTManufacturersInformationStat extends RequestedPage {
  hardwareRevision: number | undefined = undefined;
  manufacturerId: number | undefined = undefined;
  modelNumber: number | undefined = undefined;

  constructor(context: PageContext) {
    super(context, CommonPageID.ManufacturersData_0x50, {
      request: "Request Manufacturer's Information",
      receipt: "Got Manufacturer's Information",
      failure: "Error requesting Manufacturer's Information",
    });
    makeObservable(this, { hardwareRevision: observable, manufacturerId: observable, modelNumber: observable });
  }

  protected read(bytes: Page): void {
    this.hardwareRevision = bytes[3];
    this.manufacturerId = wordAt(bytes, 4);
    this.modelNumber = wordAt(bytes, 6);
  }
}

export class ANTProductInformationStat extends RequestedPage {
  softwareRevision: number | undefined = undefined;

  constructor(context: PageContext) {
    super(context, CommonPageID.ProductionInformation_0x51, {
      request: 'Requesting Product Information',
      receipt: 'Got Product Information',
      failure: 'Error requesting Product Information',
    });
    makeObservable(this, { softwareRevision: observable });
  }

  protected read(bytes: Page): void {
    const [supplemental, main] = [byteAt(bytes, 2), byteAt(bytes, 3)];
    // A supplemental byte of 0xff means that there is none, and a main byte of 23 then reads 2.3.
    // With a supplemental byte of 5 it reads (2300 + 5) / 1000 = 2.305.
    this.softwareRevision = supplemental === 0xff ? main / 10 : (100 * main + supplemental) / 1000;
  }
}

export class ANTErrorDescriptionPageHandler implements PageHandler {
  constructor(private readonly context: PageContext) {}

  onANTMessageReceived({ pageNumber, bytes }: ReceivedPage): void {
    if (pageNumber === CommonPageID.ErrorDescription_0x57) this.context.logger.log('ANTErrorDescriptionPage', bytes);
  }
}
