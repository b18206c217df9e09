/*
 * Puts a choice of occurrences into the plain confirmation screen, keeps the current choice in
 * state and hands it to the caller only on confirming.
 */
import { UpdateSelection } from '@app/domain/scheduling/UpdateSelection';
import { useState } from 'react';
import { ConfirmationScreen, type ConfirmationScreenProps } from './ConfirmationScreen';
import { ConfirmationScreenRecurringOption } from './ConfirmationScreenRecurringOption';

export interface ConfirmationRecurringScreenProps extends Omit<ConfirmationScreenProps, 'onConfirm'> {
  readonly onConfirm?: (selection: UpdateSelection) => void;
}

/** A confirmation that also asks which occurrences of a repeating activity are meant. */
export function ConfirmationRecurringScreen({ onConfirm, ...rest }: ConfirmationRecurringScreenProps) {
  // Confirming without touching the options reports this value.
  const [selection, setSelection] = useState(UpdateSelection.ThisOnly);
  // The option element stands before the spread, so a caller can replace it; the confirm handler
  // stands after it, so that the selection is always passed along.
  return (
    <ConfirmationScreen
      optionElement={<ConfirmationScreenRecurringOption activeSelection={selection} setSelection={setSelection} />}
      {...rest}
      onConfirm={() => onConfirm?.(selection)}
    />
  );
}
