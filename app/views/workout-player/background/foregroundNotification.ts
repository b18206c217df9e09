/*
 * Keeps an ongoing notification in step with the ride. An autorun turns the controller's state
 * into a text and one button, and runs again when observable state that it read changes. A press
 * comes back as the button's id and plays or pauses the ride.
 */
import { PlayerStageType } from '@app/core/training/playerStage';
import { tStr } from '@app/core/translation/tStr';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import type { NotificationContent } from '@platform/notification/ongoingNotification';
import { autorun } from 'mobx';
import type { PlayerServices } from '../model/PlayerServices';
import { formatDuration } from '../stats/statTexts';

const TAG = 'workout_player_foreground';
const PLAY = 'play_button';
const PAUSE = 'pause_button';

/** Shows the state of the ride in a notification, with a button to play or pause. Returns a function that ends this. */
export function setupForegroundNotifications(ride: WorkoutPlayerController, services: PlayerServices): () => void {
  const { platform, logger } = services;
  logger.log(`Starting foreground service. Manufacturer: ${platform.manufacturer}`);
  const notification = platform.startOngoingNotification(TAG, (pressId) => {
    if (pressId === PAUSE) ride.pause();
    else if (pressId === PLAY) ride.play(true);
  });
  const stopUpdating = autorun(() => {
    const content = describe(ride);
    if (content) notification.show(content);
  });
  return () => {
    // Goes first, so that no later change in the ride can show content on a notification that has
    // been stopped.
    stopUpdating();
    notification.stop();
  };
}

/** Gives null once the ride has ended, and the last content then stays. */
function describe(ride: WorkoutPlayerController): NotificationContent | null {
  const start = { title: tStr('Start Workout'), pressId: PLAY };
  // Tested before the stage, so a running countdown hides whatever the stage would show.
  if (ride.countdown.isCountingDown) {
    // The text runs one behind the counter: at 4 it says 3, and at 1 the result is 0, so "Workout
    // Starting" takes its place.
    const countdownSeconds = ride.countdown.seconds - 1;
    const counting = tStr({ id: 'Starting in {countdownSeconds}...', values: { countdownSeconds } });
    return { body: countdownSeconds > 0 ? counting : tStr('Workout Starting'), action: start };
  }
  // Read inside the autorun, so a new tick refreshes the notification. During a countdown this
  // line is not reached.
  const body = `${formatDuration(ride.tickToDisplay)} / ${formatDuration(ride.course?.lastTickToDisplay)}`;
  const name = ride.workoutName ?? '';
  switch (ride.playerStage) {
    case null:
      return { body: tStr('Ready to start'), action: start };
    case PlayerStageType.Running:
      return { body, subtitle: name, action: { title: tStr('Pause Workout'), pressId: PAUSE } };
    case PlayerStageType.Paused: {
      const subtitle = tStr({ id: '{0} - Paused', values: { 0: name } });
      return { body, subtitle, action: { title: tStr('Resume Workout'), pressId: PLAY } };
    }
    case PlayerStageType.WorkoutComplete:
    case PlayerStageType.Discarded:
    case PlayerStageType.Disposed:
      return null;
  }
}
