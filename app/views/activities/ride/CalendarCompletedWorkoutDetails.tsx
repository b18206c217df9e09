/*
 * Puts together the side panel of one completed ride: header and chart, then either the survey or
 * the results, and a footer. The view model loads the recording and holds the flag that chooses
 * between survey and results, and the parts below receive it together with the ride. They observe
 * it, so an action in the footer or a press on the outcome changes what is drawn here. Until the
 * recording is there, chart, survey and results stay out.
 */
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { Divider } from '@app/components/feedback/Divider';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { BodyText } from '@app/components/text/BodyText';
import { scopedContainer } from '@app/core/container/scopedContainer';
import { useContainer } from '@app/core/container/useContainer';
import { AsyncStatus } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { MemberService } from '@app/domain/member/MemberService';
import { type CalendarCompletedWorkoutDetailsProps, WorkoutDetailsSurvey } from '@app/slots/rides';
import { ContentRenderer } from '@app/widgets/details/ContentRenderer';
import { WorkoutDetailsHeader } from '@app/widgets/workout-details/WorkoutDetailsHeader';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useIsChartFixed } from '../chartPlace';
import { StatsGrid } from '../StatsGrid';
import {
  CalendarCompletedWorkoutDetailsViewModel,
  type RideSectionProps,
} from './CalendarCompletedWorkoutDetailsViewModel';
import { RideLevels } from './levels/RideLevels';
import { OutcomeDetails } from './OutcomeDetails';
import { RideAssociation } from './RideAssociation';
import { RideChart } from './RideChart';
import { RideFooter } from './RideFooter';
import { getRideStatEntries } from './rideStats';
import { SurveyFooter } from './SurveyFooter';

const RideDetails = observer(function RideDetails(props: CalendarCompletedWorkoutDetailsProps) {
  const { workoutRecord: ride, missedSurvey, isJustRidden } = props;
  // The arguments after the class line up with init's parameters, so a missed survey makes the
  // panel open on the survey.
  const { viewModel, loading, error, retry } = useViewModel(
    CalendarCompletedWorkoutDetailsViewModel,
    ride,
    !!missedSurvey,
  );
  // A fixed chart stands above the content and stays there during the survey. Otherwise it scrolls
  // with the results and is gone while the survey is open.
  const isChartFixed = useIsChartFixed();
  const { cyclingData, showEditSurvey } = viewModel;
  const section = { ride, viewModel };
  const top = cyclingData && (
    <>
      <WorkoutDetailsHeader
        name={ride.name}
        namesPanel={!ride.matchedActivity}
        workout={ride.lazyWorkout}
        activityProgression={viewModel.activityProgression}
      />
      <RideChart workoutRecord={ride} cyclingData={cyclingData} />
    </>
  );
  // A ride whose file cannot be read keeps its footer, so that it can still be fetched again or deleted.
  const footer = <RideFooter {...section} isJustRidden={isJustRidden} />;
  // A running re-sync or deletion also shows as loading. The survey brings its own footer through
  // renderFooter, so the ride's is withheld meanwhile. The check for an error matters because init
  // sets the survey flag before it loads: after a failure the flag can be true with no survey on
  // screen, and the panel would have no footer at all.
  return (
    <BasicSidePanel
      fullSize
      isWorkoutDetails
      title={ride.matchedActivity ? tStr('Planned') : undefined}
      titleIcon="vl"
      loading={(loading && !error) || viewModel.syncStatus === AsyncStatus.Pending}
      footer={showEditSurvey && !error ? undefined : { type: 'custom', Component: footer }}
    >
      {error ? <FailureScreen failure={error} title={tStr('This ride could not be opened')} onRetry={retry} /> : null}
      {isChartFixed && top}
      {cyclingData && showEditSurvey && (
        <WorkoutDetailsSurvey
          {...props}
          renderFooter={(editor) => <SurveyFooter editor={editor} onDone={() => viewModel.setShowEditSurvey(false)} />}
        />
      )}
      {cyclingData && !showEditSurvey && (
        <ScrollView tabIndex={0} testID="rideDetails">
          {!isChartFixed && top}
          <Results {...section} />
        </ScrollView>
      )}
    </BasicSidePanel>
  );
});

/** The side panel of one completed ride. */
export const CalendarCompletedWorkoutDetails = scopedContainer(RideDetails);

const Results = observer(function Results({ ride, viewModel }: RideSectionProps) {
  // Metric units apply when there is no current member.
  const isMetric = useContainer(MemberService).current?.isMetric ?? true;
  return (
    <>
      <OutcomeDetails ride={ride} viewModel={viewModel} />
      <Divider />
      <StatsGrid entries={getRideStatEntries(ride, viewModel.stats, isMetric)} />
      {ride.powerSource ? <BodyText text={ride.powerSource} level="micro" color="grey8" style={styles.source} /> : null}
      <Divider />
      <View style={styles.sections}>
        <RideLevels ride={ride} viewModel={viewModel} />
        {ride.notes ? (
          <ContentRenderer
            name={tStr('Ride Notes')}
            content={ride.notes}
            stripCarriageReturns={false}
            style={styles.notes}
          />
        ) : null}
        <RideAssociation ride={ride} />
      </View>
    </>
  );
});

/**
 * The gap of 24 does the spacing between the sections, so the notes add no margin below.
 */
const styles = StyleSheet.create({
  source: { paddingHorizontal: 24, paddingVertical: 8 },
  sections: { padding: 24, gap: 24 },
  notes: { marginBottom: 0 },
});
