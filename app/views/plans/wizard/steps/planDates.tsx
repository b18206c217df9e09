// What the steps that ask for the plan's first and last day share.

import Button from '@app/components/buttons/Button';
import { DateField, type DateFieldProps } from '@app/components/date-time/DateField';
import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import { InvalidField } from '@app/components/inputs/TextField';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { useBlueprint } from '../BlueprintContext';
import { BlueprintField, BlueprintTitle } from '../BlueprintPage';
import { box } from '../BoxButton';
import { useQuestion } from '../useQuestion';

/**
 * Takes the error out of the props and passes everything else on to the date field unchanged. The
 * invalid mark and the message depend on the same truthiness test, so they appear and disappear
 * together.
 */
export function PlanDateField({ error, ...field }: DateFieldProps & { readonly error: string | undefined }) {
  return (
    <BlueprintField>
      <InvalidField value={!!error}>
        <DateField {...field} />
      </InvalidField>
      {error && <FormErrorMessage text={error} />}
    </BlueprintField>
  );
}

/** The member's other plans. One that overlaps the new plan can be deleted here. */
export const ExistingPlansList = observer(function ExistingPlansList() {
  const blueprint = useBlueprint();
  const ask = useQuestion();
  const { withLocale } = useDateFormatter();
  // The list comes from the form's values, the same ones that the start date is validated against.
  const { existingPlans } = blueprint.form.values;
  // Has to stay below the hooks, which must run in the same order on each render, even when there
  // is nothing to list.
  if (existingPlans.length === 0) return null;
  return (
    <View style={styles.list}>
      <BlueprintTitle text={tStr('Your Existing Training Plans')} />
      {existingPlans.map((plan) => {
        // Serves as the question's title and as the icon button's accessible name. The message
        // doesn't say which plan is meant, so this is where the rider sees it.
        const title = tStr({ id: 'Delete {planName}', values: { planName: plan.name } });
        // Pressing the icon only opens the question. Cancel, or a press outside the modal, closes
        // it and leaves the plan alone.
        const askToDelete = () =>
          ask({
            title,
            message: tStr('Are you sure you want to delete this training plan? This data will be lost forever.'),
            primaryLabel: tStr('Delete'),
            clickEvent: 'delete',
            // The modal has been told to close by the time this runs, so the deletion goes on
            // without it and nothing here waits for the result.
            onConfirm: () => void blueprint.deleteExistingPlan(plan),
          });
        // Both ends go through the same localized format, without the weekday.
        const dates = [plan.start, plan.end].map((day) => withLocale(day, 'll'));
        return (
          <View key={plan.id} style={[box, styles.card]}>
            <View style={styles.texts}>
              <Heading level="8" text={plan.name} />
              <BodyText level="small" text={dates.join(' - ')} />
            </View>
            <Button isSquare size="small" icon="delete" accessibilityLabel={title} onPress={askToDelete} />
          </View>
        );
      })}
    </View>
  );
});

/**
 * The texts take all the width that is left, which keeps the delete button at the card's edge even
 * with a short name.
 */
const styles = StyleSheet.create({
  list: { gap: 16 },
  card: { flexDirection: 'row', alignItems: 'center', gap: 16, padding: 16 },
  texts: { flex: 1, gap: 4 },
});
