/*
 * A timer stores eased progress from 0 to 1, and the render multiplies it by the target, so a new
 * target rescales the count without restarting it.
 */
import { prefersReducedMotion } from '@platform/device/motion';
import { useEffect, useState } from 'react';

const STEP_MS = 33;

/** Counts from 0 to the target in whole numbers, slowing down as it arrives. */
export function useCountUp(target: number, duration: number, isRunning = true): number {
  const [progress, setProgress] = useState(0);
  useEffect(() => {
    if (!isRunning || prefersReducedMotion) return undefined;
    const start = performance.now();
    const timer = setInterval(() => {
      const elapsed = Math.min(1, (performance.now() - start) / duration);
      // Halfway through the duration this gives 1 - 0.5 ** 3 = 0.875, so a target of 200 already
      // shows 175.
      setProgress(1 - (1 - elapsed) ** 3);
      if (elapsed === 1) clearInterval(timer);
    }, STEP_MS);
    return () => clearInterval(timer);
  }, [duration, isRunning]);
  return prefersReducedMotion ? target : Math.round(target * progress);
}
