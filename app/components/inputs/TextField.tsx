import { takeAllDigits } from '@platform/keyboard/keyboard';
import { createContext, type Ref, useContext, useEffect, useImperativeHandle, useRef, useState } from 'react';
import {
  type BlurEvent,
  type FocusEvent,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Icon } from '../icons/Icon';
import type { GlyphName } from '../icons/unicodes';
import { CapsLabel } from '../text/CapsLabel';
import { colors } from '../theme/colors';
import { StyledTextInput } from './StyledTextInput';

export interface TextFieldProps extends Omit<TextInputProps, 'style'> {
  readonly label?: string;
  readonly icon?: GlyphName;
  readonly inputStyle?: StyleProp<TextStyle>;
  /** The style of the frame. */
  readonly style?: StyleProp<ViewStyle>;
  readonly ref?: Ref<TextInput>;
}

/** True inside a field whose value is invalid. */
export const InvalidField = createContext(false);

/** A field of several lines is at least this high for each of its lines and one more. */
const LINE_ROOM = 14;

/** A field with its label. It grows to fill its parent, so give it a parent of its own. */
export default function TextField(props: TextFieldProps) {
  const {
    label,
    icon,
    editable = true,
    numberOfLines = 1,
    inputStyle,
    style,
    onFocus,
    onBlur,
    ref,
    accessibilityLabel,
    accessibilityHint,
    importantForAccessibility,
    ...rest
  } = props;
  const isInvalid = useContext(InvalidField);
  const input = useRef<TextInput>(null);
  const [isFocused, setIsFocused] = useState(false);
  useImperativeHandle(ref, () => input.current!, []);
  const isNumber = rest.inputMode === 'numeric' || rest.inputMode === 'decimal';
  useEffect(() => {
    if (isNumber) takeAllDigits(input.current);
  }, [isNumber]);

  const handleFocus = (event: FocusEvent) => {
    setIsFocused(true);
    onFocus?.(event);
  };
  const handleBlur = (event: BlurEvent) => {
    setIsFocused(false);
    onBlur?.(event);
  };
  // A press on the label, the icon or the padding means the input too.
  const focusInput = () => {
    if (editable && !input.current?.isFocused()) input.current?.focus();
  };

  return (
    <View
      importantForAccessibility={importantForAccessibility}
      onClick={focusInput}
      style={[
        styles.frame,
        isFocused && styles.focused,
        isInvalid && styles.invalid,
        isInvalid && isFocused && styles.invalidFocused,
        style,
      ]}
    >
      <View aria-disabled={!editable} style={[styles.content, !editable && styles.dimmed]}>
        {label ? <CapsLabel text={label} level="small" style={styles.label} /> : null}
        <View style={styles.row}>
          <StyledTextInput
            // The label goes on the input, because a screen reader ignores it on the frame.
            accessibilityLabel={accessibilityLabel || label || rest.placeholder}
            accessibilityHint={accessibilityHint}
            aria-invalid={isInvalid}
            {...rest}
            ref={input}
            editable={editable}
            onFocus={handleFocus}
            onBlur={handleBlur}
            style={[styles.input, numberOfLines > 1 && { minHeight: LINE_ROOM * (numberOfLines + 1) }, inputStyle]}
          />
          {icon && <Icon name={icon} size={12} color="grey9" />}
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    flex: 1,
    backgroundColor: 'transparent',
    borderWidth: 1,
    borderRadius: 2,
    borderColor: colors.grey6,
    paddingVertical: 12,
    paddingHorizontal: 16,
    cursor: 'auto',
  },
  // The border doubles in width, because a change of grey alone cannot be seen from the saddle.
  focused: { borderColor: colors.grey9, boxShadow: `inset 0 0 0 1px ${colors.grey9}` },
  invalid: { borderColor: colors.red2 },
  invalidFocused: { boxShadow: `inset 0 0 0 1px ${colors.red2}` },
  content: { flexGrow: 1 },
  dimmed: { opacity: 0.4 },
  // A label that is too long for its field continues on a second line.
  label: { lineHeight: 14, marginTop: -1.5, marginBottom: 6.5 },
  row: { flexDirection: 'row', alignItems: 'center', flexGrow: 1 },
  // It grows from nothing, so that a field in a row needs no more room than its label.
  input: { width: 0 },
});
