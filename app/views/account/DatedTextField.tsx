/*
 * Wraps a text field and lays the date of the last change over its lower right corner.
 */
import TextField, { type TextFieldProps } from '@app/components/inputs/TextField';
import { BodyText } from '@app/components/text/BodyText';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import type { DateTime } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';

/**
 * `style` is left out because the outer View takes none; the remaining props go to the inner
 * field.
 */
export interface DatedTextFieldProps extends Omit<TextFieldProps, 'style'> {
  readonly label: string;
  readonly value: string;
  /** When the value last changed. */
  readonly updatedDate?: DateTime | null;
}

export function DatedTextField({ label, value, updatedDate, accessibilityLabel, ...rest }: DatedTextFieldProps) {
  const { withLocaleAndTz } = useDateFormatter();
  // Without a date this is empty, which drops both the visible date and its spoken part.
  const date = updatedDate ? withLocaleAndTz(updatedDate, 'll') : '';
  // The visible date is hidden from screen readers, so it is spoken here instead, as in "FTP: 250,
  // updated on" and the date.
  const described = date ? `${label}: ${value}, ${tStr('updated on')} ${date}` : `${label}: ${value}`;
  return (
    <View>
      <TextField {...rest} label={label} value={value} accessibilityLabel={accessibilityLabel || described} />
      {date ? <BodyText aria-hidden level="micro" text={date} color="grey9" style={styles.date} /> : null}
    </View>
  );
}

/**
 * Touches pass through the date to the field beneath it.
 */
const styles = StyleSheet.create({
  date: { position: 'absolute', right: 16, bottom: 12, pointerEvents: 'none' },
});
