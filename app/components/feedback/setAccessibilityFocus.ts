import { isAndroid } from '@platform/device/startFlags';
import { AccessibilityInfo, findNodeHandle, type View } from 'react-native';

/** The new view must be laid out before the screen reader can go to it. */
const LAYOUT_DELAY = 100;

/** Moves the screen reader to a view that was just shown: given as its reference callback. */
export function setAccessibilityFocus(view: View | null): void {
  // Android's reader finds the new view by itself.
  if (view && !isAndroid) void moveScreenReader(view);
}

async function moveScreenReader(view: View): Promise<void> {
  if (!(await AccessibilityInfo.isScreenReaderEnabled())) return;
  const handle = findNodeHandle(view);
  if (handle) setTimeout(() => AccessibilityInfo.setAccessibilityFocus(handle), LAYOUT_DELAY);
}
