import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { type Loaded, useLoaded } from '@app/core/view-models/useLoaded';
import { type FetchedCustomPlan, IBlueprintServiceType } from '@app/domain/plans/IBlueprintService';
import { ICalendarBannerType } from '@app/domain/scheduling/schedulingFeedback';

/** Fetches a custom plan. A banner tells the rider when that fails. */
export function useFetchedCustomPlan(customPlanId: string): Loaded<FetchedCustomPlan> {
  const edits = useContainer(IBlueprintServiceType);
  const banner = useContainer(ICalendarBannerType);
  return useLoaded(customPlanId, (id) =>
    edits.fetchCustomPlan(id).catch((failure: unknown) => {
      banner.show(tStr('An error occurred while retrieving your custom plan.'), true);
      throw failure;
    }),
  );
}
