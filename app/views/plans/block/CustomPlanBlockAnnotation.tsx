/*
 * Shows a side panel in which a rider edits one block of a custom plan: how its FTP is assessed,
 * its catalogue plan, its volume and its training days. The wrapper fetches the plan and then
 * mounts the editor, whose form keeps the edited plan and blocks together. Changes of plan or
 * volume go to the web service for a preview, while the other edits stay local. Nothing is stored
 * until the rider presses Update and confirms; the saving hook then picks between a small update
 * of the mode and a full update of the block.
 */
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { ConfigurableScrollView } from '@app/components/forms/ConfigurableScrollView';
import { FormNotification } from '@app/components/forms/FormNotification';
import { useLeaveQuestion } from '@app/components/forms/useLeaveQuestion';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer, useNearestContainer } from '@app/core/container/useContainer';
import type { StoredDay } from '@app/core/dates/StoredDay';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import type { PreviewedPlan } from '@app/domain/plans/custom/PlanPreview';
import { findBlockAt } from '@app/domain/plans/custom/SchedulingBlock';
import { isTriathlon } from '@app/domain/scheduling/PlanEvent';
import { ANNOTATION_FORM_KEY } from '@app/slots/scheduling';
import { FtpEvaluationModePicker } from '@app/widgets/plans/FtpEvaluationModePicker';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DragAndDropContainer } from '../days/DragAndDropContainer';
import { PlanOptionPicker, VolumePicker } from './blockPickers';
import { useSchedulingBlockUpdateForm } from './useSchedulingBlockUpdateForm';

export interface BlockOfPlan {
  readonly customPlanId: string;
  /**
   * The block is looked up by this day after each edit, because a preview replaces the block
   * objects.
   */
  readonly blockStart: StoredDay;
}

/** Fetches the plan, then edits one of its blocks. */
export function CustomPlanBlockAnnotationWrapper({ customPlanId, blockStart }: BlockOfPlan) {
  useSubscribeToLanguageChanges();
  const blueprint = useContainer(BlueprintService);
  const { value: plan, hasFailed, retry } = useLoaded(customPlanId, (id) => blueprint.fetchLatestPlan(id));
  // The editor mounts with the plan at hand, since its form takes the plan as its starting point
  // on the first render and ignores later values.
  if (plan) return <CustomPlanBlockAnnotation initialPlan={plan} customPlanId={customPlanId} blockStart={blockStart} />;
  // One panel serves both waiting and failure: it counts as loading until the fetch has failed,
  // and then offers a retry.
  return (
    <BasicSidePanel fullSize title={tStr('Edit Block')} sidePanelKey={ANNOTATION_FORM_KEY} loading={!hasFailed}>
      <FailureScreen
        failure={null}
        title={tStr('An error occurred while retrieving your custom plan.')}
        onRetry={retry}
      />
    </BasicSidePanel>
  );
}

type BlockForm = ReturnType<typeof useSchedulingBlockUpdateForm>;

/**
 * Decides whether the form can be saved and by which route, and merges in what others have changed
 * in the meantime. It outlives single saves, so a rider can save, edit on and save again in the
 * same panel.
 */
function useBlockSaving(form: BlockForm, initialPlan: PreviewedPlan, { customPlanId, blockStart }: BlockOfPlan) {
  const blueprint = useContainer(BlueprintService);
  const adaptation = useContainer(PlanAdaptationViewModel);
  const overlay = useOverlayContext();
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // The form compares with the plan as it was fetched. After a save, a return to that plan is a change too.
  const [sent, setSent] = useState<'nothing' | 'mode' | 'block'>('nothing');

  /** What may be stored. */
  const before = useRef([initialPlan.Input]);
  // The form data last stored, compared by identity. The reducer returns the same object for an
  // edit without effect, so such an edit does not enable Update again.
  const [saved, setSaved] = useState<BlockForm['data'] | null>(null);

  const save = async () => {
    const { data } = form;
    // The small update does when just the mode differs, or when nothing differs from the fetched
    // plan. The second case arises after a saved switch from automatic to testing is switched
    // back: the form looks unchanged, yet the service still has testing. Once a block has been
    // sent, this shortcut is closed, because a form that equals the fetched plan may then differ
    // from the stored block.
    const isModeOnly =
      sent !== 'block' && (form.didOnlyFtpEvaluationModeChange(blockStart) || !form.hasChanges(blockStart));
    // Set before the request, so it also holds after a failure. A retry of a block update then
    // takes the full route again.
    setSent(isModeOnly ? 'mode' : 'block');
    // A change of mode closes the confirmation at once, whereas a block update leaves it open
    // until the submission has ended.
    if (isModeOnly) overlay.close();
    await runFormSubmitFn(async () => {
      // Builds the input from the plan as others may have changed it. The earlier inputs tell the
      // rider's edits from theirs: a name changed elsewhere is kept, although the form still holds
      // the old one.
      const Input = await blueprint.withChangesOfOthers(customPlanId, data.plan.Input, before.current);
      // Added before the request, because a failed request may still have been stored. Until a
      // save succeeds, the older inputs and this one all remain possible.
      before.current = [...before.current, data.plan.Input];
      const update = { customPlanId, plan: { Input } };
      if (isModeOnly) await blueprint.updateCustomPlanFtpEvaluationMode(update);
      else await blueprint.updateCustomPlan({ ...update, editPhaseDate: blockStart });
      // Now it is known which input was stored, so the list shrinks to that one.
      before.current = [data.plan.Input];
      setSaved(data);
      // Not awaited, so the save is reported without waiting for the check.
      void adaptation.checkForAdaptations(true);
      return true;
    });
    if (!isModeOnly) overlay.close();
  };
  const askToSave = () =>
    overlay.openConfirmation({
      title: tStr('Are you sure?'),
      text: tStr(
        "Updating your training phase will overwrite previous edits you've made. All workouts will change to match your updated plan settings.",
      ),
      confirmText: tStr('Save'),
      onConfirm: () => void save(),
    });
  // Sending the same plan again would overwrite what the rider has changed on the calendar since.
  const canSave = form.data !== saved && (sent !== 'nothing' || form.hasChanges(blockStart));
  // Update stays disabled while canSave is false, and the question on leaving depends on it too.
  return { ...sidePanelState, askToSave, canSave };
}

