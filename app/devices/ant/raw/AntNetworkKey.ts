import { inject } from '@app/core/container/inject';
import { SecureStoreType } from '@app/core/system/platformTokens';
import { makeObservable, observableRef, runInAction } from 'mobx';

const ENTRY = 'ant-network-key';

/** Eight bytes in hexadecimal, with or without "0x", blanks, commas, colons or braces. Null for anything else. */
export function parseNetworkKey(text: string | null | undefined): number[] | null {
  const digits = text?.replace(/0x|[\s,:{}-]/gi, '') ?? '';
  if (!/^[\da-f]{16}$/i.test(digits)) return null;
  return Array.from({ length: 8 }, (_, index) => parseInt(digits.slice(2 * index, 2 * index + 2), 16));
}

/**
 * The key of the ANT+ network is licensed, so it is not part of this code. The operator may put one into the build. A
 * key that the rider enters takes precedence, and is kept with this device's secrets. It must never reach a log.
 * Observable.
 */
export class AntNetworkKey {
  static readonly singleton = true;

  bytes: readonly number[] | null;

  constructor(
    private readonly secrets = inject(SecureStoreType),
    operatorsKey: string | undefined = import.meta.env.VITE_ANT_NETWORK_KEY,
  ) {
    this.bytes = parseNetworkKey(operatorsKey);
    makeObservable(this, { bytes: observableRef });
  }

  async load(): Promise<void> {
    const stored = parseNetworkKey(await this.secrets.get(ENTRY));
    if (stored) runInAction(() => (this.bytes = stored));
  }

  async save(text: string): Promise<void> {
    const bytes = parseNetworkKey(text);
    if (!bytes) throw new Error('An ANT+ network key has 8 bytes');
    await this.secrets.set(ENTRY, text);
    runInAction(() => (this.bytes = bytes));
  }
}
