/*
 * Loads a custom plan by its id through useLoaded and hands back that hook's result, showing a
 * calendar banner if the request fails.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { type Loaded, useLoaded } from '@app/core/view-models/useLoaded';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import type { BlueprintFetchResult } from '@app/domain/plans/custom/PlanPreview';
import { ICalendarBannerType } from '@app/domain/scheduling/schedulingFeedback';

/** Fetches a custom plan. A banner tells the rider when that fails. */
export function useFetchedCustomPlan(customPlanId: string): Loaded<BlueprintFetchResult> {
  const edits = useContainer(BlueprintService);
  const banner = useContainer(ICalendarBannerType);
  return useLoaded(customPlanId, (id) =>
    edits.fetchCustomPlan(id).catch((failure: unknown) => {
      banner.show(tStr('An error occurred while retrieving your custom plan.'), true);
      // Passed on after the banner, so that useLoaded records a failure. Swallowing it would make
      // the request look successful, with undefined as the plan.
      throw failure;
    }),
  );
}
