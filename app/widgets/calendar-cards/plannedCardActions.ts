/*
 * Holds what happens when a planned activity's card or one of its buttons is pressed, apart from
 * how the card looks. `usePlannedCardActions` collects the services and returns the handlers,
 * which open side panels, start the player or begin the Kestrel workflow. Opening details and
 * loading a workout pass through the red-day guard first, while the other two handlers act at
 * once. The small functions beside the hook supply a card's status and its translated texts.
 */
import { useTrackedAction } from '@app/components/analytics/useTrackedAction';
import { ModalService } from '@app/components/modal/ModalService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import type { DayColor } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import type { ActivityDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import { NavigationService } from '@app/navigation/NavigationService';
import { AdaptError, AdaptOverview } from '@app/slots/plans';
import { CalendarPlannedMiscDetails } from '@app/slots/scheduling';
import { WorkoutDetails } from '@app/slots/workouts';
import { isTablet } from '@platform/device/startFlags';
import { useRedDayGuard } from '../day-colors/DaylampBottomSheet';
import { canShowKestrel } from './cardHeights';
import type { CardStatus } from './CardRow';

export function openAdaptOverview(panels: SidePanelService, modals: ModalService): void {
  // The panel is closed before the modal opens, so the failed overview does not stay behind the
  // error. The modal fills the screen except on a tablet.
  const onError = () => {
    panels.closePrimary();
    modals.open({ component: AdaptError, props: {}, config: { fullscreen: !isTablet } });
  };
  panels.openPrimary(AdaptOverview, { onError });
}

function openPlannedDetails(
  panels: SidePanelService,
  plannedActivity: PlannedActivity,
  activityDifficulty?: ActivityDifficultyRating,
): void {
  // The difficulty reaches the workout panel alone. An activity without a workout gets the plainer
  // panel, and a difficulty passed for it is dropped.
  if (plannedActivity.workoutId) {
    const panel = { type: 'plannedActivity', footerType: 'planned-workout', variantType: 'replace-original' } as const;
    panels.openPrimary(WorkoutDetails, { ...panel, plannedActivity, activityDifficulty });
  } else {
    panels.openPrimary(CalendarPlannedMiscDetails, { plannedActivity });
  }
}

/**
 * Completion wins: an activity that is both complete and skipped has the status "completed".
 */
export function statusOf({ isComplete, isSkipped }: PlannedActivity): CardStatus {
  if (isComplete) return 'completed';
  return isSkipped ? 'skipped' : 'planned';
}

/** What the presses on a planned activity's card do, whatever its size. */
export function usePlannedCardActions(activity: PlannedActivity, daylampColor: DayColor | null | undefined) {
  const panels = useContainer(SidePanelService);
  const modals = useContainer(ModalService);
  const navigation = useContainer(NavigationService);
  const kestrel = useContainer(KestrelWorkflowOrchestrator);
  const trackPreview = useTrackedAction('PreviewAdaptations');
  // The guard gets an action's name and a callback, so whether and when the callback runs is up to
  // the guard. Code that depends on the opening belongs inside the callback.
  const guard = useRedDayGuard(daylampColor);
  const { id, workoutId, name } = activity;

  // The object and its functions are new on each render, so they are poor dependencies for an
  // effect or a memo.
  return {
    offersKestrel: canShowKestrel(activity),
    startKestrel(source: 'career' | 'calendar-card'): void {
      // Without a workout the call does nothing. The check also narrows the type, which
      // `offersKestrel` cannot do although it tests the same id.
      if (workoutId) kestrel.initKestrelWorkflow(source, { workoutId, name, activityId: id });
    },
    previewAdaptations(): void {
      // The event is recorded before the panel opens, so it counts presses and also includes
      // overviews that end in an error.
      trackPreview();
      openAdaptOverview(panels, modals);
    },
    openDetails(difficulty?: ActivityDifficultyRating): void {
      guard('view-details', () => openPlannedDetails(panels, activity, difficulty));
    },
    loadWorkout(): void {
      // This check comes before the guard, so an activity with no workout to load never reaches
      // it. The player is given both ids, which ties the ride to its place in the plan.
      if (!workoutId) return;
      guard('load-workout', () => navigation.navigateTo.workoutPlayer({ id: workoutId, plannedActivityId: id }));
    },
  };
}

/** Only a hint: a label would replace the card's texts for a screen reader, among them "Adaptation Pending". */
export const pendingAdaptationLabels = () => ({
  accessibilityHint: tStr('Preview pending adaptations'),
});

/**
 * A function and not a constant, so `tStr` runs at each call and not once when the module loads,
 * when a later change of language would be missed.
 */
export const kestrelButtonTexts = () => ({
  text: tStr('Kestrel Detection'),
  accessibilityHint: tStr('Get a new Kestrel detection'),
});
