/*
 * Offers two ways to pick one value from a list, with the same props, so that a screen can switch
 * between a field that opens a list and a row of buttons. Neither keeps the choice itself: the
 * caller passes the current value in and gets the new one through onChange.
 */
import Button from '@app/components/buttons/Button';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { BasicPicker, type BasicPickerProps } from '@app/components/picker/BasicPicker';
import { PickerInput } from '@app/components/picker/PickerInput';
import { PickerItem } from '@app/components/picker/PickerItem';
import { colors } from '@app/components/theme/colors';
import { StyleSheet, View } from 'react-native';

export interface Option<Value> {
  readonly value: Value;
  readonly label: string;
}

export interface ChoiceProps<Value> {
  readonly title: string;
  readonly options: readonly Option<Value>[];
  /**
   * Null and undefined both mean that nothing is chosen yet.
   */
  readonly value: Value | null | undefined;
  readonly onChange: (value: Value) => void;
}

/** A field that opens the list of its options. */
export function ChoicePicker<Value extends number>(
  props: ChoiceProps<Value> & Pick<BasicPickerProps, 'isDisabled' | 'testID'>,
) {
  // The title stays in the remaining props as well, so it reaches both the picker and the label of
  // its input. Values are numbers here because they also serve as React keys.
  const { options, value, onChange, ...rest } = props;
  return (
    <BasicPicker
      {...rest}
      selectedValue={value ?? undefined}
      onSelectedValueChange={onChange}
      inputRenderer={({ selectedLabel }) => <PickerInput label={props.title} value={selectedLabel} />}
    >
      {options.map((option) => (
        <PickerItem key={option.value} {...option} />
      ))}
    </BasicPicker>
  );
}

/** All options side by side, so that one press chooses. */
export function ChoiceButtons<Value>({ title, options, value, onChange }: ChoiceProps<Value>) {
  // The chosen option is found with ===, so values that are objects must be the same instances.
  // Labels serve as keys and must differ within a list.
  return (
    <View role="group" aria-label={title} style={styles.buttons}>
      {options.map((option) => (
        <Button
          key={option.label}
          size="small"
          text={option.label}
          isActive={option.value === value}
          aria-pressed={option.value === value}
          style={[styles.button, option.value === value ? styles.chosen : styles.other]}
          onPress={() => onChange(option.value)}
        />
      ))}
    </View>
  );
}

/**
 * The buttons share the width equally, and the minimum height keeps them easy to hit in spite of
 * their small size.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 8 },
  button: { flex: 1, minHeight: MIN_TOUCH_SIDE, paddingHorizontal: 4 },
  chosen: { backgroundColor: colors.grey5 },
  other: { borderColor: colors.grey6 },
});
