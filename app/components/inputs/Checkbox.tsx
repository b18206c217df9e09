/*
 * Draws a checkbox or colour swatch with an optional label, the whole row being pressable. It
 * keeps its own checked state, so it flips at once without waiting for the caller, and takes over
 * `isChecked` whenever that prop changes. A press goes through `flip`, which updates the state and
 * then tells the caller.
 */
import { tStr } from '@app/core/translation/tStr';
import { useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  TouchableOpacity,
  type TouchableOpacityProps,
  View,
  type ViewStyle,
} from 'react-native';
import { TouchTarget } from '../buttons/TouchTarget';
import { Icon } from '../icons/Icon';
import { BodyText, type BodyTextLevel } from '../text/BodyText';
import { colors, keepsColors } from '../theme/colors';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

export interface CheckboxProps extends TouchableOpacityProps {
  readonly isChecked?: boolean;
  /** Not called when the caller handles the press itself with `onPress`. */
  readonly onChange?: (isChecked: boolean) => void;
  readonly label?: string;
  readonly labelSize?: BodyTextLevel;
  readonly labelSpacing?: number;
  readonly size?: number;
  readonly theme?: 'light' | 'dark';
  /** Draws a swatch of `color` instead of a box. */
  readonly isAnnotation?: boolean;
  /** A colour value, not a name of the palette. */
  readonly color?: string;
}

/**
 * Remembers the prop beside the current state, to tell a new prop from a flip. Given false, a
 * press stores true with `given` still false, and a render that passes false again keeps the tick.
 * Passing true afterwards stores true for both.
 */
function useChecked(isChecked: boolean) {
  const [state, setState] = useState({ given: isChecked, isChecked });
  // Setting state during the render makes React render again before anything is shown, so the
  // outdated value does not appear. The comparison stops this from looping.
  if (state.given !== isChecked) setState({ given: isChecked, isChecked });
  return [state.isChecked, (next: boolean) => setState({ given: isChecked, isChecked: next })] as const;
}

export function Checkbox(props: CheckboxProps) {
  useSubscribeToLanguageChanges();
  const {
    isChecked: given = false,
    onChange,
    disabled,
    label,
    labelSize = 'micro',
    labelSpacing = 8,
    size = 16,
    theme = 'light',
    isAnnotation = false,
    color = colors.red,
    style,
    ...rest
  } = props;
  const [isChecked, setIsChecked] = useChecked(given);
  const flip = () => {
    setIsChecked(!isChecked);
    onChange?.(!isChecked);
  };
  // A swatch looks the same checked or not, apart from the mark drawn on it.
  const face: StyleProp<ViewStyle> = isAnnotation
    ? [styles.swatch, { backgroundColor: color }]
    : isChecked
      ? styles.checked
      : styles.unchecked;
  // Applied to the box and the label separately, so a style the caller gives the row keeps its
  // full opacity.
  const dimmed = disabled && styles.dimmed;

  // The order of the props matters. A caller's `onPress` in `rest` replaces `flip`, and then the
  // tick changes only through `isChecked`. The role, checked state and hint come after `rest`, so
  // a caller cannot replace them. The mark is three quarters of the box, 12 for the default 16,
  // and ignores font scaling because the box does not grow with the text.
  return (
    <TouchableOpacity
      activeOpacity={0.6}
      onPress={flip}
      accessibilityLabel={label}
      {...rest}
      accessibilityRole="checkbox"
      accessibilityState={{ checked: isChecked }}
      accessibilityHint={tStr({ id: isChecked ? 'Checked' : 'Unchecked' })}
      disabled={disabled}
      style={[styles.row, style]}
    >
      <TouchTarget />
      <View style={[styles.box, { width: size, height: size }, face, dimmed]}>
        {isChecked && (
          <Icon
            name="checkmark-thick"
            size={size * 0.75}
            color={theme === 'light' ? 'white' : 'grey2'}
            allowFontScaling={false}
          />
        )}
      </View>
      {label ? (
        <BodyText
          text={label}
          level={labelSize}
          color={isChecked ? 'white' : 'grey12'}
          style={[styles.label, { marginLeft: labelSpacing }, dimmed]}
        />
      ) : null}
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  box: { alignItems: 'center', justifyContent: 'center', borderRadius: 2 },
  // In a rider's own colours, the mark on it stays dark too.
  swatch: { ...keepsColors, '--text': colors.grey2 } as object,
  checked: { backgroundColor: colors.red, borderWidth: 1, borderColor: colors.red },
  unchecked: { backgroundColor: colors.grey2, borderWidth: 1, borderColor: colors.grey9 },
  dimmed: { opacity: 0.4 },
  label: { flexShrink: 1 },
});
