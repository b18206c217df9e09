/*
 * Asks for the plan's name and keeps the rider here until it passes validation. The error is
 * worked out afresh from the form on each render, so the button, the keyboard's submit key and the
 * step's completed mark all follow the same result. Only the visible message waits.
 */
import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import TextField, { InvalidField } from '@app/components/inputs/TextField';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useBlueprint } from '../BlueprintContext';
import { BlueprintField, BlueprintFooterButton, BlueprintPage } from '../BlueprintPage';
import { validatePlanName } from '../blueprintRules';
import { PLAN_NAME_STEP_INDEX } from '../WizardSteps';

export const PlanNameForm = observer(function PlanNameForm() {
  const { form, steps } = useBlueprint();
  // Never returns to false: after the first blur, the message comes and goes with each keystroke.
  const [wasLeft, setWasLeft] = useState(false);
  const error = validatePlanName(form.values.name);
  const shownError = wasLeft ? error : undefined;
  // Marking touches the shared steps, so it has to wait until rendering is over. A name already in
  // the form completes the step without any typing.
  useEffect(() => {
    if (!error) steps.markCompleted(PLAN_NAME_STEP_INDEX);
  }, [error, steps]);
  // The keyboard's submit key gets here without the disabled button in between, hence the second
  // look at the error.
  const submit = () => {
    if (!error) steps.stepForwardFrom(PLAN_NAME_STEP_INDEX);
  };

  return (
    <BlueprintPage
      title={tStr('Name Your Training Plan')}
      description={tStr('Choose a name for your training plan. This will be visible on your Calendar and Career page.')}
      buttons={<BlueprintFooterButton text={tStr('Next')} isDisabled={!!error} onPress={submit} />}
    >
      <BlueprintField>
        <View>
          <InvalidField value={!!shownError}>
            <TextField
              label={tStr('Plan Name')}
              placeholder={tStr('Enter a plan name')}
              value={form.values.name}
              onChangeText={(name) => form.updateValues({ name })}
              onBlur={() => setWasLeft(true)}
              onSubmitEditing={submit}
            />
          </InvalidField>
        </View>
        {shownError && <FormErrorMessage text={shownError} />}
      </BlueprintField>
    </BlueprintPage>
  );
});
