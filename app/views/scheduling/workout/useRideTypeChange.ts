/*
 * Switches the ride in the scheduling form between its inside and outside versions and the group
 * and solo open rides. Open rides and versions already loaded are applied at once. For other
 * choices on an edited open ride, the workout behind it is fetched first, and the form counts as
 * busy meanwhile. A choice that cannot be met leaves the form unchanged and shows a banner.
 */
import { BannerService } from '@app/components/banners/BannerService';
import type { Form } from '@app/components/forms/useForm';
import { useContainer } from '@app/core/container/useContainer';
import { RideType } from '@app/core/enumerations';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { WorkoutDetailsService, type WorkoutState } from '@app/widgets/workout-details/WorkoutDetailsService';
import { useState } from 'react';
import { chosenWorkout, type ScheduleWorkoutFormValues, SELECTION_OF } from './workoutValues';

/** Changes the version or the kind of the ride in the form, and previews it in the details and on the calendar. */
export function useRideTypeChange(
  form: Form<ScheduleWorkoutFormValues>,
  initial: ScheduleWorkoutFormValues,
  edited?: PlannedActivity,
) {
  const details = useContainer(WorkoutDetailsService);
  const scheduling = useContainer(CalendarSchedulingService);
  const workouts = useContainer(IWorkoutServiceType);
  const banners = useContainer(BannerService);
  const [isBusy, setIsBusy] = useState(false);

  const choose = (workoutState: WorkoutState) => {
    const { selection } = workoutState;
    // Going back to the open ride the form was opened with is not new: it gets its initial name
    // again, not the default one.
    const isNewOpenRide = !chosenWorkout(workoutState) && selection !== initial.workoutState.selection;
    const openRideName = selection === 'group' ? tStr('Group Ride') : tStr('Solo Ride');
    form.change({
      workoutState,
      plannedActivityName: isNewOpenRide ? openRideName : initial.plannedActivityName,
      plannedActivityDuration: initial.plannedActivityDuration,
    });
    // Null removes an earlier preview, so the calendar shows the activity's own name again.
    edited?.setPreviewedName(isNewOpenRide ? openRideName : null);
    details.preview(workoutState);
  };

  /** Asks the web service for the workout that an open ride has replaced. */
  const workoutsBehind = async ({ id }: PlannedActivity) => {
    const { workoutId } = await scheduling.toggleOpenType(id, RideType.VLIndoor, true);
    const workout = workoutId ? await workouts.get(workoutId) : null;
    return workout && details.calculateWorkoutState({ type: 'workout', workout });
  };

  const changeRideType = async (rideType: RideType) => {
    const selection = SELECTION_OF[rideType];
    const wanted = { ...form.values.workoutState, selection };
    if (selection === 'group' || selection === 'solo' || chosenWorkout(wanted)) return choose(wanted);
    setIsBusy(true);
    // A failed fetch is logged and leaves no state, which leads to the general error below.
    // Without an open ride there is nothing to fetch, so the current state is tried again.
    const behind = edited?.isOpenRide
      ? await workoutsBehind(edited).catch((failure: unknown) =>
          logFailure('The workout of an open ride was not fetched', failure),
        )
      : form.values.workoutState;
    setIsBusy(false);
    if (behind && chosenWorkout({ ...behind, selection })) return choose({ ...behind, selection });
    // An inside version proves that the workout was found, so only its outside version is lacking.
    const isMissing = behind?.inside && selection === 'outside';
    const fetchingFailed = tStr('There was an error fetching the workout');
    banners.calendar.show(isMissing ? tStr('This workout has no outside version') : fetchingFailed, true);
  };
  return { isBusy, changeRideType: (rideType: RideType) => void changeRideType(rideType) };
}