function CustomPlanBlockAnnotation({ initialPlan, ...target }: BlockOfPlan & { readonly initialPlan: PreviewedPlan }) {
  useSubscribeToLanguageChanges();
  const { customPlanId, blockStart } = target;
  const container = useNearestContainer();
  const form = useSchedulingBlockUpdateForm(initialPlan, customPlanId);
  const { submissionStatus, error, askToSave, canSave } = useBlockSaving(form, initialPlan, target);
  // Leaving the panel raises the question as long as there is something to save.
  useLeaveQuestion(tStr('Edit Block'), canSave);
  const block = findBlockAt(form.data.blocks, blockStart);
  const isMissing = !block;
  // Depends on whether the block is missing and not on the form data, so further renders do not
  // log the same message again. Meanwhile the panel stays empty and Update is disabled.
  useEffect(() => {
    if (!isMissing) return;
    container.get(TaggedLogger, 'CustomPlanBlockAnnotation').logWithIndexing('Could not find block for start date');
  }, [container, isMissing]);

  // The web service itself keeps the plans of a masters' triathlon when the volume changes.
  const keepPlanFamily = !(initialPlan.Input.useMastersPlan && isTriathlon(initialPlan.Input.discipline));
  // Picking a plan passes false for keeping the family, since the rider has just chosen another
  // plan. A new volume passes keepPlanFamily, so that the service's own choice can be replaced by
  // the rider's.
  return (
    <BasicSidePanel
      fullSize
      title={tStr('Edit Block')}
      sidePanelKey={ANNOTATION_FORM_KEY}
      loading={form.isLoading}
      submissionStatus={submissionStatus}
      footer={{
        type: 'success-only',
        disabled: isMissing || !canSave,
        button2: { text: tStr('Update'), onPress: askToSave },
      }}
    >
      {block && (
        <ConfigurableScrollView contentContainerStyle={styles.content}>
          <View style={styles.section}>
            <Heading level="7" text={tStr('Plan Phase Adjustments')} />
            <BodyText
              level="small"
              text={tStr('Change how your plan assesses your FTP or swap to a different Phase or Volume.')}
            />
            <BodyText
              level="micro"
              color="grey9"
              text={tStr('Switching phases or volumes may cause your plan to update to a new weekly layout.')}
            />
            <FtpEvaluationModePicker
              parent="planBlock"
              mode={form.data.plan.Input.ftpEvaluationMode}
              onFtpEvaluationModeChanged={form.handleOnFtpEvaluationModeChanged}
            />
          </View>
          <View style={styles.inset}>
            <PlanOptionPicker
              block={block}
              onChange={(planId) => void form.handleRequestPreviewChange({ planId }, false, blockStart)}
            />
            <View style={styles.row}>
              <VolumePicker
                title={tStr('Plan Volume')}
                selectedValue={block.volume}
                onChange={(volume) => void form.handleRequestPreviewChange({ volume }, keepPlanFamily, blockStart)}
              />
              <BodyText aria-hidden level="small" color="grey9" text="·" />
              <BodyText level="small" color="grey9" text={`${block.numWeeks} Weeks`} />
            </View>
          </View>
          <DragAndDropContainer
            weekdays={block.weekdays}
            onChange={(action) => form.handleWeekChange(action, blockStart)}
          />
        </ConfigurableScrollView>
      )}
      {submissionStatus === 'error' && <FormNotification type="error" text={error} />}
    </BasicSidePanel>
  );
}

const styles = StyleSheet.create({
  content: { padding: 16, gap: 16 },
  section: { paddingHorizontal: 8, gap: 8 },
  inset: { paddingHorizontal: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
});
