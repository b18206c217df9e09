/*
 * Chooses the buttons at the foot of the details panel by footer type, from nothing at all to
 * scheduling, loading and sending to a watch. The workout comes from the shared service and not
 * from the props, so the buttons follow the version selected in the tabs. Every way of loading
 * runs through one function, which reports the use of a suggestion before it starts the ride.
 */
import { useClick } from '@app/components/analytics/useClick';
import { useFirstPress } from '@app/components/buttons/useFirstPress';
import { SidePanelFooter, SidePanelFooterSpacer } from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { tStr } from '@app/core/translation/tStr';
import { PushToAppleWatchButton } from '@app/slots/watch';
import {
  CalendarPlannedWorkoutDetailsFooter,
  type MockRideOptions,
  SCHEDULE_WORKOUT_KEY,
  ScheduleWorkout,
  WORKOUT_DETAILS_KEY,
  type WorkoutDetailsProps,
} from '@app/slots/workouts';
import { useCanUseWorkoutKit } from '@app/widgets/watch/watchHooks';
import { AdminWorkoutCompleterButton } from '@app/widgets/workout-details/AdminWorkoutCompleter';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { observer } from 'mobx-react-lite';

export const WorkoutDetailsFooter = observer(function WorkoutDetailsFooter(props: WorkoutDetailsProps) {
  const { footerType, isSuggestion } = props;
  const details = useContainer(WorkoutDetailsService);
  const panels = useContainer(SidePanelService);
  const click = useClick();
  const bus = useContainer(MessageBus);
  const canUseWorkoutKit = useCanUseWorkoutKit();
  const { workout, plannedActivity } = details;

  // Reports only suggested workouts, and does not wait for the message to be delivered, so the
  // press goes on at once.
  const trackSuggestion = (action: string) => {
    if (isSuggestion && workout) void bus.publish(trackedAction(action, workout.id));
  };
  const schedule = useFirstPress(
    click('schedule', () => {
      trackSuggestion('SuggestedWorkoutScheduleClicked');
      panels.openSlideOut(ScheduleWorkout, { date: details.date }, SCHEDULE_WORKOUT_KEY);
    }),
  );
  // The planned footer and the staff button get this function directly, because they may pass
  // options for a simulated ride. The panel's own button uses the wrapped one below.
  const load = (options?: MockRideOptions) => {
    trackSuggestion('SuggestedWorkoutLoadClicked');
    details.handleLoadWorkout(workout, plannedActivity, options);
  };
  const loadOnPress = useFirstPress(click('load_workout', load));

  // The early returns stand below all hooks, because React needs the same hooks on every render.
  if (footerType === 'none') return null;
  if (footerType === 'planned-workout') {
    if (!plannedActivity) return null;
    return (
      <CalendarPlannedWorkoutDetailsFooter
        workout={workout}
        plannedActivity={plannedActivity}
        onLoadWorkout={load}
        onUpdate={details.showPlanned}
      />
    );
  }

  const scheduleButton = { text: tStr('Schedule'), icon: 'calendar', onPress: schedule } as const;
  // The remaining types get a Back button, and Schedule beside it unless the type is 'back-only'.
  if (footerType !== 'schedule-and-load') {
    return (
      <SidePanelFooter>
        <SidePanelFooterButton text={tStr('Back')} onPress={() => panels.goBackForScreen(WORKOUT_DETAILS_KEY)} />
        {footerType !== 'back-only' && <SidePanelFooterButton {...scheduleButton} type="primary" />}
      </SidePanelFooter>
    );
  }

  // Loading needs an inside workout whose plan, if there is one, is not complete. The watch button
  // needs an outside workout, so the two never appear together. Tests are kept from both the watch
  // and the staff button.
  const canLoad = !!workout && !workout.isOutside && !plannedActivity?.isComplete;
  return (
    <SidePanelFooter>
      <SidePanelFooterButton {...scheduleButton} />
      <SidePanelFooterSpacer />
      {canUseWorkoutKit && workout?.isOutside && !workout.isTest && (
        <PushToAppleWatchButton key={workout.id} workoutId={workout.id} />
      )}
      {canLoad && <SidePanelFooterButton text={tStr('Load Workout')} type="primary" onPress={loadOnPress} />}
      {canLoad && !workout.isTest && <AdminWorkoutCompleterButton onLoadWorkout={load} />}
    </SidePanelFooter>
  );
});
