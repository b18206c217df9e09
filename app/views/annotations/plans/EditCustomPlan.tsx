/*
 * Edits a custom plan's name, FTP assessment and masters setting in one side panel form. The
 * controls write their changes into the shared form state, and the footer button submits it. The
 * save runs inside runFormSubmitFn, whose panel state is passed on to the form's frame. The panels
 * close only after the editor has saved, so a failed save leaves the entries in place.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { useClick } from '@app/components/analytics/useClick';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import { useForm } from '@app/components/forms/useForm';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import TextField from '@app/components/inputs/TextField';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { CustomPlanEditor } from '@app/domain/plans/custom/CustomPlanEditor';
import type { BlueprintFetchResult } from '@app/domain/plans/custom/PlanPreview';
import { isTriathlon } from '@app/domain/scheduling/PlanEvent';
import { EDIT_CUSTOM_PLAN_KEY } from '@app/slots/scheduling';
import { FtpEvaluationModePicker } from '@app/widgets/plans/FtpEvaluationModePicker';
import { useState } from 'react';
import { MastersPlanToggle } from './MastersPlanToggle';

export interface EditCustomPlanProps {
  readonly customPlanId: string;
  /**
   * Already fetched by whoever opens the form. The starting values are read from it, so there is
   * no loading state here.
   */
  readonly plan: BlueprintFetchResult;
}

export function EditCustomPlan({ customPlanId, plan }: EditCustomPlanProps) {
  useSubscribeToLanguageChanges();
  useSendScreenViewEvent('edit_plan');
  const editor = useContainer(CustomPlanEditor);
  const click = useClick();
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  const closePanels = useClosePanels();
  // Computed once, on the first render. Later renders keep the same object even if plan changes,
  // so the form and the masters toggle go on comparing with the values the rider started from.
  const [initialValues] = useState(() => editor.valuesOf(plan));
  const form = useForm({
    initialValues,
    onSubmit: (values, before) =>
      runFormSubmitFn(async () => {
        // The earlier values go along with the entered ones, so the editor can tell what was
        // changed. If this rejects, the next line is skipped and the panels stay open.
        await editor.save(customPlanId, values, before);
        closePanels();
      }),
  });
  // Each control passes form.change just its own field, so the change must be merged into the
  // other values and not replace them. The plan's discipline and whether it is under way are used
  // only by the masters toggle, to decide which explanation and note to show.
  return (
    <SidePanelForm
      title={tStr('Edit Plan')}
      formState={form}
      sidePanelState={sidePanelState}
      sidePanelKey={EDIT_CUSTOM_PLAN_KEY}
      footer={{ type: 'back-and-success', button2: { text: tStr('Update'), onPress: click('update', form.submit) } }}
    >
      <FormFields>
        <ScrollingFormItem id="name">
          <TextField
            label={tStr('Plan Name')}
            value={form.values.name}
            onChangeText={(name) => form.change({ name })}
          />
        </ScrollingFormItem>
        <FtpEvaluationModePicker
          parent="planEditor"
          mode={form.values.ftpEvaluationMode}
          onFtpEvaluationModeChanged={(ftpEvaluationMode) => form.change({ ftpEvaluationMode })}
        />
        <MastersPlanToggle
          isEnabled={form.values.isMastersPlan}
          initiallyEnabled={initialValues.isMastersPlan}
          isTriPlan={isTriathlon(plan.Input.discipline)}
          planIsUnderway={editor.isUnderWay(plan)}
          onEnabledChanged={(isMastersPlan) => form.change({ isMastersPlan })}
        />
      </FormFields>
    </SidePanelForm>
  );
}
