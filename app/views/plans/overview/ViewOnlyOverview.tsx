/*
 * Shows overview data that is already converted, with name, dates, figures, description and
 * timeline, and offers no way to change it. `CustomPlanOverview` has the same layout but starts
 * from a fetched plan.
 */
import { BodyText } from '@app/components/text/BodyText';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { WorkoutDetailsTitle } from '@app/widgets/details/detailsTexts';
import { StyleSheet, View } from 'react-native';
import { OverviewBlocks } from './OverviewBlocks';
import type { OverviewData } from './OverviewData';
import { OverviewFigures } from './overviewParts';

export function ViewOnlyOverview({ data }: { readonly data: OverviewData }) {
  const { withLocale } = useDateFormatter();
  // The pattern fixes the order as month, day, year in every language, and only the names are
  // translated. Days have two digits, so the 5th reads 05.
  const dates = [data.dates.from, data.dates.displayedToDate].map((date) => withLocale(date, 'ddd, MMM DD, YYYY'));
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
