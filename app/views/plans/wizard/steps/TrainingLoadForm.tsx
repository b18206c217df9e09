/*
 * Asks one question whose answer is the press itself: a box stores its load and answers the step
 * in the same call, so the page needs no footer button.
 */
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useBlueprint } from '../BlueprintContext';
import { BlueprintPage } from '../BlueprintPage';
import { BoxButton, BoxGroup } from '../BoxButton';
import { TRAINING_LOAD_STEP_INDEX } from '../WizardSteps';

/**
 * Labels are functions so that they are translated at render time and not when the module loads.
 * Two options read "Low", which is why the load serves as key and selection mark. It is also
 * shown, as in "4-5 hours".
 */
const volumeOptions = [
  { label: () => tStr('Low'), load: '0-3' },
  { label: () => tStr('Low'), load: '4-5' },
  { label: () => tStr('Mid'), load: '6-9' },
  { label: () => tStr('High'), load: '10+' },
] as const;

export const TrainingLoadForm = observer(function TrainingLoadForm() {
  const blueprint = useBlueprint();
  return (
    <BlueprintPage title={tStr('How many hours per week have you trained in the last six weeks?')}>
      <BoxGroup isRow={isTablet}>
        {volumeOptions.map(({ label, load }) => (
          <BoxButton
            key={load}
            title={label()}
            text={`${load} ${tStr('hours')}`}
            isSelected={load === blueprint.form.values.load}
            onPress={() => blueprint.answer(TRAINING_LOAD_STEP_INDEX, { load })}
            style={isTablet && { flex: 1 }}
          />
        ))}
      </BoxGroup>
    </BlueprintPage>
  );
});
