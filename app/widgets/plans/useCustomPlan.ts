import { BannerService } from '@app/components/banners/BannerService';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { tStr } from '@app/core/translation/tStr';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { toStoredDay } from '@app/domain/calendar/calendarDays';
import { getDisciplineText } from '@app/domain/events/eventTexts';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import {
  customPlanToPlanInfo,
  getPlanDelimitingDates,
  type TrainingPlanInfo,
  transformBlockInfo,
} from '@app/domain/plans/custom/CustomPlan';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { CustomPlanBlockAnnotation } from '@app/slots/plans';
import {
  ANNOTATION_FORM_KEY,
  CustomPlanStartAnnotation,
  EditCustomPlanPanel,
  PlanStartAnnotation,
} from '@app/slots/scheduling';
import { useEffect } from 'react';
import { useLocalNow } from '../scheduling/scheduleHooks';

type PlanName = Pick<TrainingPlanInfo, 'id' | 'plannedActivityGroupId'>;

/** The plan that the member follows today, and what can be done with it. The calling component must be an observer. */
export function useCustomPlan() {
  const allPlans = useContainer(CustomPlansService).getCurrent();
  const annotations = useContainer(IAnnotationServiceType);
  const { isPrimeSyncComplete } = useContainer(ISyncServiceType);
  const today = toStoredDay(useLocalNow());
  useEffect(() => void annotations.load(), [annotations]);

  const plan = allPlans.find(({ start, end }) => today.isBetween(start, end, 'day', '[]'));
  const trainingPlanInfo: TrainingPlanInfo | null = plan
    ? { ...customPlanToPlanInfo(plan), ...getPlanDelimitingDates(plan), discipline: getDisciplineText(plan.discipline) }
    : null;
  const blocks = plan ? annotations.entityList.filter((each) => each.customPlanBlockData?.id === plan.id) : null;
  return {
    isLoading: !isPrimeSyncComplete,
    allPlans,
    trainingPlanInfo,
    currentBlockInfo: transformBlockInfo(blocks, trainingPlanInfo, today),
    handleDelete: usePlanDeletion(),
    ...usePlanActions(),
  };
}

/** Opens the panels of a plan. Each fetches what it shows. */
export function usePlanActions() {
  const panels = useContainer(SidePanelService);
  return {
    handlePlanOverview: (customPlanId: string, plannedActivityGroupId: string) =>
      panels.openSlideOver(CustomPlanStartAnnotation, { customPlanId, plannedActivityGroupId }, ANNOTATION_FORM_KEY),
    handleAdHocPlanOverview: (plannedActivityGroupId: string, date: DateTime, title: string, planId: number | null) => {
      const adHocPlanBlockData = { plannedActivityGroupId, date, title, description: '', planId };
      panels.openSlideOver(PlanStartAnnotation, { adHocPlanBlockData }, ANNOTATION_FORM_KEY);
    },
    handleEditBlock: ({ id }: PlanName, blockStart: DateTime) =>
      panels.openSlideOver(CustomPlanBlockAnnotation, { customPlanId: id, blockStart }, ANNOTATION_FORM_KEY),
    handleEdit: ({ id }: PlanName) =>
      panels.openSlideOver(EditCustomPlanPanel, { customPlanId: id }, 'EditCustomPlanView'),
  };
}

function usePlanDeletion(): (plan: PlanName) => void {
  const plans = useContainer(CustomPlansService);
  const adaptation = useContainer(PlanAdaptationViewModel);
  const scheduling = useContainer(CalendarSchedulingService);
  const banners = useContainer(BannerService);
  const bus = useContainer(MessageBus);
  const logger = useContainer(TaggedLogger);
  const overlay = useOverlayContext();
  const showError = () => banners.calendar.show(tStr('An error occurred deleting your plan'), true);
  const log = (failure: unknown) => logger.log('Deleting a plan:', failure);

  const remove = async (groupId: string) => {
    try {
      await scheduling.deletePlannedGroupActivity(groupId);
    } catch (failure) {
      log(failure);
      return showError();
    } finally {
      overlay.close();
    }
    // The plan is gone by now, whatever becomes of these requests.
    await plans.refresh().catch(log);
    adaptation.resetStatus();
    void adaptation.checkForAdaptations();
    void bus.publish({ type: MessageTypes.PlanWasDeleted });
  };
  return ({ plannedActivityGroupId }) => {
    if (!plannedActivityGroupId) return showError();
    overlay.openConfirmation({
      title: tStr('Delete This Plan?'),
      text: tStr('Are you sure you want to delete this plan? This action cannot be undone.'),
      confirmText: tStr('Delete'),
      onConfirm: () => void remove(plannedActivityGroupId),
    });
  };
}
