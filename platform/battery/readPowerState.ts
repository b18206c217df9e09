/**
 * Takes a single reading from the browser's battery interface and puts it in the form of a
 * PowerState, without following later changes.
 */
export interface PowerState {
  /** From 0 to 1. */
  readonly batteryLevel: number;
  readonly batteryState: 'charging' | 'unplugged';
  /** A page cannot learn this. */
  readonly lowPowerMode: 'unknown';
}

declare global {
  interface Navigator {
    getBattery?(): Promise<{ readonly level: number; readonly charging: boolean }>;
  }
}

export async function readPowerState(): Promise<PowerState> {
  // The function is async, so callers get this as a rejected promise.
  if (!navigator.getBattery) throw new Error('This browser does not report the battery');
  const { level, charging } = await navigator.getBattery();
  return { batteryLevel: level, batteryState: charging ? 'charging' : 'unplugged', lowPowerMode: 'unknown' };
}
