/*
 * Asks for the first day of training and offers, on the same page, to delete plans that stand in
 * its way. Date and existing plans both come from the form, so validation is repeated when either
 * changes, and an overlap error can vanish once the other plan has left the list.
 */
import { tStr } from '@app/core/translation/tStr';
import { earliestDay, validateStartDate } from '@app/domain/events/eventValidation';
import { observer } from 'mobx-react-lite';
import { useBlueprint } from '../BlueprintContext';
import { BlueprintFooterButton, BlueprintPage } from '../BlueprintPage';
import { ExistingPlansList, PlanDateField } from './planDates';

export const StartDateForm = observer(function StartDateForm() {
  const blueprint = useBlueprint();
  const { startDate, existingPlans } = blueprint.form.values;
  // The message shows at once, without waiting for the field to be left, and the same value
  // disables the button.
  const error = validateStartDate(startDate, existingPlans);
  return (
    <BlueprintPage
      title={tStr('Start Date')}
      description={tStr(
        'You can start training for your goal event at any point. If you are currently in the middle of a training plan, select the day you started your current season of training.',
      )}
      buttons={
        <BlueprintFooterButton
          text={tStr('Next')}
          isDisabled={!!error}
          onPress={() => void blueprint.submitStartDate()}
        />
      }
    >
      <PlanDateField
        label={tStr('Start Date')}
        testID="startDatePicker"
        selectedDate={startDate}
        minDate={earliestDay()}
        error={error}
        onSelectedDateChange={(day) => blueprint.form.setStartDate(day)}
      />
      <ExistingPlansList />
    </BlueprintPage>
  );
});
