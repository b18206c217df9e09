/*
 * Draws the footer of a planned workout: edit and delete are there in any case, while the other
 * buttons depend on the workout. Saving in the edit panel comes back through onUpdateComplete,
 * which passes the changed activity to the caller and then, if the member's setting allows it, has
 * the plan checked for adaptations. Loading is left to the caller's onLoadWorkout.
 */
import { useClick } from '@app/components/analytics/useClick';
import { useFirstPress } from '@app/components/buttons/useFirstPress';
import {
  SidePanelFooter,
  SidePanelFooterGap,
  SidePanelFooterSpacer,
} from '@app/components/side-panel/blocks/SidePanelFooter';
import {
  SidePanelFooterButton,
  SidePanelFooterIconButton,
} from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { type PlannedWorkoutFooterProps, SCHEDULE_WORKOUT_KEY } from '@app/slots/workouts';
import { useOpenDeleteConfirmation } from '@app/widgets/scheduling/useOpenDeleteConfirmation';
import { AdminWorkoutCompleterButton } from '@app/widgets/workout-details/AdminWorkoutCompleter';
import { observer } from 'mobx-react-lite';
import { EditScheduledWorkout } from '../workout/workoutPanels';

export const CalendarPlannedWorkoutDetailsFooter = observer(function CalendarPlannedWorkoutDetailsFooter(
  props: PlannedWorkoutFooterProps,
) {
  const { workout, plannedActivity, onLoadWorkout, onUpdate } = props;
  const panels = useContainer(SidePanelService);
  const click = useClick();
  const settings = useContainer(IMemberSettingServiceType);
  const adaptation = useContainer(PlanAdaptationViewModel);
  const askToDelete = useOpenDeleteConfirmation(plannedActivity);

  // The caller's update is started but not awaited. The adaptation check therefore does not wait
  // for it, and still runs if the update is rejected.
  const onUpdateComplete = (updated: PlannedActivity) => {
    logFailureOf(onUpdate(updated), 'The changed activity was not shown');
    // The workout may have been moved to a day on which the rider should rest.
    if (!settings.value(MemberSettingKey.isDlEnabled)) return;
    // The reset has to come before the check. After it, the reset could wipe a status that the new
    // check had already set.
    adaptation.resetStatus();
    void adaptation.checkForAdaptations(true);
  };
  const edit = useFirstPress(
    click('edit', () =>
      panels.openSlideOut(EditScheduledWorkout, { plannedActivity, onUpdateComplete }, SCHEDULE_WORKOUT_KEY),
    ),
  );
  // The click is logged under its own name here, while the admin button below gets the bare
  // onLoadWorkout.
  const load = useFirstPress(click('load_workout', onLoadWorkout));
  // Without a workout, edit and delete are all that remains. A test workout can be loaded but has
  // no completer button, and an outside workout has the completer button but cannot be loaded
  // here.
  return (
    <SidePanelFooter>
      <SidePanelFooterIconButton icon="edit" accessibilityLabel={tStr('Edit Workout')} onPress={edit} />
      {workout && !workout.isTest && <AdminWorkoutCompleterButton onLoadWorkout={onLoadWorkout} />}
      <SidePanelFooterGap />
      <SidePanelFooterIconButton icon="delete" accessibilityLabel={tStr('Delete Workout')} onPress={askToDelete} />
      <SidePanelFooterSpacer />
      {workout && !workout.isOutside && (
        <SidePanelFooterButton text={tStr('Load Workout')} type="primary" onPress={load} />
      )}
    </SidePanelFooter>
  );
});
