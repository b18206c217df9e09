import { isTablet } from '@platform/device/startFlags';

/** How far text fields follow a device set to larger text. */
export const MAX_TEXT_SCALING_FACTOR = 1.5;
/** The same for glyphs and for small texts on cards and headers, where room is short. */
export const MAX_TEXT_SCALING_FACTOR_SMALL = 1.2;

/** `LayerLevel` holds those of the other layers. */
export const MODAL_Z_INDEX = 2000;

export const CARD_PADDING = 12;
export const CARD_PADDING_LARGE = 16;

/** A workout's profile on a card. */
export const IMAGE_WIDTH = 120;
export const IMAGE_HEIGHT = 64;

/** Groups of figures on a card, each wide enough for its longest value. */
export const DURATION_WIDTH = 62;
export const DISTANCE_WIDTH = 72;
export const TSS_WIDTH = 28;
export const INTENSITY_FACTOR_WIDTH = 32;
export const KJ_WIDTH = 52;
export const DATA_GROUP_MARGIN = 12;

export const LAYOUT_SPACING_TABLET = 40;
export const LAYOUT_SPACING_MOBILE = 24;

/** Outer padding and side margins of a screen's content. */
export const LAYOUT_SPACING = isTablet ? LAYOUT_SPACING_TABLET : LAYOUT_SPACING_MOBILE;

/** For what stands above or below a form, such as its buttons. It goes away while the keyboard leaves no room for it. */
export const givesWayToKeyboard = { display: 'var(--beside-fields)' } as object;
