/*
 * Builds the side panel of a completed activity: title, chart, completion date, figures, notes and
 * the associated plan. The recording is loaded separately from the activity, so the panel opens at
 * once and passes through three states: loading, loaded and failed. Loading shows placeholders,
 * and a failure offers a retry while the figures fall back on what the activity itself holds. The
 * loaded model feeds the chart and the summary behind the figures, and also tells the edit form
 * whether power was recorded.
 */
import { InlineFailure } from '@app/components/failures/loadFailures';
import { Divider } from '@app/components/feedback/Divider';
import { Loading } from '@app/components/feedback/Loading';
import type { GlyphName } from '@app/components/icons/unicodes';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { ActivityType } from '@app/core/enumerations';
import { scanArray } from '@app/core/tools/scanArray';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import type { Activity } from '@app/data/entities/Activity';
import { MemberService } from '@app/domain/member/MemberService';
import { ActivityFileModelService } from '@app/domain/rides/ActivityFileModelService';
import type { ActivityFileModel } from '@app/formats/activity-file/ActivityFileModel';
import { summarizeActivity } from '@app/formats/activity-file/activitySummary';
import { getDisplayTss } from '@app/widgets/calendar-cards/cardFigures';
import { ContentRenderer } from '@app/widgets/details/ContentRenderer';
import { WorkoutDetailsSubtitle, WorkoutDetailsSubtitleStatus } from '@app/widgets/details/detailsTexts';
import { shortActivityNoun } from '@app/widgets/scheduling/activityNouns';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ChartPlaceholder, useIsChartFixed } from '../chartPlace';
import { StatsGrid, StatsGridLoading } from '../StatsGrid';
import { ActivityDetailsFooter } from './ActivityDetailsFooter';
import { getActivityStatEntries } from './activityStats';
import { AssociatedActivity } from './AssociatedActivity';
import { ActivityDetailsChart } from './chart/ActivityDetailsChart';

/** An activity counts as recorded with power only if one of its first readings, up to this number, has any. */
const SECONDS_TO_FIND_POWER = 1000;
/**
 * One shared constant rather than a new object in each render: its workoutData keeps the same
 * identity, so the memoized summary is not computed again and again after a failed load.
 */
const NOTHING_RECORDED: ActivityFileModel = { workoutData: [] };

/**
 * Shared by the panel and by the smaller components below that need the whole activity.
 */
interface ActivityProps {
  readonly activity: Activity;
}

