/*
 * Shows the kit's waiting, error, success and container pieces in fixed states. Nothing here loads
 * or saves; the states come from props and from a small form object that answers with a constant
 * error. The pieces that need room or contrast to be seen are wrapped in styled Views.
 */
import { Card } from '@app/components/feedback/Card';
import { CircleCheckmark } from '@app/components/feedback/CircleCheckmark';
import { ErrorIcon } from '@app/components/feedback/ErrorIcon';
import { Loading } from '@app/components/feedback/Loading';
import { SavedMessage } from '@app/components/feedback/SavedMessage';
import { Shadow } from '@app/components/feedback/Shadow';
import { SkeletonContent } from '@app/components/feedback/SkeletonContent';
import Spinner from '@app/components/feedback/Spinner';
import { ErrorWrapper } from '@app/components/forms/ErrorWrapper';
import TextField from '@app/components/inputs/TextField';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { StyleSheet, View } from 'react-native';
import { Specimens } from '../Specimens';

/**
 * Stands in for a view model and offers just the one method that is passed to ErrorWrapper here.
 * It lives outside the component, so it stays the same object over all renders.
 */
const form = {
  // Answers by field name and never looks at the input: 'weight' always has one error, any other
  // field an empty list. The 725 in the weight field fits the message, being above 200, but typing
  // 70 would not clear it. The const assertion keeps each error a pair and not a loose array of
  // strings.
  getErrors: (field: string) =>
    field === 'weight' ? [['range', 'Enter a weight between 30 and 200 kg.'] as const] : [],
};

/**
 * Height shows the opposite case to weight: no errors, but a save in progress.
 */
export default function Feedback() {
  return (
    <>
      <Specimens title="Waiting">
        <Spinner />
        <Spinner size={40} foregroundColor="white" />
        <View style={styles.light}>
          <Spinner backgroundColor="dark" />
        </View>
        <View style={styles.box}>
          <Loading label="Loading workouts" backgroundColor="grey3" />
        </View>
        <SkeletonContent>
          <View style={{ width: 140, height: 14, marginBottom: 8 }} />
          <View style={{ width: 90, height: 12 }} />
        </SkeletonContent>
      </Specimens>
      <Specimens title="Fields" stacked>
        <ErrorWrapper viewModel={form} field="weight">
          <TextField label="Weight" defaultValue="725" />
        </ErrorWrapper>
        <ErrorWrapper viewModel={form} field="height" isSaving>
          <TextField label="Height" defaultValue="181" />
        </ErrorWrapper>
      </Specimens>
      <Specimens title="Marks">
        <ErrorIcon size={24} />
        <CircleCheckmark size={24} />
        <SavedMessage />
      </Specimens>
      <Specimens title="Containers">
        {(['default', 'red', 'green'] as const).map((border) => (
          <Card key={border} borderColor={border} style={styles.padded}>
            <BodyText text={border} />
          </Card>
        ))}
        {(['small', 'medium', 'large'] as const).map((size) => (
          <Shadow key={size} size={size} backgroundColor="grey4" style={styles.padded}>
            <BodyText text={size} />
          </Shadow>
        ))}
      </Specimens>
    </>
  );
}

/**
 * The dark spinner gets the grey12 backing, and Loading gets a box of fixed size to fill. The
 * padding and radius are shared by the cards and the shadows.
 */
const styles = StyleSheet.create({
  light: { padding: 8, backgroundColor: colors.grey12 },
  box: { width: 200, height: 120 },
  padded: { padding: 16, borderRadius: 2 },
});
