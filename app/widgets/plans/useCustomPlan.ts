/*
 * Gathers what a screen shows about the member's current training plan, and opens the panels that
 * belong to plans. useCustomPlan picks the plan whose days include today and derives its details
 * and summary from it, and the current block from the calendar's annotations. These are loaded by
 * an effect after the first render, so what rests on them can fill in later. usePlanActions does
 * not depend on that choice: callers pass it the ids and days, and its panels open under one
 * shared key.
 */
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { parseDay, type StoredDay } from '@app/core/dates/StoredDay';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { getDisciplineText } from '@app/domain/events/eventTexts';
import { MemberService } from '@app/domain/member/MemberService';
import {
  customPlanToPlanInfo,
  getPlanDelimitingDates,
  type PlanBlockInfo,
  type TrainingPlanInfo,
  transformBlockInfo,
} from '@app/domain/plans/custom/CustomPlan';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { summarizeMarkedPlan, summarizePlan } from '@app/domain/plans/custom/planSummary';
import { CustomPlanBlockAnnotation } from '@app/slots/plans';
import { ANNOTATION_FORM_KEY, CustomPlanStartAnnotation, PlanStartAnnotation } from '@app/slots/scheduling';
import { useEffect } from 'react';

/** The plan that the member follows today. The calling component must be an observer. */
export function useCustomPlan() {
  const allPlans = useContainer(CustomPlansService).getCurrent();
  const annotations = useContainer(IAnnotationServiceType);
  // Today is the member's day, not that of UTC: late on 31 March in UTC it is already 1 April for
  // a member in Auckland.
  const today = parseDay(useContainer(MemberService).todayId);
  // Nothing waits for the loading; an observing component renders again once the annotations are
  // there.
  useEffect(() => void annotations.load(), [annotations]);

  // Both ends count, so a plan from 4 March to 26 April is current on either of those days. If
  // several plans include today, the first in the list is taken.
  const plan = allPlans.find(({ start, end }) => today.isBetween(start, end, 'day', '[]'));
  // Later entries win, so the discipline ends up as the text to show and no longer as the value
  // stored in the plan.
  const trainingPlanInfo: TrainingPlanInfo | null = plan
    ? { ...customPlanToPlanInfo(plan), ...getPlanDelimitingDates(plan), discipline: getDisciplineText(plan.discipline) }
    : null;
  // The summary falls back to the plan marked in the annotations only if the member has no plans
  // at all. With plans of which none includes today, it is undefined.
  return {
    trainingPlanInfo,
    planSummary: allPlans.length > 0 ? plan && summarizePlan(plan) : summarizeMarkedPlan(annotations.entityList, today),
    /** A getter, so that only a component that reads it follows the plan's annotations. */
    get currentBlockInfo(): PlanBlockInfo | null {
      // The list holds annotations of other kinds and blocks of other plans too, so only those
      // that carry the id of this plan are kept. Without a plan there are no blocks to pass on,
      // and null goes in their place.
      const blocks = plan ? annotations.entityList.filter((each) => each.customPlanBlockData?.id === plan.id) : null;
      return transformBlockInfo(blocks, trainingPlanInfo, today);
    },
  };
}

/** Opens the panels of a plan. Each fetches what it shows. */
export function usePlanActions() {
  const panels = useContainer(SidePanelService);
  return {
    handlePlanOverview: (customPlanId: string, plannedActivityGroupId: string) =>
      panels.openSlideOver(CustomPlanStartAnnotation, { customPlanId, plannedActivityGroupId }, ANNOTATION_FORM_KEY),
    handleAdHocPlanOverview: (
      plannedActivityGroupId: string,
      date: StoredDay,
      title: string,
      planId: number | null,
    ) => {
      // This panel is handed the day and title along with the ids, whereas a custom plan is opened
      // by its ids alone.
      const adHocPlanBlockData = { plannedActivityGroupId, date, title, description: '', planId };
      panels.openSlideOver(PlanStartAnnotation, { adHocPlanBlockData }, ANNOTATION_FORM_KEY);
    },
    // A block is identified by its plan and the day on which it starts, so the caller must pass
    // the start of the block and not just some day within it.
    handleEditBlock: ({ id }: Pick<TrainingPlanInfo, 'id'>, blockStart: StoredDay) =>
      panels.openSlideOver(CustomPlanBlockAnnotation, { customPlanId: id, blockStart }, ANNOTATION_FORM_KEY),
  };
}
