/*
 * Connects the slots declared under `app/slots` with the views that fill them, so that a screen
 * can use a slot without importing the view behind it. Each binding hands over an async loader and
 * not a component: running `bindSlots` imports no view, and a module is fetched when its loader is
 * first called. The bindings do not depend on one another, so their order serves the reader alone.
 * A new slot needs a binding here, because the test of this function collects the slots from their
 * folder and preloads each one.
 */
import { SupportPanel } from '@app/slots/account';
import { PostRampTest, PostWorkoutDetails, WorkoutSurveyOverlay } from '@app/slots/afterRide';
import { ChooseDeviceNotice, DeviceHelpPanel, DeviceQuickActionsBottomSheet } from '@app/slots/devices';
import {
  EnableKestrelModal,
  KestrelReminder,
  KestrelWorkflowSteps,
  OnboardingKestrel,
  PostWorkoutDetectionBlock,
} from '@app/slots/ftpDetection';
import {
  AdaptActivityDetails,
  AdaptationPendingImageOverlay,
  AdaptError,
  AdaptOverview,
  AdaptPendingNotification,
  CustomPlanBlockAnnotation,
  CustomPlanOverview,
  KeepDeleteImageOverlay,
  OverlappingPlansView,
  PlanDetailsView,
} from '@app/slots/plans';
import { NewFTP, NoPowerDataSheet } from '@app/slots/ridePrompts';
import {
  CalendarCompletedActivityDetails,
  CalendarCompletedWorkoutDetails,
  WorkoutDetailsSurvey,
} from '@app/slots/rides';
import {
  AddActivity,
  AddMenstrualCycleTrackingSymptom,
  AnnotationCard,
  CalendarPlannedMiscDetails,
  CalendarTrainingPlans,
  CreateAnnotation,
  CreateEvent,
  CustomPlanStartAnnotation,
  EditMiscActivity,
  EditSingleOrSubEvent,
  EventFormView,
  PlanStartAnnotation,
  TriathlonOrStageRaceAnnotation,
} from '@app/slots/scheduling';
import { DobOrWeightFormView, SettingsPanel } from '@app/slots/settings';
import { AppleSyncIntro, AppleSyncSetupCTA, AppleSyncSetupOverview, PushToAppleWatchButton } from '@app/slots/watch';
import {
  CalendarPlannedWorkoutDetailsFooter,
  CalendarWorkouts,
  KestrelCta,
  PlannedActivityCompletion,
  PlannedMiscDetailsContainer,
  ScheduleWorkout,
  WorkoutAlternates,
  WorkoutDetails,
} from '@app/slots/workouts';

