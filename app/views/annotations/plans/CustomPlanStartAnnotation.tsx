/*
 * Loads a custom plan and shows its overview in a side panel, with editing, deletion and two skip
 * actions for admins. The identifiers come from an annotation or from the props themselves, and
 * the plan itself is fetched by its id. That fetched plan governs the panel: the content and
 * footer appear only once it is there, and the editor is opened with the same object. Failures to
 * load or to skip are shown on the calendar's banner.
 */
import { RequireRole } from '@app/components/accessibility/RequireRole';
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { useClick } from '@app/components/analytics/useClick';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelFooterGutter } from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { PlanAdaptationService } from '@app/domain/plans/adaptation/PlanAdaptationService';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import { ICalendarBannerType } from '@app/domain/scheduling/schedulingFeedback';
import { CustomPlanOverview } from '@app/slots/plans';
import { ANNOTATION_FORM_KEY, type CustomPlanStartAnnotationProps, EDIT_CUSTOM_PLAN_KEY } from '@app/slots/scheduling';
import { useState } from 'react';
import { EditDeleteFooter } from '../EditDeleteFooter';
import { EditCustomPlan } from './EditCustomPlan';
import { usePlanDeletion } from './usePlanDeletion';

/** The panel of a custom plan. */
export function CustomPlanStartAnnotation(props: CustomPlanStartAnnotationProps) {
  useSubscribeToLanguageChanges();
  useSendScreenViewEvent('plan');
  const panels = useContainer(SidePanelService);
  const click = useClick();
  const banner = useContainer(ICalendarBannerType);
  const blueprint = useContainer(BlueprintService);
  const adaptation = useContainer(PlanAdaptationService);
  // The props come in two shapes, and testing for the annotation key tells them apart. From here
  // on, both are read through the same fields.
  const source = 'annotation' in props ? props.annotation : props;
  const customPlanId = source.customPlanId ?? '';
  const { value: plan, hasFailed } = useLoaded(customPlanId, (id) =>
    blueprint.fetchCustomPlan(id).catch((failure: unknown) => {
      banner.show(tStr('An error occurred while retrieving your custom plan.'), true);
      // Thrown again so that useLoaded sees the failure and sets hasFailed. If it were swallowed,
      // the panel would have neither a plan nor a failure and would go on loading.
      throw failure;
    }),
  );
  const [isSkipping, setIsSkipping] = useState(false);

  // Deletion goes by the group on the calendar and not by the custom plan's id, so it does not
  // depend on the fetched plan.
  const askToDelete = usePlanDeletion({
    plannedActivityGroupId: source.plannedActivityGroupId,
    onDeleted: props.onDeleted,
    failureText: tStr('An error occurred while deleting your custom plan.'),
  });
  const edit = click('edit', () => {
    // The check also narrows the type: plan is undefined until the fetch succeeds, and the editor
    // needs a complete one.
    if (plan) panels.openSlideOut(EditCustomPlan, { customPlanId, plan }, EDIT_CUSTOM_PLAN_KEY);
  });
  // Takes a request that is already under way and shows the panel as loading until it settles.
  const waitFor = (skipping: Promise<unknown>) => {
    setIsSkipping(true);
    const report = (failure: unknown) => {
      logFailure('A week of the plan was not skipped', failure);
      banner.show(tStr('Request failed'), true);
    };
    // The catch comes before the finally, so a failure is logged and shown first, and the loading
    // state ends after success and failure alike.
    void skipping.catch(report).finally(() => setIsSkipping(false));
  };

  const footer = (
    <EditDeleteFooter onEdit={edit} onDelete={askToDelete}>
      <RequireRole roles="Admin">
        <SidePanelFooterButton text="Skip Week" onPress={() => waitFor(adaptation.testSkipPlanWeek(customPlanId))} />
        <SidePanelFooterGutter />
        <SidePanelFooterButton text="Skip Day" onPress={() => waitFor(adaptation.testSkipPlanDay(customPlanId))} />
      </RequireRole>
    </EditDeleteFooter>
  );
  // A missing plan counts as loading only while the fetch has not failed. After a failure the
  // panel stops loading and stays empty, without a footer, since edit and skip need the plan.
  // During a skip it shows as loading even though the plan is there.
  return (
    <BasicSidePanel
      scroll
      title={tStr('Custom Training Plan')}
      sidePanelKey={ANNOTATION_FORM_KEY}
      loading={isSkipping || (!plan && !hasFailed)}
      footer={plan ? { type: 'custom', Component: footer } : undefined}
    >
      {plan && <CustomPlanOverview plan={plan} />}
    </BasicSidePanel>
  );
}
