/*
 * Lets the rider rate an event as race A, B or C. The picker holds no choice of its own: the
 * present one comes in as `racePriority`, and a new one goes out through `onChange`.
 */
import { PickerField } from '@app/components/picker/PickerField';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';

export interface RacePriorityPickerProps {
  readonly racePriority: RacePriority;
  readonly onChange: (priority: RacePriority) => void;
  readonly isDisabled?: boolean;
}

export function RacePriorityPicker({ racePriority, ...picker }: RacePriorityPickerProps) {
  // The texts are looked up during render, so the picker has to follow language changes to keep
  // them current.
  useSubscribeToLanguageChanges();
  return (
    <PickerField
      {...picker}
      title={tStr('Race')}
      placeholder={tStr('Please select a race type')}
      testID="racePriorityPicker"
      value={racePriority}
      options={[
        { value: RacePriority.A, label: tStr('A - Most important event') },
        { value: RacePriority.B, label: tStr('B - Event that supports goal event') },
        { value: RacePriority.C, label: tStr('C - More frequent, less important event') },
      ]}
    />
  );
}
