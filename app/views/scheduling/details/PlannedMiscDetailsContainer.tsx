/*
 * Lays out the name, completion switch, figures, notes and open ride goals of a planned activity.
 * Once the activity is marked as done, recorded values take the place of planned ones where they
 * exist. The container keeps no state: the switch reports a changed activity through onUpdate, and
 * the caller must pass it back in as a prop for the new figures to show.
 */
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { utcNow } from '@app/core/dates/DateTime';
import { RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { durationAsTime } from '@app/core/units/clockTexts';
import { MemberService } from '@app/domain/member/MemberService';
import { getOpenRideGoals, getOpenRideTargetTssText } from '@app/domain/plans/openRides';
import { getIntensityAndTssFromStressEstimateValues } from '@app/domain/scheduling/effort';
import { writePlannedDistance } from '@app/domain/scheduling/plannedDistance';
import type { PlannedMiscDetailsContainerProps } from '@app/slots/workouts';
import { ContentRenderer } from '@app/widgets/details/ContentRenderer';
import { DetailsDataGroup, WorkoutDetailsTitle } from '@app/widgets/details/detailsTexts';
import { PlannedActivityDetails } from '@app/widgets/workout-details/PlannedActivityDetails';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { actualEffortOf } from '../activity/miscActivityValues';
import { PlannedActivityCompletion } from './PlannedActivityCompletion';

/** The body of the details of a planned activity that has no workout to show. */
export const PlannedMiscDetailsContainer = observer(function PlannedMiscDetailsContainer(
  props: PlannedMiscDetailsContainerProps,
) {
  // The difficulty is optional. A caller that leaves it out, as the side panel for activities
  // without a workout does, gets no goals section.
  const { plannedActivity: activity, activityDifficulty, onUpdate } = props;
  // Units are metric as long as no member is loaded.
  const isMetric = useContainer(MemberService).current?.isMetric ?? true;
  // Null while the activity is open, so that the recorded distance and notes below are read for a
  // completed activity only.
  const done = activity.isManualComplete ? activity : null;
  // The estimate steps in when there is no actual effort. A result of 0 hides the TSS figure
  // below.
  const { tss } = actualEffortOf(activity) ?? getIntensityAndTssFromStressEstimateValues(activity);
  // An actual distance of 0 counts as not recorded: with 0 done and 10 planned, 10 is shown. If
  // both are 0 or missing, the whole row is left out. Empty notes fall back to the planned ones in
  // the same way.
  const distance = done?.actualDistance || activity.distance;
  const notes = done?.actualNotes || activity.notes;
  // A future activity has no switch, unless it is already done: then the switch stays, so that it
  // can be opened again.
  const isDue = activity.renderDate.isSameOrBefore(utcNow());
  return (
    <View>
      <View style={styles.titles}>
        <WorkoutDetailsTitle text={activity.previewedName || activity.name} style={styles.name} />
        {activity.racePriority !== RacePriority.None && (
          <WorkoutDetailsTitle text={RacePriority[activity.racePriority]} color="red2" />
        )}
      </View>
      <PlannedActivityDetails
        plannedActivity={activity}
        completionComponent={
          (isDue || done) && <PlannedActivityCompletion plannedActivity={activity} onUpdate={onUpdate} />
        }
      />
      <View style={styles.figures}>
        <View style={styles.row}>
          <DetailsDataGroup
            variant="secondary"
            label={tStr('Duration')}
            metric={durationAsTime(activity.displayDuration)}
            numberFormat={false}
          />
          {tss !== 0 && <DetailsDataGroup variant="secondary" label={tStr('TSS')} metric={tss} />}
        </View>
        {!!distance && (
          <View style={styles.row}>
            <DetailsDataGroup
              variant="secondary"
              label={tStr('Distance')}
              metric={writePlannedDistance(activity.type, distance, isMetric)}
              numberFormat={false}
            />
            <DetailsDataGroup variant="secondary" metric="" />
          </View>
        )}
      </View>
      {notes ? <ContentRenderer name={tStr('Notes')} content={notes} stripCarriageReturns={false} /> : null}
      {activity.isOpenRide && activityDifficulty && activity.workoutId !== null && (
        <OpenRideGoalsSection
          goals={getOpenRideGoals(activity.openType, activityDifficulty)}
          targetTss={activity.stressEstimateValue}
        />
      )}
    </View>
  );
});

/**
 * This component is not an observer like its parent, so it subscribes to language changes itself
 * to have its texts redrawn. The target is the planned stress value, even when the figures above
 * show the actual one.
 */
function OpenRideGoalsSection({ goals, targetTss }: { readonly goals: string; readonly targetTss: number }) {
  useSubscribeToLanguageChanges();
  return (
    <View style={styles.goals}>
      <Heading level="7" text={tStr('Goals')} />
      {goals ? <BodyText level="small" text={goals} /> : null}
      <BodyText level="small" text={getOpenRideTargetTssText(targetTss)} />
    </View>
  );
}

const styles = StyleSheet.create({
  titles: { flexDirection: 'row', gap: 8 },
  name: { flexShrink: 1 },
  figures: { marginBottom: 24, gap: 2 },
  row: { flexDirection: 'row', gap: 2 },
  goals: { gap: 8 },
});
