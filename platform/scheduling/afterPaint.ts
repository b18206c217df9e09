/** A hidden page paints nothing, so it goes on after this many milliseconds. */
const LONGEST_WAIT = 500;

/** Resolves when the browser has painted what is rendered by now. */
export function afterPaint(): Promise<void> {
  return new Promise((resolve) => {
    globalThis.requestAnimationFrame?.(() => setTimeout(resolve));
    setTimeout(resolve, typeof document === 'undefined' ? 0 : LONGEST_WAIT);
  });
}
