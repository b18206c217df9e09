/** A browser moves a view only from a place that it has worked out: call this between the first style and the second. */
export function computeStyles(): void {
  void document.body.offsetWidth;
}

/** The device is set to show as little movement as possible. */
export const prefersReducedMotion: boolean =
  typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches;
