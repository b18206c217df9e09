import { toHexString } from './gatt/bytes';
import type { NativeBleCharacteristic } from './NativeBleCharacteristic';

/** Milliseconds. Sensors notify about as often. */
const PERIOD = 1000;

/**
 * Some speed and cadence sensors never notify, and have to be read. Readings are delivered once one of them differs from
 * the first: a sensor at rest looks the same as a connection that has gone deaf. The first notification ends the reading.
 */
export async function readWhileSilent(
  characteristic: NativeBleCharacteristic,
  deliver: (bytes: Uint8Array) => void,
  signal: AbortSignal,
): Promise<void> {
  let latest = characteristic.raw;
  let hasChanged = false;
  while (latest) {
    await new Promise((resolve) => setTimeout(resolve, PERIOD));
    if (signal.aborted || characteristic.raw !== latest) return;
    const bytes = await characteristic.remote.read().catch(() => null);
    if (signal.aborted || characteristic.raw !== latest) return;
    hasChanged ||= bytes !== null && toHexString(bytes) !== toHexString(latest);
    if (bytes && hasChanged) deliver((latest = bytes));
  }
}
