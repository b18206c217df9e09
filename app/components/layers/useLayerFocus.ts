import { enterLayer, focusedElement, keepFocus, leaveLayer } from '@platform/focus/layerFocus';
import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';

/**
 * Moves the focus into a view when it opens, and back to where it was when it closes. When `content` changes, something
 * else is shown in the view, and what had the focus may be gone.
 */
export function useLayerFocus(view: RefObject<View | null>, isOpen: boolean, content?: unknown): void {
  // The focused element is read during render, because a field in the layer may take the focus as soon as it mounts.
  const opener = useRef<unknown>(null);
  const wasOpen = useRef(false);
  if (isOpen && !wasOpen.current) opener.current = focusedElement();
  wasOpen.current = isOpen;

  // The focus moves after the commit, because the screen beneath can take it only once it is no longer inert.
  useLayoutEffect(() => {
    if (!isOpen) return undefined;
    const element = view.current;
    setTimeout(() => enterLayer(element, opener.current));
    return () => void setTimeout(() => leaveLayer(element));
  }, [isOpen, view]);
  useLayoutEffect(() => {
    setTimeout(() => keepFocus(view.current));
  }, [view, content]);
}
