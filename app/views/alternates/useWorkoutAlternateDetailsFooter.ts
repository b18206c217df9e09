/*
 * Builds the footer buttons for the details of an alternate workout and the actions behind them.
 * The variant held by the details service decides between one Replace button and the pair Open and
 * Schedule. Replacing goes through a confirmation and then the scheduling service, opening hands
 * the alternate to the details service, and scheduling first loads it there and then shows the
 * schedule form. Each path publishes a tracking message, and for replacing and scheduling this
 * waits until the change has been accepted or the form reports back.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { useFirstPress } from '@app/components/buttons/useFirstPress';
import type { FooterDescription } from '@app/components/side-panel/blocks/Footer';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { tStr } from '@app/core/translation/tStr';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import type { Workout } from '@app/domain/workouts/Workout';
import { SCHEDULE_WORKOUT_KEY, ScheduleWorkout } from '@app/slots/workouts';
import { useConfirmedChange } from '@app/widgets/scheduling/useConfirmedChange';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { isTablet } from '@platform/device/startFlags';

/** An alternate of a planned workout replaces it. Any other is ridden at once, or scheduled. */
export function useWorkoutAlternateDetailsFooter(alternate: Workout): FooterDescription {
  const details = useContainer(WorkoutDetailsService);
  const scheduling = useContainer(ActivitySchedulingService);
  const panels = useContainer(SidePanelService);
  const banners = useContainer(BannerService);
  const bus = useContainer(MessageBus);
  const confirm = useConfirmedChange();
  // The original id may be null or undefined, as there need not be a workout that the alternate
  // stands in for.
  const track = (action: string, originalId: number | null | undefined) =>
    void bus.publish(trackedAction(action, { workoutId: alternate.id, originalId }));

  const replace = () => {
    const planned = details.plannedActivity;
    // The variant that offers Replace and the planned activity are separate fields of the service,
    // so the second is checked here and not assumed from the first.
    if (!planned) throw new Error('You cannot replace non-planned activity workout with an alternate.');
    // Read before anything is sent, so that the tracking message names the replaced workout even
    // if the planned activity has changed by then.
    const { workoutId, isRecurring } = planned;
    confirm(planned, {
      single: {
        title: tStr('Replace This Ride?'),
        text: tStr('Are you sure you want to replace your current workout? This action cannot be undone.'),
        confirmText: tStr('Replace'),
      },
      recurring: { title: tStr('Edit Repeating Event') },
      // The selection comes from the confirmation step and is passed on unchanged with the planned
      // activity and its replacement.
      send: (selection) => scheduling.replaceWorkoutWithAlternate(planned, alternate, selection),
      onAccepted: () => {
        track('AlternateWorkoutReplace', workoutId);
        banners.calendar.show(
          isRecurring ? tStr('Recurring activity successfully updated') : tStr('Workout successfully updated'),
        );
      },
      failureText: tStr('An error occurred updating your workout'),
    });
  };

  const open = useFirstPress(() => {
    void bus.publish(trackedAction('AlternateWorkoutOpen', alternate.id));
    details.handleLoadWorkout(alternate);
  });

  const openScheduleForm = async () => {
    // Must be read before the next call, which hands the alternate to the same service. Read
    // later, the id could be that of the alternate instead of the workout it was opened from.
    const originalId = details.workout?.id;
    // Awaited because the form's date is taken from the same service just below.
    await details.calculateAndSetState({ type: 'workout', workout: alternate });
    // On tablets the current slide-out is closed first, as the form opens in a slide-out too.
    if (isTablet) panels.closeSlideOut();
    // Runs when the form calls back, so a form that is abandoned leaves no schedule message.
    const onSchedule = () => track('AlternateWorkoutSchedule', originalId);
    const props = { date: details.date, variantType: 'alternate', onSchedule } as const;
    panels.openSlideOut(ScheduleWorkout, props, SCHEDULE_WORKOUT_KEY);
  };
  const schedule = useFirstPress(() => void openScheduleForm());

  if (details.variantType === 'replace-original') {
    return { type: 'back-and-success', button2: { text: tStr('Replace'), onPress: replace } };
  }
  return {
    type: 'custom-and-success',
    button1: { text: tStr('Open'), onPress: open },
    button2: { text: tStr('Schedule'), onPress: schedule },
  };
}
