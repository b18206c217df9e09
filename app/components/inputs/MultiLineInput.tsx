import type { TextStyle } from 'react-native';
import TextField, { type TextFieldProps } from './TextField';

// The field grows with its text instead of scrolling it.
const growing = { fieldSizing: 'content', resize: 'none' } as TextStyle;

/** The return key starts a new line. */
export function MultiLineInput({ inputStyle, ...rest }: TextFieldProps) {
  return (
    <TextField
      multiline
      numberOfLines={4}
      textAlignVertical="top"
      scrollEnabled={false}
      returnKeyType="default"
      submitBehavior="newline"
      {...rest}
      inputStyle={[growing, inputStyle]}
    />
  );
}
