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

/** Without a ratio, the box has the shape of the window held upright. */
export function getPortraitViewDimensions(ratio?: number): Size {
  const { width, height } = readDimensions().window;
  return getViewDimensions(ratio ?? Math.min(width, height) / Math.max(width, height), isTablet ? TABLET_LIMIT : {});
}
