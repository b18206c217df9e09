/*
 * Provides the controls for choosing and switching in the workout details. None of them holds
 * state: selection and value come in as props, and a press goes out through the caller's callback.
 * SwitchRow uses ToggleSwitch merely as a picture of the value, and handles the press and the
 * accessible name itself.
 */
import Button, { type ButtonProps } from '@app/components/buttons/Button';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Divider } from '@app/components/feedback/Divider';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { MAX_TEXT_SCALING_FACTOR } from '@app/components/theme/layoutConstants';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Switch, type SwitchProps, View } from 'react-native';

const SIDE_LINE = 20;

/** A frame whose buttons share its width. One of them is selected. */
export function WorkoutDetailsButtonContainer(props: { readonly hideSideLines?: boolean; children: ReactNode }) {
  // The same element is placed on both sides of the frame. With hideSideLines the value is false,
  // which React renders as nothing.
  const line = !props.hideSideLines && <Divider size={SIDE_LINE} color="grey5" />;
  return (
    <View style={styles.row}>
      {line}
      <View style={styles.frame}>{props.children}</View>
      {line}
    </View>
  );
}

/**
 * textStyle stands after the spread props, so a caller cannot change the text colour, which always
 * follows isSelected. style is merged instead, and the caller's part comes last.
 */
export function WorkoutDetailsButton({ isSelected, style, ...rest }: ButtonProps & { readonly isSelected: boolean }) {
  return (
    <Button
      type="basic"
      size="small"
      maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR}
      aria-pressed={isSelected}
      {...rest}
      textStyle={{ color: isSelected ? colors.grey15 : colors.grey7 }}
      style={[styles.button, isSelected && styles.selected, style]}
    />
  );
}

/**
 * The colours stand before the spread props and can be replaced. The caller's style follows the
 * dimming of a disabled switch, so an opacity given there wins.
 */
export function ToggleSwitch({ style, ...rest }: SwitchProps) {
  return (
    <Switch
      trackColor={{ true: colors.green, false: colors.grey6 }}
      thumbColor={colors.white}
      activeThumbColor={colors.white}
      {...rest}
      style={[rest.disabled && styles.disabled, style]}
    />
  );
}

export interface SwitchRowProps {
  readonly label: string;
  /** Only a screen reader gets the label. */
  readonly isLabelHidden?: boolean;
  readonly value: boolean;
  /**
   * Gets the value the rider asks for, not the present one: with value false, a press calls it
   * with true. The row looks the same until the caller passes the new value back in.
   */
  readonly onValueChange: (isOn: boolean) => void;
  readonly disabled?: boolean;
  readonly testID?: string;
}

/** The whole row is the switch: the drawn one is too small for a moving rider. */
export function SwitchRow({ label, isLabelHidden = false, value, onValueChange, disabled, testID }: SwitchRowProps) {
  // The drawn switch has no handler, so it must stay inert and hidden from screen readers.
  // Otherwise it could take a press that then reaches nobody, and the row would be announced as
  // two switches. The label is set as aria-label as well, so the row keeps its name when the
  // visible text is left out.
  return (
    <Pressable
      role="switch"
      aria-label={label}
      aria-checked={value}
      disabled={disabled}
      testID={testID}
      style={styles.switchRow}
      onPress={() => onValueChange(!value)}
    >
      {!isLabelHidden && <BodyText text={label} color={disabled ? 'grey8' : 'grey15'} style={styles.label} />}
      <View inert aria-hidden>
        <ToggleSwitch value={value} disabled={disabled} />
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  switchRow: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: MIN_TOUCH_SIDE },
  label: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  frame: { flex: 1, flexDirection: 'row', padding: 3, borderWidth: 1, borderRadius: 4, borderColor: colors.grey5 },
  button: { flex: 1 },
  selected: { backgroundColor: colors.grey5 },
  disabled: { opacity: 0.6 },
});
