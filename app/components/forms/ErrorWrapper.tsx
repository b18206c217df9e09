import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormErrorMessage } from '../feedback/FormErrorMessage';
import { SavedMessage } from '../feedback/SavedMessage';
import { InvalidField } from '../inputs/TextField';
import { colors } from '../theme/colors';

export interface FormErrors<Field extends string = string> {
  /** The field's current errors; the second member of each pair is its message. */
  getErrors(field: Field): readonly (readonly [unknown, string])[];
}

export interface ErrorWrapperProps<Field extends string = string> {
  readonly viewModel: FormErrors<Field>;
  readonly field: Field;
  readonly isSaving?: boolean;
  /** For a row of narrow fields, whose labels leave no room for the "Saved" mark. */
  readonly hasMarkAbove?: boolean;
  readonly label?: string;
  readonly children: ReactElement;
}

/** Shows a field's first error below it, and a "Saved" mark on it while it is being saved. */
export const ErrorWrapper = observer(function ErrorWrapper(props: ErrorWrapperProps) {
  const { viewModel, field, isSaving = false, hasMarkAbove, children } = props;
  const [firstError] = viewModel.getErrors(field);
  return (
    <View>
      <View>
        <InvalidField value={!!firstError}>{children}</InvalidField>
        {isSaving && <View style={styles.frame} />}
        {isSaving && (
          <View style={[styles.saved, hasMarkAbove && styles.above]}>
            <SavedMessage />
          </View>
        )}
      </View>
      {firstError && <FormErrorMessage text={firstError[1]} testID="errorMessage" />}
    </View>
  );
});

const styles = StyleSheet.create({
  frame: {
    ...StyleSheet.absoluteFill,
    borderWidth: 1,
    borderRadius: 2,
    borderColor: colors.green1,
    pointerEvents: 'none',
  },
  saved: { position: 'absolute', top: 8, right: 0, zIndex: 1, pointerEvents: 'none' },
  above: { top: -18 },
});
