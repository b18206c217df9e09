/*
 * Shows a date of birth as three pickers in a row, for month, day and year, each of which may
 * still be empty. The component keeps no state: it draws the value it is given, and a pick hands
 * the parent a copy with one part replaced. One array describes the pickers and one loop draws
 * them, with the name of a part serving as key of the value, as style and as test id. The days on
 * offer follow from the month and year in the value, so a change of either alters that list at the
 * next render.
 */
import { spokenName } from '@app/components/buttons/spokenName';
import { PickerField } from '@app/components/picker/PickerField';
import { useContainer } from '@app/core/container/useContainer';
import { todayOf } from '@app/core/dates/StoredDay';
import { IDateServiceType } from '@app/core/translation/DateService';
import { tStr } from '@app/core/translation/tStr';
import type { BirthDate } from '@app/domain/member/biometricRules';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

const numbered = (value: number) => ({ value, label: String(value) });
/**
 * While no year is chosen, 29 February must stay on offer, so the days are counted in a leap year.
 */
const LEAP_YEAR = 2000;
/** The list of years opens here, so that nobody scrolls through decades. */
const USUAL_AGE = 40;

export const BirthDateField = observer(function BirthDateField(props: {
  readonly value: BirthDate;
  readonly onChange: (value: BirthDate) => void;
}) {
  const { value, onChange } = props;
  const dates = useContainer(IDateServiceType);
  const months = dates.getMonths();
  // Months count from 0, as in the options below, and the first one stands in while none is
  // chosen. If day 31 is set and the month changes to one of 30 days, 31 exceeds the length of
  // this list and is appended as a disabled option.
  const days = dates.getDays(months[value.month ?? 0]!, value.year ?? LEAP_YEAR).map(numbered);
  // A day that the newly picked month lacks stays on screen, beside the message about it.
  const strayDay = value.day !== null && value.day > days.length ? [{ ...numbered(value.day), isDisabled: true }] : [];
  // The order here is the order on screen. The const assertion keeps each part a literal type,
  // which lets it index both the value and the styles.
  const parts = [
    {
      part: 'month',
      title: tStr('Select Month'),
      label: tStr('Date of Birth'),
      options: months.map((label, month) => ({ value: month, label })),
    },
    { part: 'day', title: tStr('Select Day'), label: tStr('Day'), options: [...days, ...strayDay] },
    {
      part: 'year',
      title: tStr('Select Year'),
      label: tStr('Year'),
      options: dates.getYears().toReversed().map(numbered),
      opensAt: todayOf().year() - USUAL_AGE,
    },
  ] as const;
  return (
    <View role="group" aria-label={tStr('Date of Birth')} style={styles.parts}>
      {parts.map(({ part, ...field }) => (
        <View key={part} style={styles[part]}>
          <PickerField
            {...field}
            accessibilityLabel={`${spokenName(field.label, field.title)} ${field.options.find((option) => option.value === value[part])?.label ?? ''}`.trim()}
            alwaysOnTop
            testID={`birth-${part}`}
            value={value[part]}
            onChange={(picked) => onChange({ ...value, [part]: picked })}
          />
        </View>
      ))}
    </View>
  );
});

/**
 * The flex numbers share out the width, the most to the month, which shows a name and not a
 * number. An automatic minimum width stops a part from shrinking below its content, so the parts
 * wrap where the row is too narrow.
 */
const styles = StyleSheet.create({
  // A label of two lines must not part the values.
  parts: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', gap: 8 },
  month: { flex: 45, minWidth: 'auto' },
  day: { flex: 25, minWidth: 'auto' },
  year: { flex: 30, minWidth: 'auto' },
});
