import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { useContainer } from '@app/core/container/useContainer';
import { type RefObject, useEffect, useRef } from 'react';
import type { View } from 'react-native';

/** While a screen reader is on, moves the focus to a view each time it becomes the one to use. Needs an observer. */
export function useReaderFocus(isWanted: boolean): RefObject<View | null> {
  const view = useRef<View>(null);
  const shouldFocus = useContainer(AccessibilityService).isScreenReaderEnabled && isWanted;
  useEffect(() => {
    if (!shouldFocus) return undefined;
    // A layer that has just closed first hands the focus back to where it came from.
    const timer = setTimeout(() => view.current?.focus(), 50);
    return () => clearTimeout(timer);
  }, [shouldFocus]);
  return view;
}
