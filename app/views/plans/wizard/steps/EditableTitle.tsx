/*
 * Shows a title as a button and swaps it for a text field while it is edited. The typed text lives
 * here until editing ends, and the parent hears of it only if the validator accepts it. The title
 * shown is the parent's value, so the parent has to store what onChange reports.
 */
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import TextField from '@app/components/inputs/TextField';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { useState } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';

export interface EditableTitleProps {
  readonly value: string;
  /**
   * Asked when editing ends, not at each key press.
   */
  readonly validator: (text: string) => boolean;
  readonly onChange: (text: string) => void;
}

/** A title that turns into a field when it is pressed. Escape drops what was typed, and so does a refusing validator. */
export function EditableTitle({ value, validator, onChange }: EditableTitleProps) {
  useSubscribeToLanguageChanges();
  // Null means that nothing is being edited. An empty string is a field that the rider has
  // cleared, so the test below compares with null.
  const [typed, setTyped] = useState<string | null>(null);
  if (typed === null) {
    return (
      <TouchableOpacity
        role="button"
        accessibilityLabel={`${tStr('Edit')}, ${value}`}
        onPress={() => setTyped(value)}
        style={styles.row}
      >
        <Heading level={isTablet ? '4' : '7'} text={value} style={styles.title} />
        <Icon name="edit" size={16} color="grey9" />
      </TouchableOpacity>
    );
  }

  // Runs on blur as well as on submit. Refused text is dropped without a message, and the old
  // title returns.
  const finish = () => {
    if (validator(typed)) onChange(typed);
    setTyped(null);
  };
  // Leaves without asking the validator or calling onChange.
  const dropByEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    setTyped(null);
  };
  return (
    <View style={styles.row} onKeyDown={dropByEscape}>
      <TextField
        autoFocus
        accessibilityLabel={tStr('Plan Name')}
        placeholder={tStr('Edit Your Training Plan Name...')}
        returnKeyType="done"
        value={typed}
        onChangeText={setTyped}
        onBlur={finish}
        onSubmitEditing={finish}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: MIN_TOUCH_SIDE },
  title: { flexShrink: 1 },
});
