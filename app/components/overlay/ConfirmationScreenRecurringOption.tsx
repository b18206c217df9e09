/*
 * Shows the possible scopes of a change to a repeating activity as radio buttons. It keeps no
 * selection of its own: a choice goes out through setSelection and shows only once the caller
 * passes it back as activeSelection.
 */
import { messageId, textOf, tStr } from '@app/core/translation/tStr';
import { UpdateSelection } from '@app/domain/scheduling/UpdateSelection';
import { RadioGroup } from '../inputs/RadioGroup';
import { RadioInput } from '../inputs/RadioInput';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

export interface ConfirmationScreenRecurringOptionProps {
  readonly activeSelection: UpdateSelection;
  readonly setSelection: (selection: UpdateSelection) => void;
}

/**
 * This list is built once, at load, so it holds message ids; the texts are looked up at each
 * render and can follow the language.
 */
const options = [
  [UpdateSelection.ThisOnly, messageId('This activity only')],
  [UpdateSelection.ThisAndFuture, messageId('This and future uncompleted activities')],
] as const;

export function ConfirmationScreenRecurringOption({
  activeSelection,
  setSelection,
}: ConfirmationScreenRecurringOptionProps) {
  useSubscribeToLanguageChanges();
  return (
    <RadioGroup choosesByArrow aria-label={tStr('Activities')}>
      {options.map(([selection, text]) => (
        <RadioInput
          key={selection}
          text={textOf(text)}
          isSelected={activeSelection === selection}
          onIsSelectedChange={() => setSelection(selection)}
        />
      ))}
    </RadioGroup>
  );
}
