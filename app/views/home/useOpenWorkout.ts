/*
 * Loads a workout by its id and then opens its details in the primary side panel, dated with the
 * current time.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { utcNow } from '@app/core/dates/DateTime';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { WorkoutDetails } from '@app/slots/workouts';

/** Returns a function that opens the details of a catalogue workout, from where it is loaded or scheduled for today. */
export function useOpenWorkout({ isSuggestion = false } = {}): (workoutId: number) => Promise<void> {
  const workouts = useContainer(IWorkoutServiceType);
  const panels = useContainer(SidePanelService);
  const banners = useContainer(BannerService);
  const dates = useDateFormatter();
  return async (workoutId) => {
    // A failed load is logged and then treated like a missing workout: the banner appears and no
    // panel opens. The returned promise does not reject for it, so callers can leave it unawaited.
    const workout = await workouts
      .get(workoutId)
      .catch((failure: unknown) => logFailure('A workout was not opened', failure));
    if (!workout) return banners.error.show(tStr('This workout could not be opened. Please try again.'));
    const panel = { type: 'workout', footerType: 'schedule-and-load', variantType: 'schedule' } as const;
    // The time is read at the press and not at rendering, so a screen left open past midnight
    // still passes the new day.
    panels.openPrimary(WorkoutDetails, { ...panel, workout, isSuggestion, date: dates.withTz(utcNow()) });
  };
}
