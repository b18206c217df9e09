/** With 0, resolves on a later turn of the event loop, so that the screen can draw in between. */
export function delay(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** The length of one frame. */
export function fpsToMs(framesPerSecond: number): number {
  return 1000 / framesPerSecond;
}
