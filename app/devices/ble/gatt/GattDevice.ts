import { observable } from 'mobx';
import type { BaseBleCharacteristic } from './BaseBleCharacteristic';
import { prettyServiceName } from './services';

export interface GattCharacteristic extends BaseBleCharacteristic {
  /** Resolves when the device has accepted the bytes, and rejects when it has not. */
  write(bytes: Uint8Array): Promise<void>;
  /** Resolves when the value has been renewed. */
  read?(): Promise<void>;
}

/** Observable. */
export class GattService {
  readonly characteristics = observable.map<string, GattCharacteristic>({}, { deep: false });

  constructor(readonly uuid: string) {}

  get name(): string {
    return prettyServiceName(this.uuid) ?? '';
  }
}

/** A device whose services the behaviours can use, whatever carries them. Observable. */
export abstract class GattDevice {
  /** Each connection replaces the services and their characteristics, so nobody may keep one beyond it. */
  readonly services = observable.map<string, GattService>({}, { deep: false });

  getCharacteristic(uuid: string): GattCharacteristic | undefined {
    for (const { characteristics } of this.services.values()) {
      const characteristic = characteristics.get(uuid);
      if (characteristic) return characteristic;
    }
    return undefined;
  }
}
