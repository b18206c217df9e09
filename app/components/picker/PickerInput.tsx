import { StyleSheet, View } from 'react-native';
import TextField, { type TextFieldProps } from '../inputs/TextField';

export interface PickerInputProps extends TextFieldProps {
  readonly testId?: string;
}

/** The usual look of a picker's field. The field around it takes the presses and carries the name. */
export function PickerInput({ testId, ...rest }: PickerInputProps) {
  return (
    <View inert style={styles.still}>
      <TextField icon="arrow-down" testID={testId} {...rest} editable />
    </View>
  );
}

const styles = StyleSheet.create({
  still: { pointerEvents: 'none' },
});
