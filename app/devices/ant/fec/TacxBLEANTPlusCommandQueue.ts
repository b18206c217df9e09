import { BASIC_RESISTANCE_PAGE, CALIBRATION_PAGE, TARGET_POWER_PAGE } from './commandPages';
import { makeMessage, type Page, page, TACX_FEC_OVER_BLE_CHANNEL } from './fecMessage';

/** A trainer takes about four commands a second, so the newest target never waits much longer than that second. */
const MOST_WAITING_TARGETS = 4;

function isTarget(message: Uint8Array): boolean {
  return page(message) === TARGET_POWER_PAGE || page(message) === BASIC_RESISTANCE_PAGE;
}

function isCalibrationRequest(message: Uint8Array): boolean {
  return page(message) === CALIBRATION_PAGE;
}

/** The commands that wait for the Bluetooth tunnel, oldest first. The oldest targets give way to newer ones. */
export class TacxBLEANTPlusCommandQueue {
  private queue: Uint8Array[] = [];

  get count(): number {
    return this.queue.length;
  }

  enqueue({ datatype, content }: { datatype: number; content: Page }): void {
    this.queue.push(makeMessage(datatype, TACX_FEC_OVER_BLE_CHANNEL, content));
    if (this.queue.filter(isTarget).length > MOST_WAITING_TARGETS) this.queue.splice(this.queue.findIndex(isTarget), 1);
  }

  dequeue(): Uint8Array | undefined {
    return this.queue.shift();
  }

  forgetCalibration(): void {
    this.queue = this.queue.filter((message) => !isCalibrationRequest(message));
  }

  /** A trainer that comes back gets its present target anew. The rider's weight goes only once, so that stays. */
  onDisconnected(): void {
    this.queue = this.queue.filter((message) => !isCalibrationRequest(message) && !isTarget(message));
  }
}
