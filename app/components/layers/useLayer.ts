import { enterLayer, focusedElement, keepFocus, leaveLayer } from '@platform/focus/layerFocus';
import { ignoreSecondPress } from '@platform/touch/secondPress';
import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';

/**
 * Makes a view a layer. When it opens, the focus moves into it; when it closes, the focus returns to where it was. When
 * `content` changes, the focused element may be gone, and the focus then moves to the view. After each of these
 * changes, the second half of a double tap is ignored.
 */
export function useLayer(view: RefObject<View | null>, isOpen: boolean, content?: unknown): void {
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
    return () => {
      ignoreSecondPress();
      setTimeout(() => leaveLayer(element));
    };
  }, [isOpen, view]);
  useLayoutEffect(() => {
    if (!isOpen) return;
    ignoreSecondPress();
    setTimeout(() => keepFocus(view.current));
  }, [isOpen, view, content]);
}
