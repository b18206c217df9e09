export type Orientation = 'portrait' | 'landscape';

/** Some browsers know nothing of orientation, and some cannot lock it. */
const screenOrientation = (): Partial<ScreenOrientation> | undefined =>
  typeof screen === 'undefined' ? undefined : screen.orientation;

export function readOrientation(): Orientation {
  return screenOrientation()?.type?.startsWith('landscape') ? 'landscape' : 'portrait';
}

/** Reports every turn of the device until the returned function is called. */
export function onOrientationChange(listener: (orientation: Orientation) => void): () => void {
  const source = screenOrientation();
  const report = () => listener(readOrientation());
  source?.addEventListener?.('change', report);
  return () => source?.removeEventListener?.('change', report);
}

async function lock(orientation: 'portrait' | 'any'): Promise<void> {
  try {
    await screenOrientation()?.lock?.(orientation);
  } catch {
    // Browsers refuse the lock on desktops and outside full screen. The layouts follow the window in any case.
  }
}

export const lockToPortrait = () => lock('portrait');
export const unlockAllOrientations = () => lock('any');
