import { OneAtATime } from '../scheduling/OneAtATime';
import type { Timers } from '../timers/Timers';
import type { PeripheralCharacteristic, PeripheralService } from './BluetoothCentral';
import { isNotFound, type WebCharacteristic, type WebGattServer } from './webBluetooth';

/** An operation that takes longer than this many milliseconds will never end, and blocks all that follow it. */
export const OPERATION_TIMEOUT = 15_000;
/** A busy device may fail a write, and take the same one after so many milliseconds. */
const WRITE_PAUSES = [0, 300];

/**
 * One connection to a peripheral. The browser rejects an operation while another is under way, even on a different
 * characteristic, so all of them pass through one queue. Services and characteristics end with their link.
 */
export class GattLink {
  private readonly lifetime = new AbortController();
  private readonly queue = new OneAtATime();
  private abortOperation: ((reason: Error) => void) | null = null;
  /** Ends when the browser is ready for the next operation, whether or not its caller still waits. */
  private underWay: Promise<unknown> = Promise.resolve();
  private readonly monitored: WebCharacteristic[] = [];

  constructor(
    private readonly server: WebGattServer,
    private readonly timers: Timers,
    private readonly onStalled: () => void,
  ) {}

  async services(): Promise<PeripheralService[]> {
    const services = await this.list(() => this.server.getPrimaryServices());
    return services.map((service) => ({
      uuid: service.uuid,
      characteristics: async () => (await this.list(() => service.getCharacteristics())).map((each) => this.wrap(each)),
    }));
  }

  /** Rejects the operation under way and all that wait. */
  close(): void {
    this.lifetime.abort(new Error('The Bluetooth connection has ended'));
    this.abortOperation?.(this.lifetime.signal.reason);
  }

  /** For a link that was closed. False if a subscription could not be ended. */
  async unsubscribe(): Promise<boolean> {
    await this.underWay;
    try {
      for (const characteristic of this.monitored) await characteristic.stopNotifications();
      return true;
    } catch {
      return false;
    }
  }

  private wrap(characteristic: WebCharacteristic): PeripheralCharacteristic {
    const { uuid, properties } = characteristic;
    let listener: ((bytes: Uint8Array) => void) | null = null;
    // A read raises the same event as a notification does.
    let isReading = false;
    characteristic.addEventListener(
      'characteristicvaluechanged',
      () => !isReading && characteristic.value && listener?.(copyOf(characteristic.value)),
      { signal: this.lifetime.signal },
    );
    return {
      uuid,
      properties: {
        isIndicatable: properties.indicate,
        isNotifiable: properties.notify,
        isReadable: properties.read,
        isWritableWithResponse: properties.write,
        isWritableWithoutResponse: properties.writeWithoutResponse,
      },
      read: () =>
        this.enqueue(async () => {
          isReading = true;
          return copyOf(await characteristic.readValue().finally(() => (isReading = false)));
        }),
      writeWithResponse: (bytes) => this.write(() => characteristic.writeValueWithResponse(Uint8Array.from(bytes))),
      writeWithoutResponse: (bytes) =>
        this.write(() => characteristic.writeValueWithoutResponse(Uint8Array.from(bytes))),
      monitor: async (onValue) => {
        listener = onValue;
        await this.enqueue(() => characteristic.startNotifications());
        this.monitored.push(characteristic);
      },
    };
  }

  /** The browser reports an empty list as a failure. */
  private async list<Item>(operation: () => Promise<Item[]>): Promise<Item[]> {
    try {
      return await this.enqueue(operation);
    } catch (failure) {
      if (isNotFound(failure)) return [];
      throw failure;
    }
  }

  /** What is written later waits, so that no old command follows on a newer one. */
  private write(operation: () => Promise<void>): Promise<void> {
    return this.enqueue(async () => {
      for (const pause of WRITE_PAUSES) {
        try {
          return await operation();
        } catch {
          if (pause) await new Promise<void>((end) => void this.timers.setTimeout('GATT write', pause, end));
          this.lifetime.signal.throwIfAborted();
        }
      }
      return operation();
    });
  }

  private enqueue<Result>(operation: () => Promise<Result>): Promise<Result> {
    return this.queue.run(() => this.run(operation));
  }

  private async run<Result>(operation: () => Promise<Result>): Promise<Result> {
    this.lifetime.signal.throwIfAborted();
    const watchdog = this.timers.setTimeout('GATT operation', OPERATION_TIMEOUT, this.onStalled);
    try {
      return await new Promise<Result>((resolve, reject) => {
        this.abortOperation = reject;
        this.underWay = operation().then(resolve, reject);
      });
    } finally {
      watchdog.dispose();
    }
  }
}

function copyOf({ buffer, byteOffset, byteLength }: DataView): Uint8Array {
  return new Uint8Array(buffer, byteOffset, byteLength).slice();
}
