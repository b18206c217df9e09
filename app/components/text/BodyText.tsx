/*
 * Draws the kit's basic text, on which `CapsLabel` and `Heading` build. It turns level, weight and
 * colour into a style, lays the caller's style over it and hands both to `scaleText`, which fits
 * the result to the device's text size.
 */
import type { Ref } from 'react';
import { Text, type TextProps, type TextStyle } from 'react-native';
import { colors, type ColorName } from '../theme/colors';
import { boldFace, regularFontFamily, semiBoldFace } from '../theme/fonts';
import { scaleText } from './scaleText';

export type BodyTextLevel = 'micro' | 'small' | 'medium' | 'large' | 'extra-large';

export interface BodyTextProps extends TextProps {
  /** Wins over the children unless it is empty. */
  readonly text?: string;
  readonly level?: BodyTextLevel;
  readonly weight?: 'semibold' | 'bold';
  readonly color?: ColorName | '';
  /** Draws the text in the colour of what is not finished. */
  readonly temp?: boolean;
  readonly ref?: Ref<Text>;
}

const levels: Record<BodyTextLevel, TextStyle> = {
  micro: { fontSize: 12, lineHeight: 22 },
  small: { fontSize: 14, lineHeight: 22 },
  medium: { fontSize: 16, lineHeight: 24 },
  large: { fontSize: 18, lineHeight: 28 },
  'extra-large': { fontSize: 20, lineHeight: 30 },
};

/**
 * Keyed by plain strings so that a missing weight, looked up as '', finds nothing and falls back
 * to the regular face.
 */
const faces: Record<string, TextStyle> = { semibold: semiBoldFace, bold: boldFace };
const regularFace: TextStyle = { fontFamily: regularFontFamily };

export function BodyText({ text, children, level = 'medium', weight, color, temp, style, ...rest }: BodyTextProps) {
  // `temp` beats any colour, and an empty colour counts as none and gives `grey12`.
  const own = [levels[level], faces[weight ?? ''] ?? regularFace, { color: colors[temp ? 'temp' : color || 'grey12'] }];
  return (
    <Text {...rest} style={scaleText([own, style], rest)}>
      {text || children}
    </Text>
  );
}
