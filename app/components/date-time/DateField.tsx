/*
 * Joins the picker to its field and gives both the same label, date and disabled state, so what is
 * drawn matches what opens.
 */
import { DatePicker, type DatePickerProps } from './DatePicker';
import { DatePickerInput } from './DatePickerInput';

export type DateFieldProps = Omit<DatePickerProps, 'inputRenderer'>;

/** A date picker with its usual field. */
export function DateField({ label, ...picker }: DateFieldProps) {
  const field = () => <DatePickerInput label={label} date={picker.selectedDate} isDisabled={picker.disabled} />;
  return <DatePicker {...picker} label={label} inputRenderer={field} />;
}
