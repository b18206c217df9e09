import Button from '@app/components/buttons/Button';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { BasicPicker, type BasicPickerProps } from '@app/components/picker/BasicPicker';
import { PickerInput } from '@app/components/picker/PickerInput';
import { PickerItem } from '@app/components/picker/PickerItem';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { ToggleSwitch } from '@app/widgets/details/switches';
import { Pressable, StyleSheet, View } from 'react-native';

export interface Option<Value> {
  readonly value: Value;
  readonly label: string;
}

export interface ChoiceProps<Value> {
  readonly title: string;
  readonly options: readonly Option<Value>[];
  readonly value: Value | null | undefined;
  readonly onChange: (value: Value) => void;
}

/** A field that opens the list of its options. */
export function ChoicePicker<Value extends number>(
  props: ChoiceProps<Value> & Pick<BasicPickerProps, 'isDisabled' | 'testID'>,
) {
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

export interface SwitchRowProps {
  readonly label: string;
  /** Only a screen reader gets the label. */
  readonly isLabelHidden?: boolean;
  readonly value: boolean;
  readonly onValueChange: (isOn: boolean) => void;
  readonly disabled?: boolean;
  readonly testID?: string;
}

/** The whole row is the switch: the drawn one is too small for a moving rider. */
export function SwitchRow({ label, isLabelHidden = false, value, onValueChange, disabled, testID }: SwitchRowProps) {
  return (
    <Pressable
      role="switch"
      aria-label={label}
      aria-checked={value}
      disabled={disabled}
      testID={testID}
      style={styles.row}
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
  buttons: { flexDirection: 'row', gap: 8 },
  button: { flex: 1, minHeight: MIN_TOUCH_SIDE, paddingHorizontal: 4 },
  chosen: { backgroundColor: colors.grey5 },
  other: { borderColor: colors.grey6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: MIN_TOUCH_SIDE },
  label: { flex: 1 },
});
