import { BannerService } from '@app/components/banners/BannerService';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import type { PlannedActivityCompletionProps } from '@app/slots/workouts';
import { WorkoutDetailsSubtitle } from '@app/widgets/details/detailsTexts';
import { ToggleSwitch } from '@app/widgets/details/switches';
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';

/** The switch that marks an activity as done. It moves at once, and back again if the change is not saved. */
export const PlannedActivityCompletion = observer(function PlannedActivityCompletion(
  props: PlannedActivityCompletionProps,
) {
  const { plannedActivity, onUpdate } = props;
  const scheduling = useContainer(ActivitySchedulingService);
  const banner = useContainer(BannerService).calendar;
  const [pending, setPending] = useState<boolean | null>(null);
  /** The latest choice, while one is being sent. */
  const wanted = useRef<boolean | null>(null);

  const mark = async (choice: boolean) => {
    const isSending = wanted.current !== null;
    wanted.current = choice;
    setPending(choice);
    // A choice that is changed while it is being sent is followed by the new one.
    if (isSending) return;
    let sent: boolean | null = null;
    let activity: PlannedActivity | null = plannedActivity;
    try {
      while (activity && wanted.current !== sent) {
        sent = wanted.current;
        activity = await scheduling.updatePlannedActivityIsComplete(activity, sent);
        if (activity) await onUpdate(activity);
        else banner.show(tStr('Internet connection required for submission'), true);
      }
    } catch (failure) {
      logFailure('An activity was not marked as done or open', failure);
      banner.show(tStr('Something went wrong, please try again.'), true);
    }
    wanted.current = null;
    setPending(null);
  };
  const isDone = pending ?? plannedActivity.isManualComplete;
  return (
    <>
      {/* Once it is done, the line begins with this word. */}
      {!isDone && <WorkoutDetailsSubtitle aria-hidden text={tStr('Completed')} />}
      <ToggleSwitch accessibilityLabel={tStr('Completed')} value={isDone} onValueChange={(isOn) => void mark(isOn)} />
    </>
  );
});
