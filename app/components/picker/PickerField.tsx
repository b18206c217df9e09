/*
 * Turns an array of options into a BasicPicker with PickerItem rows and a PickerInput as its
 * field. The caller owns the value: it selects the row, the label of that row comes back through
 * `inputRenderer` as the text of the field, and a new choice leaves through `onChange`.
 */
import { BasicPicker, type BasicPickerProps } from './BasicPicker';
import { PickerInput } from './PickerInput';
import { PickerItem, type PickerValue } from './PickerItem';

export interface PickerOption<Value extends PickerValue> {
  readonly value: Value;
  readonly label: string;
  readonly isDisabled?: boolean;
}

export interface PickerFieldProps<Value extends PickerValue> extends Pick<
  BasicPickerProps,
  'isDisabled' | 'opensAt' | 'testID' | 'alwaysOnTop' | 'accessibilityLabel'
> {
  /** The title of the list, and the field's label unless it has its own. */
  readonly title: string;
  readonly label?: string;
  readonly placeholder?: string;
  /**
   * The values also serve as React keys, so no two options may share one.
   */
  readonly options: readonly PickerOption<Value>[];
  /**
   * Null and undefined both mean that nothing is chosen. Then, as with a value that no option has,
   * the field gets an empty text.
   */
  readonly value: Value | null | undefined;
  readonly onChange: (value: Value) => void;
}

/** A picker with its usual field and plain rows. */
export function PickerField<Value extends PickerValue>(props: PickerFieldProps<Value>) {
  const { title, label = title, placeholder, options, value, onChange, ...picker } = props;
  return (
    <BasicPicker
      {...picker}
      title={title}
      selectedValue={value ?? undefined}
      onSelectedValueChange={onChange}
      inputRenderer={({ selectedLabel }) => (
        <PickerInput label={label} placeholder={placeholder} value={selectedLabel} />
      )}
    >
      {options.map((option) => (
        <PickerItem key={option.value} value={option.value} label={option.label} isDisabled={option.isDisabled} />
      ))}
    </BasicPicker>
  );
}
