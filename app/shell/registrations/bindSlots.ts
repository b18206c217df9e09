import { SupportPanel } from '@app/slots/account';
import { PostWorkoutDetails, WorkoutSurveyOverlay } from '@app/slots/afterRide';
import { DeviceHelpPanel, DeviceQuickActionsBottomSheet } from '@app/slots/devices';
import { CustomPlanBlockAnnotation, CustomPlanOverview } from '@app/slots/plans';
import { NewFTP, NoPowerDataSheet } from '@app/slots/ridePrompts';
import {
  CalendarCompletedActivityDetails,
  CalendarCompletedWorkoutDetails,
  WorkoutDetailsSurvey,
} from '@app/slots/rides';
import { AddActivity, CalendarPlannedMiscDetails, EditMiscActivity } from '@app/slots/scheduling';
import {
  CalendarPlannedWorkoutDetailsFooter,
  CalendarWorkouts,
  PlannedActivityCompletion,
  PlannedMiscDetailsContainer,
  ScheduleWorkout,
  WorkoutAlternates,
  WorkoutDetails,
} from '@app/slots/workouts';
import { bindAdaptationSlots } from './bindAdaptationSlots';
import { bindCatalogueSlots } from './bindCatalogueSlots';
import { bindEventSlots } from './bindEventSlots';
import { bindFtpSlots } from './bindFtpSlots';
import { bindSettingsSlots } from './bindSettingsSlots';

/** Gives each slot the component of the feature that implements it. */
export function bindSlots(): void {
  bindAdaptationSlots();
  bindEventSlots();
  bindFtpSlots();
  bindCatalogueSlots();
  bindSettingsSlots();
  CalendarCompletedWorkoutDetails.bindTo(
    async () =>
      (await import('@app/views/activities/ride/CalendarCompletedWorkoutDetails')).CalendarCompletedWorkoutDetails,
  );
  PostWorkoutDetails.bindTo(async () => (await import('@app/views/post-ride/PostWorkoutDetails')).PostWorkoutDetails);
  WorkoutSurveyOverlay.bindTo(
    async () => (await import('@app/views/post-ride/WorkoutSurveyOverlay')).WorkoutSurveyOverlay,
  );
  WorkoutDetailsSurvey.bindTo(
    async () => (await import('@app/views/post-ride/question/WorkoutDetailsSurvey')).WorkoutDetailsSurvey,
  );
  NewFTP.bindTo(async () => (await import('@app/views/workout-player/prompts/NewFTP')).NewFTP);
  NoPowerDataSheet.bindTo(
    async () => (await import('@app/views/workout-player/prompts/NoPowerDataSheet')).NoPowerDataSheet,
  );
  CustomPlanOverview.bindTo(
    async () => (await import('@app/views/plans/overview/CustomPlanOverview')).CustomPlanOverview,
  );
  CustomPlanBlockAnnotation.bindTo(
    async () => (await import('@app/views/plans/block/CustomPlanBlockAnnotation')).CustomPlanBlockAnnotationWrapper,
  );
  SupportPanel.bindTo(async () => (await import('@app/views/account/support/SupportPanel')).SupportPanel);
  DeviceHelpPanel.bindTo(async () => (await import('@app/views/devices/help/DeviceHelpPanel')).DeviceHelpPanel);
  DeviceQuickActionsBottomSheet.bindTo(
    async () =>
      (await import('@app/views/devices/quick-actions/DeviceQuickActionsBottomSheet')).DeviceQuickActionsBottomSheet,
  );
  CalendarCompletedActivityDetails.bindTo(
    async () =>
      (await import('@app/views/activities/activity/CalendarCompletedActivityDetails'))
        .CalendarCompletedActivityDetails,
  );
  CalendarWorkouts.bindTo(async () => (await import('@app/views/workouts/CalendarWorkouts')).CalendarWorkouts);
  WorkoutDetails.bindTo(async () => (await import('@app/views/workout-details/WorkoutDetails')).WorkoutDetails);
  ScheduleWorkout.bindTo(async () => (await import('@app/views/scheduling/workout/workoutPanels')).ScheduleWorkout);
  WorkoutAlternates.bindTo(async () => (await import('@app/views/alternates/WorkoutAlternates')).WorkoutAlternates);
  PlannedMiscDetailsContainer.bindTo(
    async () => (await import('@app/views/scheduling/details/PlannedMiscDetailsContainer')).PlannedMiscDetailsContainer,
  );
  CalendarPlannedWorkoutDetailsFooter.bindTo(
    async () =>
      (await import('@app/views/scheduling/details/CalendarPlannedWorkoutDetailsFooter'))
        .CalendarPlannedWorkoutDetailsFooter,
  );
  PlannedActivityCompletion.bindTo(
    async () => (await import('@app/views/scheduling/details/PlannedActivityCompletion')).PlannedActivityCompletion,
  );
  CalendarPlannedMiscDetails.bindTo(
    async () => (await import('@app/views/scheduling/details/CalendarPlannedMiscDetails')).CalendarPlannedMiscDetails,
  );
  AddActivity.bindTo(async () => (await import('@app/views/scheduling/AddActivity')).AddActivity);
  EditMiscActivity.bindTo(
    async () => (await import('@app/views/scheduling/activity/miscActivityPanels')).EditMiscActivity,
  );
}
