import { DatePicker, type DatePickerProps } from './DatePicker';
import { DatePickerInput } from './DatePickerInput';

export interface DateFieldProps extends Omit<DatePickerProps, 'inputRenderer'> {
  readonly label?: string;
}

/** A date picker with its usual field. */
export function DateField({ label, ...picker }: DateFieldProps) {
  const field = () => <DatePickerInput label={label} date={picker.selectedDate} isDisabled={picker.disabled} />;
  return <DatePicker {...picker} inputRenderer={field} />;
}