/** Gives each slot the component that implements it. Each paragraph is one feature of `app/views`. */
export function bindSlots(): void {
  // The loader waits for the module and then picks the export by name, so it resolves to the
  // component itself and not to the module object. Renaming the export in the view means changing
  // it here as well.
  DobOrWeightFormView.bindTo(async () => (await import('@app/views/account/DobOrWeightFormView')).DobOrWeightFormView);
  // Nothing here catches a failed import: the rejected promise goes to whoever called the loader.
  SupportPanel.bindTo(async () => (await import('@app/views/account/support/SupportPanel')).SupportPanel);

  CalendarCompletedActivityDetails.bindTo(
    async () =>
      (await import('@app/views/activities/activity/CalendarCompletedActivityDetails'))
        .CalendarCompletedActivityDetails,
  );
  CalendarCompletedWorkoutDetails.bindTo(
    async () =>
      (await import('@app/views/activities/ride/CalendarCompletedWorkoutDetails')).CalendarCompletedWorkoutDetails,
  );

  AdaptActivityDetails.bindTo(
    async () => (await import('@app/views/adaptation/AdaptActivityDetails')).AdaptActivityDetails,
  );
  AdaptError.bindTo(async () => (await import('@app/views/adaptation/AdaptError')).AdaptError);
  AdaptOverview.bindTo(async () => (await import('@app/views/adaptation/AdaptOverview')).AdaptOverview);
  AdaptPendingNotification.bindTo(
    async () => (await import('@app/views/adaptation/AdaptPendingNotification')).AdaptPendingNotification,
  );
  // Both overlays are exports of one module. An imported module is kept, so the loader of the
  // second overlay gets the same instance without running it again.
  AdaptationPendingImageOverlay.bindTo(
    async () => (await import('@app/views/adaptation/imageOverlays')).AdaptationPendingImageOverlay,
  );
  KeepDeleteImageOverlay.bindTo(
    async () => (await import('@app/views/adaptation/imageOverlays')).KeepDeleteImageOverlay,
  );

  WorkoutAlternates.bindTo(async () => (await import('@app/views/alternates/WorkoutAlternates')).WorkoutAlternates);

  AnnotationCard.bindTo(async () => (await import('@app/views/annotations/AnnotationCard')).AnnotationCard);
  CreateAnnotation.bindTo(async () => (await import('@app/views/annotations/CreateAnnotation')).CreateAnnotation);
  // The two start annotations are in a subfolder and have a module each, so binding them
  // separately lets either be loaded without the other.
  CustomPlanStartAnnotation.bindTo(
    async () => (await import('@app/views/annotations/plans/CustomPlanStartAnnotation')).CustomPlanStartAnnotation,
  );
  PlanStartAnnotation.bindTo(
    async () => (await import('@app/views/annotations/plans/PlanStartAnnotation')).PlanStartAnnotation,
  );

  AddMenstrualCycleTrackingSymptom.bindTo(
    async () => (await import('@app/views/cycle/AddMenstrualCycleTrackingSymptom')).AddMenstrualCycleTrackingSymptom,
  );

  // The notice and the bottom sheet below it come from the same folder but from separate modules;
  // showing the notice does not import the sheet through this binding.
  ChooseDeviceNotice.bindTo(
    async () => (await import('@app/views/devices/quick-actions/ChooseDeviceNotice')).ChooseDeviceNotice,
  );
  // `rootRoutes` imports the help button of the same folder directly, as part of a header, whereas
  // the panel is loaded only through its slot.
  DeviceHelpPanel.bindTo(async () => (await import('@app/views/devices/help/DeviceHelpPanel')).DeviceHelpPanel);
  DeviceQuickActionsBottomSheet.bindTo(
    async () =>
      (await import('@app/views/devices/quick-actions/DeviceQuickActionsBottomSheet')).DeviceQuickActionsBottomSheet,
  );

  // The view that creates an event and the form bound below have a slot each, so a screen can load
  // either one by itself.
  CreateEvent.bindTo(async () => (await import('@app/views/events/CreateEvent')).CreateEvent);
  EditSingleOrSubEvent.bindTo(
    async () => (await import('@app/views/events/EditSingleOrSubEvent')).EditSingleOrSubEvent,
  );
  EventFormView.bindTo(async () => (await import('@app/views/events/EventFormView')).EventFormView);
  TriathlonOrStageRaceAnnotation.bindTo(
    async () => (await import('@app/views/events/TriathlonOrStageRaceAnnotation')).TriathlonOrStageRaceAnnotation,
  );

  KestrelWorkflowSteps.bindTo(
    async () => (await import('@app/views/ftp-detection/KestrelWorkflowSteps')).KestrelWorkflowSteps,
  );
  PostWorkoutDetectionBlock.bindTo(
    async () => (await import('@app/views/ftp-detection/PostWorkoutDetectionBlock')).PostWorkoutDetectionBlock,
  );
  // These four prompts live in one module, so the first of them to load brings in the code of all
  // four. Something large added to that module would weigh on each of these slots.
  EnableKestrelModal.bindTo(async () => (await import('@app/views/ftp-detection/prompts')).EnableKestrelModal);
  KestrelCta.bindTo(async () => (await import('@app/views/ftp-detection/prompts')).KestrelCta);
  KestrelReminder.bindTo(async () => (await import('@app/views/ftp-detection/prompts')).KestrelReminder);
  OnboardingKestrel.bindTo(async () => (await import('@app/views/ftp-detection/prompts')).OnboardingKestrel);

  // The one binding whose names differ: the slot is filled by the export
  // `CustomPlanBlockAnnotationWrapper`. Binding an export with the slot's own name, as elsewhere,
  // would bypass the wrapper.
  CustomPlanBlockAnnotation.bindTo(
    async () => (await import('@app/views/plans/block/CustomPlanBlockAnnotation')).CustomPlanBlockAnnotationWrapper,
  );
  // The file is named after a group of panels and not after the component, so a search by file
  // name does not lead from the slot to its view.
  CalendarTrainingPlans.bindTo(
    async () => (await import('@app/views/plans/browse/calendarPanels')).CalendarTrainingPlans,
  );
  // This is the view for use inside other screens. The route for plan details loads
  // `PlanDetailsScreen` from a different module, so a change to one entry point does not alter the
  // other.
  PlanDetailsView.bindTo(async () => (await import('@app/views/plans/browse/PlanDetailsView')).PlanDetailsView);
  CustomPlanOverview.bindTo(
    async () => (await import('@app/views/plans/overview/CustomPlanOverview')).CustomPlanOverview,
  );
  OverlappingPlansView.bindTo(
    async () => (await import('@app/views/plans/schedule/OverlappingPlansView')).OverlappingPlansView,
  );

  PostRampTest.bindTo(async () => (await import('@app/views/post-ramp-test/PostRampTest')).PostRampTest);

  // The details, the survey within them and the survey overlay are three modules, each loaded by
  // its own slot.
  PostWorkoutDetails.bindTo(async () => (await import('@app/views/post-ride/PostWorkoutDetails')).PostWorkoutDetails);
  WorkoutDetailsSurvey.bindTo(
    async () => (await import('@app/views/post-ride/question/WorkoutDetailsSurvey')).WorkoutDetailsSurvey,
  );
  WorkoutSurveyOverlay.bindTo(
    async () => (await import('@app/views/post-ride/WorkoutSurveyOverlay')).WorkoutSurveyOverlay,
  );

  // The export comes from a module named for several panels; the slot takes only this one from it.
  EditMiscActivity.bindTo(
    async () => (await import('@app/views/scheduling/activity/miscActivityPanels')).EditMiscActivity,
  );
  AddActivity.bindTo(async () => (await import('@app/views/scheduling/AddActivity')).AddActivity);
  CalendarPlannedMiscDetails.bindTo(
    async () => (await import('@app/views/scheduling/details/CalendarPlannedMiscDetails')).CalendarPlannedMiscDetails,
  );
  // The footer has its own slot and module, so it can arrive later than the details it belongs to.
  CalendarPlannedWorkoutDetailsFooter.bindTo(
    async () =>
      (await import('@app/views/scheduling/details/CalendarPlannedWorkoutDetailsFooter'))
        .CalendarPlannedWorkoutDetailsFooter,
  );
  PlannedActivityCompletion.bindTo(
    async () => (await import('@app/views/scheduling/details/PlannedActivityCompletion')).PlannedActivityCompletion,
  );
  PlannedMiscDetailsContainer.bindTo(
    async () => (await import('@app/views/scheduling/details/PlannedMiscDetailsContainer')).PlannedMiscDetailsContainer,
  );
  // Another export from a module of grouped panels, picked by name like the rest.
  ScheduleWorkout.bindTo(async () => (await import('@app/views/scheduling/workout/workoutPanels')).ScheduleWorkout);

  // No entry of `rootRoutes` shows the settings; this binding is what links the panel to its slot.
  SettingsPanel.bindTo(async () => (await import('@app/views/settings/SettingsPanel')).SettingsPanel);

  AppleSyncIntro.bindTo(async () => (await import('@app/views/watch/AppleSyncIntro')).AppleSyncIntro);
  AppleSyncSetupOverview.bindTo(
    async () => (await import('@app/views/watch/AppleSyncSetupOverview')).AppleSyncSetupOverview,
  );
  // This prompt and the push button below come from one module, so loading either makes the other
  // available without a further import.
  AppleSyncSetupCTA.bindTo(async () => (await import('@app/views/watch/workoutDetailsControls')).AppleSyncSetupCTA);
  PushToAppleWatchButton.bindTo(
    async () => (await import('@app/views/watch/workoutDetailsControls')).PushToAppleWatchButton,
  );

  WorkoutDetails.bindTo(async () => (await import('@app/views/workout-details/WorkoutDetails')).WorkoutDetails);

  // The prompts are modules apart from `WorkoutPlayerView`, which the route loads, so this binding
  // adds nothing to the player's own import.
  NewFTP.bindTo(async () => (await import('@app/views/workout-player/prompts/NewFTP')).NewFTP);
  NoPowerDataSheet.bindTo(
    async () => (await import('@app/views/workout-player/prompts/NoPowerDataSheet')).NoPowerDataSheet,
  );

  // The slot loads `CalendarWorkouts`, while the workouts route loads `WorkoutsScreen` from the
  // same folder.
  CalendarWorkouts.bindTo(async () => (await import('@app/views/workouts/CalendarWorkouts')).CalendarWorkouts);
}
