import { readDimensions, type Size } from '@platform/device/dimensions';
import { isTablet } from '@platform/device/startFlags';

/** At most one side is limited; the other follows from the ratio. */
export type SizeLimit =
  | { readonly maxWidth?: number; readonly maxHeight?: undefined }
  | { readonly maxWidth?: undefined; readonly maxHeight?: number };

const TABLET_LIMIT = { maxHeight: 800 };

/** The largest box of a ratio (width over height) that fits the window and the limit. */
export function getViewDimensions(ratio: number, limit: SizeLimit = {}, room = readDimensions().window): Size {
  const { maxWidth = Infinity, maxHeight = Infinity } = limit;
  const width = Math.min(room.width, maxWidth, Math.min(room.height, maxHeight) * ratio);
  return { width, height: width / ratio };
}

/** The largest box in the window that has its shape when held upright. */
export function getPortraitViewDimensions(window: Size): Size {
  const { width, height } = window;
  return getViewDimensions(Math.min(width, height) / Math.max(width, height), isTablet ? TABLET_LIMIT : {}, window);
}
