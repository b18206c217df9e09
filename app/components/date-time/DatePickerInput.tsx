/*
 * Shows a date, or the pattern of a date while there is none, in a text field with a calendar icon
 * laid over its right end. It takes no input itself: the text is worked out from `date` on every
 * render.
 */
import type { DateTime } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { textScale } from '@platform/device/textScale';
import { StyleSheet, View } from 'react-native';
import { Icon } from '../icons/Icon';
import TextField, { type TextFieldProps } from '../inputs/TextField';
import { BodyText } from '../text/BodyText';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '../theme/layoutConstants';
import { useDateFormatter } from '../translation/useDateFormatter';

export interface DatePickerInputProps extends TextFieldProps {
  readonly date?: DateTime | null;
  readonly isDisabled?: boolean;
  readonly dateFormat?: string;
}

/** The field of a date. The picker around it takes the presses and carries the name. */
export function DatePickerInput(props: DatePickerInputProps) {
  const { label = tStr('Date'), date, isDisabled = false, dateFormat = 'L', style, ...rest } = props;
  const { withLocale, localeData } = useDateFormatter();
  // For a format that the locale has no long form of, the format itself serves as the pattern.
  const pattern = localeData().longDateFormat(dateFormat as 'L') || dateFormat;
  // `inert` keeps focus and presses out of the text field, so that the pressable around it is the
  // single control.
  return (
    <View inert style={[styles.frame, style]}>
      <TextField
        {...rest}
        label={label}
        value={date ? withLocale(date, dateFormat) : pattern}
        editable={!isDisabled}
        style={styles.field}
      />
      <View style={styles.select}>
        <Icon name="calendar" size={16} />
        {hasRoomForWords && <BodyText level="small" text={` ${tStr('Select')}`} />}
      </View>
    </View>
  );
}

/** Large text leaves room beside the date for the icon alone. */
const hasRoomForWords = textScale <= MAX_TEXT_SCALING_FACTOR_SMALL;

/**
 * The padding keeps the date clear of the overlay. With the icon alone, 48 is the 16 to the edge,
 * the icon's 16 and 16 of space. `hasRoomForWords` has to be declared above, as this object is
 * built while the module loads.
 */
const styles = StyleSheet.create({
  frame: { pointerEvents: 'none', justifyContent: 'center' },
  field: { paddingRight: hasRoomForWords ? 112 : 48 },
  select: { position: 'absolute', right: 16, flexDirection: 'row', alignItems: 'center', gap: 8 },
});
