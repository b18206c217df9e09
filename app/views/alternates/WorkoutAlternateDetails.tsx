/*
 * Shows an alternate workout in a full-size side panel, with its header, chart, figures and texts,
 * and a footer that is built by a hook. Which alternate it shows is decided by
 * WorkoutDetailsService, so one has to be selected there before the panel opens. When the panel
 * goes away, it tells the same service that it is closed.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { Divider } from '@app/components/feedback/Divider';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { calculateKj } from '@app/domain/training-stress/estimates';
import { InsideWorkoutTexts } from '@app/widgets/workout-details/workoutDescription';
import { WorkoutDetailsChartContainer } from '@app/widgets/workout-details/WorkoutDetailsChartContainer';
import { WorkoutDetailsHeader } from '@app/widgets/workout-details/WorkoutDetailsHeader';
import { WorkoutDetailsInfoDisplay } from '@app/widgets/workout-details/WorkoutDetailsInfoDisplay';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useWorkoutAlternateDetailsFooter } from './useWorkoutAlternateDetailsFooter';

export const ALTERNATE_DETAILS_KEY = 'WorkoutAlternateDetailsView';

/** The side panel of the alternate that is selected in the details. */
export const WorkoutAlternateDetails = observer(function WorkoutAlternateDetails() {
  useSendScreenViewEvent('workout_alternate');
  const details = useContainer(WorkoutDetailsService);
  // Without a current member, the energy is calculated with an FTP of 0.
  const ftp = useContainer(MemberService).current?.ftp ?? 0;
  // The details may be gone while this panel still slides away.
  const [opened] = useState(details.selectedAlternateWorkout);
  // The current selection wins, so the panel follows a switch to another alternate. The one from
  // the first render steps in only when the selection is cleared.
  const alternate = details.selectedAlternateWorkout ?? opened;
  // Reached only if nothing was selected when the panel opened. The check also guarantees the
  // footer hook a workout.
  if (!alternate) throw new Error('You cannot open WorkoutAlternateDetails without setting the selected alternate');
  const footer = useWorkoutAlternateDetailsFooter(alternate);
  // Does nothing on mounting. The returned function runs when the panel unmounts, however it was
  // closed.
  useEffect(() => () => details.setIsAlternatePanelOpen(false), [details]);

  // The key gives each alternate a scroll view of its own, so another one starts at the top and
  // not at the old scroll position.
  return (
    <BasicSidePanel fullSize title={tStr('Workout Alternate')} sidePanelKey={ALTERNATE_DETAILS_KEY} footer={footer}>
      <ScrollView key={alternate.id} tabIndex={0}>
        <WorkoutDetailsHeader name={alternate.name} workout={alternate} />
        <WorkoutDetailsChartContainer workout={alternate} />
        <View style={styles.block}>
          <WorkoutDetailsInfoDisplay
            duration={alternate.duration}
            tss={alternate.tss}
            intensityFactor={alternate.intensityFactor}
            kj={calculateKj(alternate.averageFtpPercent, ftp)}
          />
        </View>
        <Divider color="grey5" />
        <View style={styles.block}>
          <InsideWorkoutTexts workout={alternate} />
        </View>
      </ScrollView>
    </BasicSidePanel>
  );
});

const styles = StyleSheet.create({ block: { padding: 24 } });
