/*
 * Holds the device awake by two means, the idle timer and the stay-awake for hidden pages, and
 * hands back one function that undoes both.
 */
import type { PlayerServices } from '../model/PlayerServices';

/** Keeps the screen on and a hidden page running, until the returned function is called. */
export function keepAwake(services: PlayerServices): () => void {
  const { platform, logger } = services;
  // Nobody waits for the switch: its outcome goes to the log, and a failure to logFailureOf.
  const switchTimer = (change: Promise<void>, outcome: string) =>
    services.logFailureOf(
      change.then(() => logger.log(outcome)),
      'The idle timer was not switched:',
    );
  switchTimer(platform.idleTimer.disable(), 'Device idle timer disabled (keep-awake)');
  const letSleep = platform.stayAwakeWhileHidden();
  return () => {
    letSleep();
    switchTimer(platform.idleTimer.enable(), 'Device idle timer enabled (no-keep-awake)');
  };
}

export function logBatteryInfo({ platform, logger }: PlayerServices): void {
  // The reading serves the log alone, so a failure to read is logged as well and the caller gets
  // nothing to wait for.
  platform.readPowerState().then(
    ({ batteryLevel, batteryState, lowPowerMode }) =>
      logger.logWithoutIndexing(
        `BatteryInfo: level: ${batteryLevel}, state: ${batteryState}, lowerPowerMode: ${lowPowerMode}`,
      ),
    (failure: unknown) => logger.log('Error getting battery info:', failure),
  );
}
