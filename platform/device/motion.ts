/** Forces a style calculation. Call it between two style changes, or the browser skips the transition between them. */
export function computeStyles(): void {
  void document.body.offsetWidth;
}

/** The device is set to show as little movement as possible. */
export const prefersReducedMotion: boolean =
  typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches;
