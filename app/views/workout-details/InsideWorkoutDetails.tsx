import { RequireRole } from '@app/components/accessibility/RequireRole';
import { Analytics } from '@app/components/analytics/Analytics';
import { Divider } from '@app/components/feedback/Divider';
import { UIStore } from '@app/components/screen-info/UIStore';
import { useContainer } from '@app/core/container/useContainer';
import { WorkoutDifficultyRating } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { calculateKj } from '@app/domain/training-stress/estimates';
import type { Workout } from '@app/domain/workouts/Workout';
import { KestrelCta, WorkoutAlternates } from '@app/slots/workouts';
import { ContentRenderer } from '@app/widgets/details/ContentRenderer';
import { WorkoutDetailsButton, WorkoutDetailsButtonContainer } from '@app/widgets/details/switches';
import { useWorkoutDifficulty } from '@app/widgets/levels/levelHooks';
import { RidegradeDetails, WorkoutProgressionChart } from '@app/widgets/levels/workoutLevels';
import { PlannedActivityDetails } from '@app/widgets/workout-details/PlannedActivityDetails';
import { WorkoutText } from '@app/widgets/workout-details/workoutDescription';
import { WorkoutDetailsChartContainer } from '@app/widgets/workout-details/WorkoutDetailsChartContainer';
import { WorkoutDetailsHeader } from '@app/widgets/workout-details/WorkoutDetailsHeader';
import { WorkoutDetailsInfoDisplay } from '@app/widgets/workout-details/WorkoutDetailsInfoDisplay';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

export interface WorkoutVersionProps {
  readonly workout: Workout;
  readonly plannedActivity?: PlannedActivity;
}

const SPACING = 24;
/** On a lower screen the chart scrolls with the texts, because it would leave them no room. */
const COMPACT_VIEW_MAX_HEIGHT = 640;

export const InsideWorkoutDetails = observer(function InsideWorkoutDetails(props: WorkoutVersionProps) {
  const { workout, plannedActivity } = props;
  const ftp = useContainer(MemberService).current?.ftp ?? 0;
  const isCompact = useContainer(UIStore).screenInfo.dimensions.height < COMPACT_VIEW_MAX_HEIGHT;
  const top = (
    <View>
      <WorkoutDetailsHeader name={workout.name} workout={workout} />
      <WorkoutDetailsChartContainer workout={workout} />
    </View>
  );
  return (
    <>
      {!isCompact && top}
      <ScrollView testID="workoutDetailsScrollView">
        {isCompact && top}
        <View style={styles.block}>
          {plannedActivity && <PlannedActivityDetails plannedActivity={plannedActivity} workout={workout} />}
          <WorkoutDetailsInfoDisplay
            duration={workout.duration}
            tss={workout.tss}
            intensityFactor={workout.intensityFactor}
            kj={calculateKj(workout.averageFtpPercent, ftp)}
          />
        </View>
        <InsideWorkoutDetailsPanelSwitch {...props} />
      </ScrollView>
      {workout.isTest && KestrelCta.isBound() && (
        <KestrelCta
          testType={plannedActivity?.lazyWorkout?.name ?? tStr('Ramp Test')}
          source={plannedActivity ? 'calendar-details' : 'workout-list'}
          test={{ workoutId: workout.id, name: workout.name, activityId: plannedActivity?.id ?? null }}
        />
      )}
    </>
  );
});

const InsideWorkoutDetailsPanelSwitch = observer(function InsideWorkoutDetailsPanelSwitch(props: WorkoutVersionProps) {
  const { workout } = props;
  const analytics = useContainer(Analytics);
  const [selectedPanel, setSelectedPanel] = useState<'details' | 'alternates'>('details');
  // Tests have no zone, and so no difficulty.
  const difficulty = useWorkoutDifficulty({
    progressionId: workout.progressionId,
    workoutRungmark: workout.rungmark,
    workoutId: workout.id,
  });
  const isWithinReach = !!difficulty && difficulty !== WorkoutDifficultyRating['Not Recommended'];
  const shouldUseAlternates = WorkoutAlternates.isBound() && isWithinReach && !workout.isCustom;
  const segment = (panel: typeof selectedPanel) => ({
    isSelected: selectedPanel === panel,
    onPress: () => {
      void analytics.logClickEvent(panel);
      setSelectedPanel(panel);
    },
  });
  return (
    <>
      {shouldUseAlternates ? (
        <WorkoutDetailsButtonContainer>
          <WorkoutDetailsButton text={tStr('Details')} {...segment('details')} />
          <WorkoutDetailsButton text={tStr('Alternates')} testID="alternatesButton" {...segment('alternates')} />
        </WorkoutDetailsButtonContainer>
      ) : (
        <Divider color="grey5" />
      )}
      {shouldUseAlternates && selectedPanel === 'alternates' ? (
        <View style={styles.alternates}>
          <WorkoutAlternates {...props} />
        </View>
      ) : (
        <Details workout={workout} />
      )}
    </>
  );
});

const Details = observer(function Details({ workout }: WorkoutVersionProps) {
  const instructions = workout.hasText
    ? tStr('Yes, has workout instructions')
    : tStr('No, does not have workout instructions');
  return (
    <View style={[styles.block, styles.sections]}>
      <RequireRole roles={Roles.RidegradesV2}>
        <RidegradeDetails workout={workout} />
      </RequireRole>
      <WorkoutText name={tStr('Description')} content={workout.displayDescription} />
      <RequireRole roles={Roles.RidegradesV2EarlyAccess}>
        <WorkoutProgressionChart workout={workout} />
      </RequireRole>
      <WorkoutText name={tStr('Goals')} content={workout.displayGoals} />
      <ContentRenderer name={tStr('Instructions')} content={instructions} />
    </View>
  );
});

const styles = StyleSheet.create({
  block: { padding: SPACING },
  sections: { paddingBottom: 0 },
  alternates: { paddingVertical: SPACING },
});
