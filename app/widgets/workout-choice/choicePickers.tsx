/*
 * Draws two controlled pickers, one for duration and one for difficulty, on top of BasicPicker.
 * The caller owns the options and the selected value, and a choice is only reported through
 * onChange. In each picker, inputRenderer draws the field from the label that it is given, while
 * the children are the rows of the list.
 */
import { Icon } from '@app/components/icons/Icon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerInput } from '@app/components/picker/PickerInput';
import { PickerItem, type PickerItemProps } from '@app/components/picker/PickerItem';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';
import type { DurationOptionType } from './choiceOptions';

export interface ChoicePickerProps {
  readonly options: readonly DurationOptionType[];
  readonly selectedValue: number;
  readonly onChange: (value: number) => void;
}

export interface DurationPickerProps extends ChoicePickerProps {
  readonly size?: 'default' | 'small';
  readonly testID?: string;
}

export function DurationPicker({ options, selectedValue, onChange, size, testID }: DurationPickerProps) {
  // The titles are translated during the render, so a change of language has to cause a new one.
  // The option labels arrive as finished strings, and the caller has to rebuild those.
  useSubscribeToLanguageChanges();
  // The small form has no visible label, so the title and the accessibility label are what name
  // it.
  const look = size === 'small' ? { style: styles.small, inputStyle: styles.smallText } : { label: tStr('Duration') };
  // This is undefined when selectedValue is not among the options, hence the optional chaining
  // below.
  const selected = options.find(({ value }) => value === selectedValue);
  return (
    <BasicPicker
      title={tStr('Workout Duration')}
      accessibilityLabel={`${tStr('Duration picker')}, ${selected?.label ?? ''}`}
      testID={testID}
      selectedValue={selectedValue}
      onSelectedValueChange={onChange}
      inputRenderer={({ selectedLabel }) => (
        <PickerInput {...look} value={selectedLabel} testId="WorkoutAlternateDurationSelect" />
      )}
    >
      {options.map(({ value, label, isDisabled }) => (
        <PickerItem key={value} value={value} label={label} isDisabled={isDisabled} />
      ))}
    </BasicPicker>
  );
}

/**
 * The picker and its rows must agree on this height, so both take it from here. It leaves room for
 * a second line of text.
 */
const DIFFICULTY_ITEM_HEIGHT = 56;

export function DifficultyPicker({ options, selectedValue, onChange }: ChoicePickerProps) {
  useSubscribeToLanguageChanges();
  return (
    <BasicPicker
      title={tStr('Workout Difficulty Rating')}
      pickerItemHeight={DIFFICULTY_ITEM_HEIGHT}
      selectedValue={selectedValue}
      onSelectedValueChange={onChange}
      inputRenderer={({ selectedLabel }) => (
        <PickerInput label={tStr('Difficulty')} value={selectedLabel} testId="WorkoutAlternateDifficultySelect" />
      )}
    >
      {options.map((option) => (
        <DifficultyItem key={option.value} {...option} />
      ))}
    </BasicPicker>
  );
}

/**
 * The sub-label is taken out of the props and drawn here, as a second line under the label. The
 * trim() drops a blank one, such as the single space of the recovery option, which would otherwise
 * take up an empty line. A selected row shows both texts in bold and a checkmark.
 */
function DifficultyItem({ subLabel, ...item }: PickerItemProps & { readonly subLabel?: string }) {
  const weight = item.isSelected ? 'bold' : undefined;
  return (
    <PickerItem {...item} height={DIFFICULTY_ITEM_HEIGHT} style={styles.item}>
      <View>
        <BodyText text={item.label} level="small" color="grey12" weight={weight} />
        {subLabel?.trim() ? <BodyText text={subLabel} level="micro" color="grey9" weight={weight} /> : null}
      </View>
      {item.isSelected && <Icon name="checkmark" color="green" size={16} />}
    </PickerItem>
  );
}

/**
 * In item, space-between moves the checkmark to the far end of the row.
 */
const styles = StyleSheet.create({
  small: { minHeight: 30, paddingVertical: 0, paddingHorizontal: 12 },
  smallText: { fontSize: 14 },
  item: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
