/*
 * Draws a glyph of the icon font as a text element. The name is looked up in `unicodes` for its
 * character, while size and colour become a text style that is scaled together with the caller's
 * own.
 */
import type { Ref } from 'react';
import { Text, type TextProps, type TextStyle } from 'react-native';
import { scaleText } from '../text/scaleText';
import { colors, type ColorName } from '../theme/colors';
import '../theme/fonts';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '../theme/layoutConstants';
import { type GlyphName, unicodes } from './unicodes';

export interface IconProps extends TextProps {
  readonly name?: GlyphName;
  readonly size?: number;
  readonly color?: ColorName | '';
  readonly temp?: boolean;
  readonly ref?: Ref<Text>;
}

const glyphStyle: TextStyle = { fontFamily: 'VelantorIcons', fontWeight: 'normal' };

export function Icon(props: IconProps) {
  const { name = 'bicycle', size = 16, color = 'grey9', temp = false, style, ...rest } = props;
  // Both stay in `rest` as well, so the text element receives what the caller gave and `scaleText`
  // works with the same settings.
  const { maxFontSizeMultiplier = MAX_TEXT_SCALING_FACTOR_SMALL, allowFontScaling } = rest;
  // `temp` wins over any colour. Leaving `color` out gives `grey9`, while an empty string gives
  // `grey10`.
  const own = [glyphStyle, { fontSize: size, color: colors[temp ? 'temp' : color || 'grey10'] }];
  // A glyph says nothing to a screen reader unless its caller names it.
  const role = rest.accessibilityLabel && !rest.accessibilityRole && !rest.role ? 'img' : undefined;
  // `rest` is spread after `aria-hidden` and `role`, so a caller can replace either; `style` comes
  // last and already contains the caller's.
  return (
    <Text
      aria-hidden={!rest.accessibilityLabel}
      role={role}
      {...rest}
      style={scaleText([own, style], { allowFontScaling, maxFontSizeMultiplier })}
    >
      {unicodes[name]}
    </Text>
  );
}
