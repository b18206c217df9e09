/*
 * Wraps the platform's text input with the app's font, colours and keyboard defaults. Props from
 * the caller follow the defaults and can replace them, while the caller's style is merged after
 * the base style and passed through `scaleText`.
 */
import type { Ref } from 'react';
import { TextInput, type TextInputProps, type TextStyle } from 'react-native';
import { scaleText } from '../text/scaleText';
import { colors } from '../theme/colors';
import { regularFontFamily } from '../theme/fonts';
import { MAX_TEXT_SCALING_FACTOR } from '../theme/layoutConstants';

export interface StyledTextInputProps extends TextInputProps {
  readonly ref?: Ref<TextInput>;
}

/** The bare input of the kit's fields. Its frame shows the focus. */
export function StyledTextInput({ style, ...rest }: StyledTextInputProps) {
  // Both are read without being taken out of `rest`, so the input receives them too. The default
  // multiplier is only given to `scaleText`.
  const { allowFontScaling, maxFontSizeMultiplier = MAX_TEXT_SCALING_FACTOR } = rest;
  return (
    <TextInput
      placeholderTextColor={colors.grey7}
      underlineColorAndroid="transparent"
      keyboardAppearance="dark"
      returnKeyType="done"
      {...rest}
      style={scaleText([input, style], { allowFontScaling, maxFontSizeMultiplier })}
    />
  );
}

/**
 * The cast admits web style values that `TextStyle` does not accept.
 */
const input = {
  flex: 1,
  minWidth: 0,
  padding: 0,
  paddingRight: 8,
  fontFamily: regularFontFamily,
  fontSize: 16,
  color: colors.grey12,
  textOverflow: 'ellipsis',
  outlineStyle: 'none',
} as unknown as TextStyle;
