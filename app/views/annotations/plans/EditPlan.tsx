/*
 * Lets the rider change how a catalogue plan assesses FTP. The plan is fetched by its calendar
 * group, and its current mode becomes the form's initial value once it arrives. On submit, the
 * chosen mode is compared with the earlier values and sent only if it differs from at least one of
 * them. The request carries the rest of the plan's input along unchanged.
 */
import { useClick } from '@app/components/analytics/useClick';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import { useForm } from '@app/components/forms/useForm';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import type { FtpEvaluationMode } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import { FtpEvaluationModePicker } from '@app/widgets/plans/FtpEvaluationModePicker';

/**
 * Used both by the panel that opens this view and by the form below. The two must agree, so change
 * it only here.
 */
export const EDIT_PLAN_KEY = 'EditPlanView';

interface PlanFormValues {
  /**
   * Null stands for no mode yet, either because the plan has not loaded or because it has none.
   */
  readonly ftpEvaluationMode: FtpEvaluationMode | null;
}

/** Changes how a catalogue plan on the calendar assesses the rider's FTP. */
export function EditPlan({ plannedActivityGroupId }: { readonly plannedActivityGroupId: string }) {
  useSubscribeToLanguageChanges();
  const edits = useContainer(BlueprintService);
  const click = useClick();
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  const { value: plan } = useLoaded(plannedActivityGroupId, (id) => edits.fetchAdHocPlan(id));

  const send = async ({ ftpEvaluationMode }: PlanFormValues, before: readonly PlanFormValues[]) => {
    // Saving before the plan has loaded, or without a mode, is turned into an error, so
    // runFormSubmitFn sees a failed submit and not a silent success.
    if (!plan || ftpEvaluationMode === null)
      throw new Error(tStr('An error occurred while retrieving your custom plan.'));
    const { customPlanId, input } = plan;
    // Skips the request only if the mode equals every earlier one. Say the form opened with A and
    // a save of B got no answer: if before holds A and B, choosing A again is still sent, because
    // B may have been stored.
    if (before.every((each) => each.ftpEvaluationMode === ftpEvaluationMode)) return;
    // The spread keeps the other inputs as they were fetched, and the mode comes last so that it
    // replaces the old one.
    await edits.updateCustomPlanFtpEvaluationMode({ customPlanId, plan: { Input: { ...input, ftpEvaluationMode } } });
  };
  const form = useForm<PlanFormValues>({
    initialValues: { ftpEvaluationMode: plan?.input.ftpEvaluationMode ?? null },
    onSubmit: (values, before) => runFormSubmitFn(() => send(values, before)),
  });
  return (
    <SidePanelForm
      title={tStr('Edit Plan')}
      formState={form}
      sidePanelState={sidePanelState}
      sidePanelKey={EDIT_PLAN_KEY}
      footer={{ type: 'back-and-success', button2: { text: tStr('Save'), onPress: click('save', form.submit) } }}
    >
      <FtpEvaluationModePicker
        parent="planEditor"
        mode={form.values.ftpEvaluationMode}
        onFtpEvaluationModeChanged={(ftpEvaluationMode) => form.change({ ftpEvaluationMode })}
      />
    </SidePanelForm>
  );
}
