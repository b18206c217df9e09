import { isAndroid } from '@platform/device/startFlags';
import { AccessibilityInfo, findNodeHandle, type View } from 'react-native';

/** The new view must be laid out before the screen reader can go to it. */
const LAYOUT_DELAY = 100;

/** Moves the screen reader to a view that was just shown: given as its reference callback. */
export async function setAccessibilityFocus(view: View | null): Promise<void> {
  // Android's reader finds the new view by itself.
  if (!view || isAndroid) return;
  if (!(await AccessibilityInfo.isScreenReaderEnabled())) return;
  const handle = findNodeHandle(view);
  if (handle) setTimeout(() => AccessibilityInfo.setAccessibilityFocus(handle), LAYOUT_DELAY);
}
