/*
 * Asks how much interval training the rider has done, and passes the pressed card's level to the
 * blueprint as the answer to this step.
 */
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { useBlueprint } from '../BlueprintContext';
import { PlanExperienceLevel } from '../BlueprintForm';
import { BlueprintPage } from '../BlueprintPage';
import { BoxButton, BoxGroup } from '../BoxButton';
import { EXPERIENCE_STEP_INDEX } from '../WizardSteps';

/**
 * A function rather than a constant, so the texts are translated at each render and not once when
 * the module loads.
 */
function experienceCards() {
  const { New, Low, Mid, High } = PlanExperienceLevel;
  return [
    { experience: New, title: tStr('Beginner'), text: tStr("I'm new to interval training") },
    { experience: Low, title: tStr('Intermediate'), text: tStr("I've done some interval training") },
    { experience: Mid, title: tStr('Advanced'), text: tStr("I've done a lot of interval training") },
    { experience: High, title: tStr('Expert'), text: tStr("I've competed at a national level") },
  ];
}

/**
 * Until there is an answer, experience is undefined and no card is selected. The level is taken
 * out of the card before the spread, so BoxButton receives only the texts from it.
 */
export const ExperienceForm = observer(function ExperienceForm() {
  const blueprint = useBlueprint();
  return (
    <BlueprintPage
      title={tStr('Choose your training experience.')}
      description={tStr('Based on your previous selections we recommend starting the low experience training plan.')}
    >
      <BoxGroup>
        {experienceCards().map(({ experience, ...texts }) => (
          <BoxButton
            key={experience}
            {...texts}
            isSelected={experience === blueprint.form.values.experience}
            onPress={() => blueprint.answer(EXPERIENCE_STEP_INDEX, { experience })}
          />
        ))}
      </BoxGroup>
    </BlueprintPage>
  );
});
