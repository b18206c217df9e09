/** With 0, resolves on a later turn of the event loop, so that the screen can draw in between. */
export function delay(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** Rejects with "timed out" when the work takes longer. The work itself goes on. */
export async function withTimeOut<Value>(work: Promise<Value>, milliseconds: number): Promise<Value> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeOut = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(new Error('timed out')), milliseconds);
  });
  return Promise.race([work, timeOut]).finally(() => clearTimeout(timer));
}

/** The length of one frame. */
export function fpsToMs(framesPerSecond: number): number {
  return 1000 / framesPerSecond;
}
