import { BannerService } from '@app/components/banners/BannerService';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import type { PlannedActivityCompletionProps } from '@app/slots/workouts';
import { WorkoutDetailsSubtitle } from '@app/widgets/details/detailsTexts';
import { ToggleSwitch } from '@app/widgets/details/switches';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';

/** The switch that marks an activity as done. It moves at once, and back again if the change is not saved. */
export const PlannedActivityCompletion = observer(function PlannedActivityCompletion(
  props: PlannedActivityCompletionProps,
) {
  const { plannedActivity, onUpdate } = props;
  const scheduling = useContainer(ActivitySchedulingService);
  const banner = useContainer(BannerService).calendar;
  const [pending, setPending] = useState<boolean | null>(null);

  const mark = async (isDone: boolean) => {
    if (pending !== null) return;
    setPending(isDone);
    try {
      const saved = await scheduling.updatePlannedActivityIsComplete(plannedActivity, isDone);
      if (saved) await onUpdate(saved);
      else banner.show(tStr('Internet connection required for submission'), true);
    } catch (failure) {
      logFailure('An activity was not marked as done or open', failure);
      banner.show(tStr('Something went wrong, please try again.'), true);
    }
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
