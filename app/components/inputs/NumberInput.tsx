import { writeForEditing } from '@app/core/translation/writeNumber';
import { useState } from 'react';
import TextField, { type TextFieldProps } from './TextField';

export interface NumberInputProps extends Omit<TextFieldProps, 'value' | 'onChangeText'> {
  readonly number: number | null | undefined;
  /** Replaces what is no valid number when the field is left. */
  readonly defaultNumber?: number;
  readonly isValid?: (value: number) => boolean;
  /** Applied to the number when the field is left, before it is judged. */
  readonly transform?: (value: number) => number;
  /** The value is null while the field is empty, and final when the field is left. */
  readonly onNumberChange: (value: number | null, isFinal: boolean) => void;
}

export function NumberInput(props: NumberInputProps) {
  const {
    number,
    defaultNumber = 0,
    isValid = () => true,
    transform = (value) => value,
    onNumberChange,
    onBlur,
    ...rest
  } = props;
  // A text such as "1." stays as typed until the field is left.
  const [typed, setTyped] = useState<string | null>(null);

  const type = (text: string) => {
    setTyped(text);
    if (text.trim() === '') onNumberChange(null, false);
    else if (Number.isFinite(Number(text)) && String(Number(text)) === text) onNumberChange(Number(text), false);
  };
  const leave: TextFieldProps['onBlur'] = (event) => {
    // Tabbing through the field without typing leaves its value alone.
    if (typed !== null) {
      const value = typed.trim() === '' ? NaN : transform(Number(typed.replace(',', '.')));
      onNumberChange(Number.isFinite(value) && isValid(value) ? value : defaultNumber, true);
    }
    setTyped(null);
    onBlur?.(event);
  };
  return (
    <TextField
      inputMode="decimal"
      {...rest}
      value={typed ?? writeForEditing(number ?? '')}
      onChangeText={type}
      onBlur={leave}
    />
  );
}

export interface WholeNumberInputProps extends Omit<NumberInputProps, 'defaultNumber' | 'isValid' | 'transform'> {
  /** A number out of range falls back to this one. */
  readonly min?: number;
  readonly max?: number;
}

export function WholeNumberInput({ min = 0, max = Infinity, ...rest }: WholeNumberInputProps) {
  return (
    <NumberInput
      inputMode="numeric"
      selectTextOnFocus
      {...rest}
      defaultNumber={min}
      transform={Math.trunc}
      isValid={(value) => value >= min && value <= max}
    />
  );
}
