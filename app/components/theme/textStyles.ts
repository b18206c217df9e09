/*
 * Builds the heading styles once, when the module loads, so the choice between tablet and phone
 * sizes is not made again while the app runs.
 */
import { isTablet } from '@platform/device/startFlags';
import { boldFace, extraBoldFace } from './fonts';

/**
 * The sizes follow the spread, so they win over any of the same name in the face.
 */
const bold = (fontSize: number, lineHeight: number) => ({ ...boldFace, fontSize, lineHeight, letterSpacing: 0.25 });

/** The scale of headings. The first three are larger on tablets. */
export const textStyles = {
  heading1: {
    ...extraBoldFace,
    fontSize: isTablet ? 56 : 40,
    lineHeight: isTablet ? 68 : 48,
    letterSpacing: 0.5,
  },
  heading2: isTablet ? bold(36, 44) : bold(32, 40),
  heading3: isTablet ? bold(28, 36) : bold(26, 32),
  heading4: bold(24, 28),
  heading5: bold(20, 24),
  heading6: bold(18, 24),
  heading7: bold(16, 22),
  heading8: bold(14, 22),
} as const;
