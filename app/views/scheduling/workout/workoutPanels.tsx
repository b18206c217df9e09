/*
 * Two side panels share one form: one plans the workout that the details show, the other changes a
 * workout that is already on the calendar. Both read the chosen workouts from
 * WorkoutDetailsService, which must already hold a workoutState. A new workout goes through
 * runFormSubmitFn to the scheduling service, and the panels close once that gives a result. An
 * edit goes through useActivityEdit, whose callbacks build the form's values from the activity and
 * turn them back into an update.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { MemberService } from '@app/domain/member/MemberService';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { NO_REPEAT } from '@app/domain/scheduling/recurrenceFields';
import type { ScheduleWorkoutProps } from '@app/slots/workouts';
import { WorkoutDetailsService, type WorkoutState } from '@app/widgets/workout-details/WorkoutDetailsService';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useActivityEdit } from '../useActivityEdit';
import { ScheduleWorkoutForm } from './ScheduleWorkoutForm';
import { isSeriesOnly, type ScheduleWorkoutFormValues, toUpdate } from './workoutValues';

/**
 * The form's values require a workoutState, so a missing one stops here with an error instead of
 * reaching the form.
 */
function shownState({ workoutState }: WorkoutDetailsService): WorkoutState {
  if (workoutState) return workoutState;
  throw new Error('Need to set workoutState in WorkoutDetailsService before opening ScheduleWorkoutForm');
}

/** Puts the workout that the details show on the calendar. */
export function ScheduleWorkout({ date, onSchedule, variantType = 'default' }: ScheduleWorkoutProps) {
  useSubscribeToLanguageChanges();
  useSendScreenViewEvent('schedule_workout');
  const details = useContainer(WorkoutDetailsService);
  const members = useContainer(MemberService);
  const scheduling = useContainer(ActivitySchedulingService);
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // The initializer counts for the first render alone, so a later change of the date or the
  // details leaves these starting values as they were. Without a date, the form starts on today.
  const [initialValues] = useState<ScheduleWorkoutFormValues>(() => ({
    date: date ? toStoredDay(date) : todayOf(members),
    timeOfDay: null,
    recurrence: NO_REPEAT,
    workoutState: shownState(details),
  }));
  const closePanels = useClosePanels();
  // Lives as long as the mounted panel, so a second attempt after a failed one sends the same id
  // again.
  const [formId] = useState(() => crypto.randomUUID());
  // Without a result, nothing is closed and onSchedule is not called, so the rider can try again.
  const schedule = async (values: ScheduleWorkoutFormValues) => {
    const scheduled = await runFormSubmitFn(() => scheduling.scheduleWorkout(values, formId));
    if (!scheduled) return null;
    onSchedule?.();
    closePanels();
    return scheduled;
  };
  return (
    <ScheduleWorkoutForm
      isNew
      title={variantType === 'alternate' ? tStr('Schedule Alternate') : tStr('Schedule Workout')}
      submitButtonText={tStr('Add to Calendar')}
      initialValues={initialValues}
      onSubmit={schedule}
      sidePanelState={sidePanelState}
    />
  );
}

export interface EditScheduledWorkoutProps {
  /** The one that the details show. */
  readonly plannedActivity: PlannedActivity;
  readonly onUpdateComplete: (updated: PlannedActivity) => void;
}

export const EditScheduledWorkout = observer(function EditScheduledWorkout(props: EditScheduledWorkoutProps) {
  const { plannedActivity, onUpdateComplete } = props;
  useSubscribeToLanguageChanges();
  const details = useContainer(WorkoutDetailsService);
  const scheduling = useContainer(ActivitySchedulingService);
  const { activity, form } = useActivityEdit<ScheduleWorkoutFormValues>({
    plannedActivity,
    isSeriesOnly,
    // A workoutState that was submitted wins over the one in the details. The name is filled in
    // for an open ride alone, the duration in both cases.
    valuesOf: (edited, submitted) => ({
      date: edited.date,
      timeOfDay: edited.displayedTimeOfDay,
      recurrence: scheduling.recurrenceOf(edited),
      workoutState: submitted?.workoutState ?? shownState(details),
      plannedActivityName: edited.isOpenRide ? edited.name : undefined,
      plannedActivityDuration: edited.duration,
    }),
    // When changes has no workoutState key, as after a new time alone, toUpdate gets false and
    // sends both workouts as null, so the planned one stays.
    update: (edited, values, selection, changes) =>
      scheduling.updateWorkout(edited, toUpdate(values, edited, 'workoutState' in changes), selection),
    // The previewed name goes first, so that onUpdateComplete gets an activity without one.
    onUpdate: (updated) => {
      updated.setPreviewedName(null);
      onUpdateComplete(updated);
    },
  });

  // A choice that was not saved must not stay on the calendar and in the details.
  useEffect(() => () => activity.setPreviewedName(null), [activity]);
  // Kept apart from the effect above, because a new activity has to clear the name on the old one
  // without ending the preview in the details.
  useEffect(() => () => details.endPreview(), [details]);

  return (
    <ScheduleWorkoutForm
      {...form}
      isNew={false}
      title={tStr('Edit Workout')}
      submitButtonText={tStr('Save')}
      plannedActivity={activity}
    />
  );
});
