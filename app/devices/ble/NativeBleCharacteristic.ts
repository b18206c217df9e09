/*
 * Adapts a peripheral's characteristic to the interface that the GATT code uses, passing read
 * bytes to the inherited `onNewValue` and choosing the kind of write.
 */
import type { PeripheralCharacteristic } from '@platform/bluetooth/BluetoothCentral';
import type { Clock } from '../model/Clock';
import { BaseBleCharacteristic } from './gatt/BaseBleCharacteristic';
import type { GattCharacteristic } from './gatt/GattDevice';

/** A characteristic of a Bluetooth peripheral. Its operations fail once its connection has ended. */
export class NativeBleCharacteristic extends BaseBleCharacteristic implements GattCharacteristic {
  constructor(
    readonly remote: PeripheralCharacteristic,
    serviceUuid: string,
    clock: Clock,
    private readonly onSeen: () => void,
  ) {
    super(remote.uuid, serviceUuid, remote.properties, clock);
  }

  get sendsValues(): boolean {
    return this.properties.isNotifiable || this.properties.isIndicatable;
  }

  async read(): Promise<void> {
    // A failed read rejects here, so it neither changes the value nor counts as a sign of the
    // device.
    this.onNewValue(await this.remote.read());
    this.onSeen();
  }

  write(bytes: Uint8Array): Promise<void> {
    const { remote } = this;
    // If both kinds are allowed, the acknowledged one wins.
    return this.properties.isWritableWithResponse
      ? remote.writeWithResponse(bytes)
      : remote.writeWithoutResponse(bytes);
  }
}
