import { BannerService } from '@app/components/banners/BannerService';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { useContainer, useNearestContainer } from '@app/core/container/useContainer';
import { utcNow } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import type { Annotation } from '@app/domain/calendar/Annotation';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { IPlanAdaptationServiceType } from '@app/domain/plans/IPlanAdaptationService';

/** Gives a function that offers to fit a custom plan to new time off. It resolves once the rider has answered. */
export function useTimeOffAdaptation() {
  const container = useNearestContainer();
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
    if (!customPlanId || !container.isBound(IPlanAdaptationServiceType)) return;
    if (!(await coversComingTraining(timeOff, customPlanId))) return;
    if (await ask()) container.get(IPlanAdaptationServiceType).adaptVacation(timeOff.id).catch(reportFailure);
    overlay.close();
  };
}
