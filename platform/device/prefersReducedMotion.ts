/** The device is set to show as little movement as possible. */
export const prefersReducedMotion: boolean =
  typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches;
