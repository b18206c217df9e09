import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import type { BlueprintFetchResult } from '@app/domain/plans/custom/PlanPreview';
import { toPlanEvents } from '../wizard/serverEvents';
import { convertPlanPreviewToOverviewBlocks } from './overviewConversion';
import type { OverviewData } from './OverviewData';
import { ViewOnlyOverview } from './ViewOnlyOverview';

/** The overview of a plan that is on the calendar. */
export function CustomPlanOverview({ plan }: { readonly plan: BlueprintFetchResult }) {
  useSubscribeToLanguageChanges();
  return <ViewOnlyOverview data={convertPlanToOverviewBlocks(plan)} />;
}

function convertPlanToOverviewBlocks(plan: BlueprintFetchResult): OverviewData {
  return convertPlanPreviewToOverviewBlocks({
    events: toPlanEvents(plan.Events, plan.StageEvents),
    volume: plan.Input.defaultVolume,
    weeks: plan.Weeks,
    description: plan.Description,
    planName: plan.Input.name,
    schedulingBlocks: [],
    input: plan.Input,
    phases: plan.Phases,
  });
}
