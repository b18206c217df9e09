/*
 * Takes a goal and an end date for a plan without a race. Both are kept in the shared form, and
 * the same submitGoal as on the events page leads on.
 */
import { tStr } from '@app/core/translation/tStr';
import { validateDateRange, validateEndDate } from '@app/domain/events/eventValidation';
import { DisciplinePicker } from '@app/widgets/scheduling/DisciplinePicker';
import { observer } from 'mobx-react-lite';
import { useBlueprint } from '../BlueprintContext';
import { BlueprintField, BlueprintFooterButton, BlueprintPage } from '../BlueprintPage';
import { ExistingPlansList, PlanDateField } from './planDates';

/**
 * A discipline goes through setDiscipline because the usual end date follows it. A date picked
 * here is stored with updateValues and then stays when the discipline changes.
 */
export const NoEventsForm = observer(function NoEventsForm() {
  const blueprint = useBlueprint();
  const { form } = blueprint;
  const { startDate, endDate, discipline, existingPlans } = form.values;
  // Worked out anew at each render. The check of the end date runs only if the range gives no
  // message, so one error at most is shown, and it also disables Next.
  const error =
    validateDateRange(startDate, endDate, existingPlans) ?? validateEndDate(endDate, startDate, existingPlans);
  return (
    <BlueprintPage
      title={tStr('No Events? No Problem.')}
      description={tStr(
        "Enter your primary discipline or training goal to start getting faster. If you don't know, leave it blank.",
      )}
      buttons={
        <BlueprintFooterButton text={tStr('Next')} isDisabled={!!error} onPress={() => void blueprint.submitGoal()} />
      }
    >
      <BlueprintField>
        <DisciplinePicker
          title={tStr('Target Discipline or Goal')}
          type="plan-goal"
          testID="goalPicker"
          discipline={discipline}
          onChange={(chosen) => form.setDiscipline(chosen)}
        />
      </BlueprintField>
      <PlanDateField
        label={tStr('End Date')}
        testID="endDatePicker"
        selectedDate={endDate}
        error={error}
        onSelectedDateChange={(endDate) => form.updateValues({ endDate })}
      />
      <ExistingPlansList />
    </BlueprintPage>
  );
});
