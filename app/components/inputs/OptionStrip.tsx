/*
 * Lays out mutually exclusive options as equal segments of one rounded strip. The strip is a
 * `RadioGroup` in a row, and each item is a radio button that shows the `isChecked` it is given
 * and reports a press. Neither part remembers a choice, so the caller must pass the new
 * `isChecked` values after `onPress`.
 */
import { StyleSheet, TouchableOpacity, type ViewProps } from 'react-native';
import { BodyText, type BodyTextLevel } from '../text/BodyText';
import { colors } from '../theme/colors';
import { RadioGroup } from './RadioGroup';

/** A row of options that exclude each other, for a form. Its children are `OptionStrip.Item`s. */
export function OptionStrip({ style, ...rest }: ViewProps) {
  return <RadioGroup choosesByArrow {...rest} style={[styles.strip, style]} />;
}

export interface OptionStripItemProps {
  readonly label: string;
  readonly isChecked: boolean;
  readonly onPress: () => void;
  readonly accessibilityLabel?: string;
  readonly disabled?: boolean;
  readonly level?: BodyTextLevel;
}

// Hung on the strip as a static member, so one import brings both. `onPress`, `accessibilityLabel`
// and `disabled` travel in `rest`, and `disabled` is read again to fade the item.
OptionStrip.Item = function Item({ label, isChecked, level = 'medium', ...rest }: OptionStripItemProps) {
  return (
    <TouchableOpacity
      role="radio"
      aria-checked={isChecked}
      activeOpacity={0.6}
      {...rest}
      style={[styles.item, isChecked && styles.checked, rest.disabled && styles.disabled]}
    >
      <BodyText
        text={label}
        level={level}
        color={isChecked ? 'white' : 'grey9'}
        weight={isChecked ? 'bold' : undefined}
        style={styles.label}
      />
    </TouchableOpacity>
  );
};

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', padding: 2, borderRadius: 6, backgroundColor: colors.grey1 },
  item: { flex: 1, minHeight: 44, alignItems: 'center', justifyContent: 'center', borderRadius: 4 },
  label: { textAlign: 'center' },
  checked: { backgroundColor: colors.grey5 },
  disabled: { opacity: 0.5 },
});
