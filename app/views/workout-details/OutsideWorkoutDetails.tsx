/*
 * Lays out the outdoor version of a workout in a single scroller: header, watch setup, planned
 * activity, key figures, description and goals. The planned parts appear only when the workout was
 * opened from a planned activity. Marking that activity as done goes through the shared details
 * service, which feeds the new state back to the panel.
 */
import { useContainer } from '@app/core/container/useContainer';
import { utcNow } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { AppleSyncSetupCTA } from '@app/slots/watch';
import { PlannedActivityCompletion } from '@app/slots/workouts';
import { useCanUseWorkoutKit } from '@app/widgets/watch/watchHooks';
import { PlannedActivityDetails } from '@app/widgets/workout-details/PlannedActivityDetails';
import { WorkoutDescriptionContainer, WorkoutText } from '@app/widgets/workout-details/workoutDescription';
import { WorkoutDetailsHeader } from '@app/widgets/workout-details/WorkoutDetailsHeader';
import { WorkoutDetailsInfoDisplay } from '@app/widgets/workout-details/WorkoutDetailsInfoDisplay';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { WorkoutVersionProps } from './InsideWorkoutDetails';

export const OutsideWorkoutDetails = observer(function OutsideWorkoutDetails(props: WorkoutVersionProps) {
  const { workout, plannedActivity: planned, namesPanel } = props;
  const details = useContainer(WorkoutDetailsService);
  const canUseWorkoutKit = useCanUseWorkoutKit();
  // An activity can be completed from its own date onwards, and one completed by hand keeps the
  // control whatever its date. Without a planned activity the result is undefined. The time is
  // read during render, so a panel left open does not change by the clock alone.
  const canComplete = planned?.isManualComplete || planned?.renderDate.isSameOrBefore(utcNow());
  return (
    <ScrollView tabIndex={0}>
      <WorkoutDetailsHeader
        name={workout.name}
        workout={workout}
        namesPanel={namesPanel}
        isManuallyCompleted={planned?.isManualComplete}
      />
      {canUseWorkoutKit && <AppleSyncSetupCTA />}
      <View style={styles.section}>
        {planned && (
          <PlannedActivityDetails
            plannedActivity={planned}
            workout={workout}
            completionComponent={
              canComplete && <PlannedActivityCompletion plannedActivity={planned} onUpdate={details.showPlanned} />
            }
          />
        )}
        <WorkoutDetailsInfoDisplay duration={workout.duration} tss={workout.tss} />
      </View>
      <WorkoutDescriptionContainer workout={workout} />
      <WorkoutText name={tStr('Goals')} content={workout.displayGoals} style={styles.section} />
    </ScrollView>
  );
});

/**
 * The sides are inset per section and not on the scroller, which leaves the header its full width.
 */
const styles = StyleSheet.create({ section: { marginHorizontal: 24, marginBottom: 24 } });
