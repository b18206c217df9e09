/*
 * Converts a fetched plan into overview data and lays it out for reading: name, dates, figures,
 * description and timeline. It has no state, and the timeline cannot be expanded from here.
 */
import { BodyText } from '@app/components/text/BodyText';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import type { BlueprintFetchResult } from '@app/domain/plans/custom/PlanPreview';
import { WorkoutDetailsTitle } from '@app/widgets/details/detailsTexts';
import { StyleSheet, View } from 'react-native';
import { toPlanEvents } from '../wizard/serverEvents';
import { OverviewBlocks } from './OverviewBlocks';
import { convertPlanPreviewToOverviewBlocks } from './overviewConversion';
import { OverviewFigures } from './overviewParts';

/** The overview of a plan that is on the calendar. */
export function CustomPlanOverview({ plan }: { readonly plan: BlueprintFetchResult }) {
  const { withLocale } = useDateFormatter();
  // The two event lists are first turned into the single argument that the conversion takes.
  // Nothing here memoizes the result, so both steps run on each render.
  const data = convertPlanPreviewToOverviewBlocks(plan, toPlanEvents(plan.Events, plan.StageEvents));
  // The format puts the weekday before the locale's own short date, so the order of day and month
  // follows the language.
  const dates = [data.dates.from, data.dates.displayedToDate].map((date) => withLocale(date, 'ddd, ll'));
  return (
    <View testID="planOverview">
      <View style={styles.summary}>
        <View>
          <WorkoutDetailsTitle text={data.planName} />
          <BodyText level="small" text={dates.join(' - ')} />
        </View>
        <OverviewFigures data={data} isViewOnly />
        {data.description !== '' && <BodyText level="small" text={data.description} />}
      </View>
      <OverviewBlocks blocks={data.blocks} allowCollapse={false} />
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { gap: 16 },
});
