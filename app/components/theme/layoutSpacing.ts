import { isTablet } from '@platform/device/startFlags';

export const LAYOUT_SPACING_TABLET = 40;
export const LAYOUT_SPACING_MOBILE = 24;

/** Outer padding and side margins of a screen's content. */
export const LAYOUT_SPACING = isTablet ? LAYOUT_SPACING_TABLET : LAYOUT_SPACING_MOBILE;
