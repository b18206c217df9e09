/*
 * Decides what happens to a custom plan when its member enters time off. Time off that has not
 * ended and covers planned training leads to a question, and the answer either starts the
 * adaptation or records that it was declined. In other cases the adaptation service only checks
 * the return from the time off. Without a custom plan nothing happens.
 */
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { useContainer } from '@app/core/container/useContainer';
import { todayOf } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import { TimeOffAdaptation } from '@app/domain/annotations/TimeOffAdaptation';
import type { Annotation } from '@app/domain/calendar/Annotation';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { MemberService } from '@app/domain/member/MemberService';

/** Returns a function that offers to adapt a custom plan to new time off. It resolves once the rider has answered. */
export function useTimeOffAdaptation() {
  const timeOffAdaptation = useContainer(TimeOffAdaptation);
  const plannedActivities = useContainer(IPlannedActivityServiceType);
  const members = useContainer(MemberService);
  const overlay = useOverlayContext();

  const coversComingTraining = async ({ date, endDate }: Annotation, customPlanId: string) => {
    if (endDate.isBefore(todayOf(members))) return false;
    const planned = await plannedActivities.getAll({ customPlanId });
    // Compares whole days with both ends included, so an activity on the first or the last day off
    // counts.
    return planned.some((activity) => activity.date.isBetween(date, endDate, 'day', '[]'));
  };
  const ask = () =>
    new Promise<boolean>((resolve) =>
      overlay.openConfirmation({
        title: tStr('Adapt Plan?'),
        text: tStr('This time off falls within your plan. Would you like your plan to be adjusted to accommodate it?'),
        confirmText: tStr('Adapt Plan'),
        cancelText: tStr('No Thanks'),
        onConfirm: () => resolve(true),
        onCancel: () => resolve(false),
      }),
    );

  return async (timeOff: Annotation, customPlanId: string | null): Promise<void> => {
    if (!customPlanId) return;
    if (!(await coversComingTraining(timeOff, customPlanId))) return timeOffAdaptation.checkReturn(timeOff);
    // Neither call is awaited, so the question closes at once while the work goes on.
    if (await ask()) void timeOffAdaptation.followEdit(timeOff, 'adapt');
    else void timeOffAdaptation.decline(timeOff);
    overlay.close();
  };
}