/** The side panel of one completed run, swim or other activity that is no ride. */
export const CalendarCompletedActivityDetails = observer(function CalendarCompletedActivityDetails({
  activity,
}: ActivityProps) {
  const models = useContainer(ActivityFileModelService);
  // Metric units apply as long as there is no current member.
  const isMetric = useContainer(MemberService).current?.isMetric ?? true;
  const isChartFixed = useIsChartFixed();
  // The value stays empty during loading and after a failure, so hasFailed is needed to tell the
  // two apart.
  const { value: model, hasFailed, retry } = useLoaded(activity, (wanted) => models.getModel(wanted));
  const { type, notes } = activity;
  // False after a failure too. The figures then replace their placeholder, and the analyze button
  // is enabled again.
  const isLoading = !model && !hasFailed;
  // Compares enum values, so it depends on the order of ActivityType: a type numbered above
  // Swimming gets no chart and no chart placeholder. A new type must be placed with this in mind.
  const hasChart = type <= ActivityType.Swimming;
  const noun = shortActivityNoun(type, 'cap-first');
  // Only a null or undefined external name is replaced; an empty one is kept as it is.
  const name = activity.externalName ?? `My ${noun}`;
  // Before the model arrives the scan runs over an empty list. The footer passes the result on to
  // the edit form, which leaves out its stress fields when it is true.
  const hasPowerData = scanArray(model?.workoutData ?? [])(({ power }) => power, { end: SECONDS_TO_FIND_POWER });

  // Title and chart are built once and placed in one of two spots below: above the scroll view
  // when the chart is fixed, or as its first content when it scrolls along. LoadFailure does not
  // ask for hasChart, so a failed load is also reported for activities without a chart.
  const top = (
    <>
      <LayerTitle text={name} level="4" testID="workoutTitle" style={styles.title} />
      {hasFailed && <LoadFailure onRetry={retry} />}
      {hasChart && isLoading && (
        <ChartPlaceholder>
          <Loading />
        </ChartPlaceholder>
      )}
      {hasChart && model && (
        <ActivityDetailsChart
          model={model}
          type={type}
          isExternal={!!activity.isExternal}
          isMetric={isMetric}
          ftp={activity.ftp ?? 0}
        />
      )}
    </>
  );
  const footer = <ActivityDetailsFooter activity={activity} name={name} hasPowerData={hasPowerData} busy={isLoading} />;
  // AssociatedActivity is keyed by the activity's id, so moving to another activity mounts it anew
  // instead of carrying over state from the previous one.
  return (
    <BasicSidePanel
      fullSize
      isWorkoutDetails
      titleIcon={activityIcon(activity)}
      footer={{ type: 'custom', Component: footer }}
    >
      {isChartFixed && top}
      <ScrollView tabIndex={0} testID="activityDetails">
        {!isChartFixed && top}
        <CompletionDate activity={activity} />
        <Divider />
        {isLoading ? (
          <StatsGridLoading />
        ) : (
          <CompletedActivityStats activity={activity} model={model ?? NOTHING_RECORDED} isMetric={isMetric} />
        )}
        <Divider />
        <View style={styles.sections}>
          {notes ? (
            <ContentRenderer
              name={tStr({ id: '{0} Notes', values: { 0: noun } })}
              content={notes}
              stripCarriageReturns={false}
              style={styles.notes}
            />
          ) : null}
          <AssociatedActivity key={activity.id} activity={activity} />
        </View>
      </ScrollView>
    </BasicSidePanel>
  );
});

/**
 * The sport is checked before the origin, so isExternal matters only for types other than running
 * and swimming: an external swim still gets 'swim'.
 */
function activityIcon({ type, isExternal }: Activity): GlyphName {
  if (type === ActivityType.Running) return 'run';
  if (type === ActivityType.Swimming) return 'swim';
  return isExternal ? 'bicycle' : 'vl';
}

/**
 * Fills the same placeholder as the loading indicator, so the content below does not move when
 * loading turns into a failure.
 */
const LoadFailure = observer(function LoadFailure({ onRetry }: { readonly onRetry: () => void }) {
  const text = tStr('The recording could not be loaded. Check your network, then try again.');
  return (
    <ChartPlaceholder>
      <InlineFailure text={text} onRetry={onRetry} style={styles.failure} />
    </ChartPlaceholder>
  );
});

/**
 * Status, the word "on" and the formatted date form one line of text; the date goes through the
 * formatter for the member's locale and time zone.
 */
const CompletionDate = observer(function CompletionDate({ activity }: ActivityProps) {
  const dates = useDateFormatter();
  return (
    <WorkoutDetailsSubtitle style={styles.date}>
      <WorkoutDetailsSubtitleStatus status="completed" />
      {`${tStr('on')} ${dates.withLocaleAndTz(activity.dateTime, 'llll')}`}
    </WorkoutDetailsSubtitle>
  );
});

const CompletedActivityStats = observer(function CompletedActivityStats(
  props: ActivityProps & { readonly model: ActivityFileModel; readonly isMetric: boolean },
) {
  const { workoutData } = props.model;
  // Summarizing walks the recorded points, so it is repeated only when the array itself changes,
  // not when the units or the activity's fields do.
  const summary = useMemo(() => summarizeActivity(workoutData), [workoutData]);
  return <StatsGrid entries={getActivityStatEntries({ ...props, summary, tss: getDisplayTss(props.activity) })} />;
});

const styles = StyleSheet.create({
  title: { paddingHorizontal: 24, paddingVertical: 16 },
  date: { paddingHorizontal: 24, paddingVertical: 12 },
  failure: { padding: 0 },
  sections: { padding: 24, gap: 24 },
  notes: { marginBottom: 0 },
});
