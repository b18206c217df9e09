/*
 * Enlarges a text style by the device's text scale, within the limits a text sets for itself.
 */
import { textScale } from '@platform/device/textScale';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';

export interface TextScaling {
  readonly allowFontScaling?: boolean;
  readonly maxFontSizeMultiplier?: number | null;
}

/** React Native Web ignores the device's text size, so the kit scales text itself. */
export function scaleText(
  style: StyleProp<TextStyle>,
  scaling: TextScaling = {},
  scale = textScale,
): StyleProp<TextStyle> {
  const { allowFontScaling = true, maxFontSizeMultiplier } = scaling;
  // A cap of 0 or null means no cap. At a scale of 1.5, a cap of 1.2 gives 1.2.
  const factor = !allowFontScaling ? 1 : maxFontSizeMultiplier ? Math.min(scale, maxFontSizeMultiplier) : scale;
  if (factor === 1) return style;
  // Flattening first lets the last size in the list win, so only that one is multiplied.
  const { fontSize, lineHeight, ...rest } = StyleSheet.flatten(style) ?? {};
  return {
    ...rest,
    ...(fontSize !== undefined && { fontSize: fontSize * factor }),
    ...(lineHeight !== undefined && { lineHeight: lineHeight * factor }),
  };
}
