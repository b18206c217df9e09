/*
 * Turns the route's parameters into a ride on screen: the player once the visit has a view model,
 * a loading text while there is neither view model nor error, and otherwise a failure screen with
 * retry and close. The loaded ride lies beside the survey overlay inside an error boundary of its
 * own, and its view model is told whenever the screen gains focus. Whether the screen may turn
 * follows the UI store for as long as the view is mounted.
 */
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import { ErrorBoundary, SilentBoundary } from '@app/components/failures/ErrorBoundary';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { Loading } from '@app/components/feedback/Loading';
import { UIStore } from '@app/components/screen-info/UIStore';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { ROUTES } from '@app/navigation/routes';
import { useRouteParams } from '@app/navigation/useRouteParams';
import { WorkoutSurveyOverlay } from '@app/slots/afterRide';
import { lockToPortrait, unlockAllOrientations } from '@platform/device/orientation';
import { isTablet } from '@platform/device/startFlags';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PlayerProps } from './layout/playerFrame';
import { WorkoutPlayer } from './layout/WorkoutPlayer';
import { PlayerVisit } from './model/PlayerVisit';

/** The screen of a ride, new or resumed. */
export const WorkoutPlayerView = observer(function WorkoutPlayerView() {
  const { viewModel: visit, error, retry } = useViewModel(PlayerVisit, useRouteParams(ROUTES.WORKOUT_PLAYER));
  useSendScreenMainViewEvent('workout_player');
  useFreeOrientation();
  // The view model is tested before the error, so a loaded ride stays on screen even when an error
  // is set too.
  if (visit.viewModel) return <LoadedRide viewModel={visit.viewModel} />;
  if (!error) return <Loading label={tStr('Loading Workout')} />;
  const title = tStr('This workout could not be loaded');
  return <FailureScreen title={title} failure={error} onRetry={retry} onClose={() => visit.leave()} />;
});

const LoadedRide = observer(function LoadedRide({ viewModel }: PlayerProps) {
  const { ending, hasStartedAtLeastOnce } = viewModel;
  const navigation = useNavigation();
  // Memoised because useFocusEffect runs again for each new function it gets; otherwise every
  // render in focus would count as an arrival. What the method returns becomes the effect's
  // cleanup.
  useFocusEffect(useCallback(() => viewModel.handleNavigateToWorkoutPlayer(), [viewModel]));
  useEffect(() => {
    if (hasStartedAtLeastOnce) navigation.setOptions({ gestureEnabled: false });
  }, [hasStartedAtLeastOnce, navigation]);

  // While covered, the player stays mounted but takes no input.
  const isCovered = ending.surveyViewModel.surveySection !== null || ending.enableSurveyDebug;
  // The route's own boundary would unmount the view model, and the ride with it.
  return (
    <ErrorBoundary onClose={() => ending.quitWorkout()}>
      <View inert={isCovered} style={styles.player}>
        <WorkoutPlayer viewModel={viewModel} />
      </View>
      <SilentBoundary>
        <WorkoutSurveyOverlay viewModel={ending} />
      </SilentBoundary>
    </ErrorBoundary>
  );
});

/** The player is the one screen that a phone may show on its side. */
function useFreeOrientation(): void {
  const { isOrientationAllowedToChange: mayTurn } = useContainer(UIStore).screenInfo;
  useEffect(() => {
    void (mayTurn ? unlockAllOrientations() : lockToPortrait());
    // Also runs when mayTurn changes, with the old value. A phone goes back to portrait on
    // leaving; a tablet that could turn stays free.
    return () => void (mayTurn && isTablet ? unlockAllOrientations() : lockToPortrait());
  }, [mayTurn]);
}

const styles = StyleSheet.create({
  player: { flex: 1 },
});
