import { computeStyles, prefersReducedMotion } from '@platform/device/motion';
import { useLayoutEffect, useState } from 'react';
import type { ViewStyle } from 'react-native';

export const easeOut = 'cubic-bezier(0, 0.55, 0.45, 1)';
export const panelEasing = 'cubic-bezier(0, 0, 0.2, 1)';
export const pickerEasing = 'cubic-bezier(0.4, 0, 0.2, 1)';

/** Drawn by the browser's compositor, so it stays smooth while the page builds what is moved. */
export function transition(property: string, duration: number, easing = 'ease-in-out', delay = 0): ViewStyle {
  return {
    transitionProperty: property,
    transitionDuration: `${prefersReducedMotion ? 0 : duration}ms`,
    transitionDelay: `${delay}ms`,
    transitionTimingFunction: easing,
  };
}

/** Moves or fades a view from the given style to its own when it is first drawn. */
export function arrival(from: object, duration: number, easing = 'ease-out', delay = 0): ViewStyle {
  if (prefersReducedMotion) return {};
  return {
    animationKeyframes: { from },
    animationDuration: `${duration}ms`,
    animationDelay: `${delay}ms`,
    animationTimingFunction: easing,
    animationFillMode: 'backwards',
  };
}

/** Follows `isOpen`, but starts false, so that a transition has somewhere to come from. */
export function useHasArrived(isOpen: boolean): boolean {
  const [hasArrived, setHasArrived] = useState(false);
  useLayoutEffect(() => {
    computeStyles();
    setHasArrived(isOpen);
  }, [isOpen]);
  return hasArrived && isOpen;
}
