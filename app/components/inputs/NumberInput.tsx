import { useState } from 'react';
import TextField, { type TextFieldProps } from './TextField';

export interface NumberInputProps extends Omit<TextFieldProps, 'value' | 'onChangeText'> {
  readonly number: number | null;
  /** Replaces what is no valid number when the field is left. */
  readonly defaultNumber?: number;
  readonly isValid?: (value: number) => boolean;
  /** Null while the field is empty. */
  readonly onNumberChange: (value: number | null) => void;
}

export function NumberInput(props: NumberInputProps) {
  const { number, defaultNumber = 0, isValid = () => true, onNumberChange, onBlur, ...rest } = props;
  // A text such as "1." stays as typed until the field is left.
  const [typed, setTyped] = useState<string | null>(null);

  const type = (text: string) => {
    setTyped(text);
    if (text === '') onNumberChange(null);
    else if (Number.isFinite(Number(text)) && String(Number(text)) === text) onNumberChange(Number(text));
  };
  const leave: TextFieldProps['onBlur'] = (event) => {
    if (typed) {
      const value = Number(typed.replace(',', '.'));
      onNumberChange(Number.isFinite(value) && isValid(value) ? value : defaultNumber);
    }
    setTyped(null);
    onBlur?.(event);
  };
  return (
    <TextField inputMode="decimal" {...rest} value={typed ?? String(number ?? '')} onChangeText={type} onBlur={leave} />
  );
}
