import { BannerService } from '@app/components/banners/BannerService';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { useContainer } from '@app/core/container/useContainer';
import { utcNow } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import type { Annotation } from '@app/domain/calendar/Annotation';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { PlanAdaptationService } from '@app/domain/plans/adaptation/PlanAdaptationService';

/** Returns a function that offers to fit a custom plan to new time off. It resolves once the rider has answered. */
export function useTimeOffAdaptation() {
  const adaptation = useContainer(PlanAdaptationService);
  const plannedActivities = useContainer(IPlannedActivityServiceType);
  const banners = useContainer(BannerService);
  const overlay = useOverlayContext();

  const coversComingTraining = async ({ date, endDate }: Annotation, customPlanId: string) => {
    if (utcNow().isAfter(endDate, 'day')) return false;
    const planned = await plannedActivities.getAll({ customPlanId });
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
  const reportFailure = () => banners.calendar.show(tStr('Something went wrong, please try again.'), true);

  return async (timeOff: Annotation, customPlanId: string | null): Promise<void> => {
    if (!customPlanId || !(await coversComingTraining(timeOff, customPlanId))) return;
    if (await ask()) adaptation.adaptVacation(timeOff.id).catch(reportFailure);
    overlay.close();
  };
}
