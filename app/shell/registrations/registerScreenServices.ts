/*
 * Connects the domain's and the player's prompt tokens to the components that draw them. Prompts
 * with views of their own are imported on first use, so registration does not load them.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { ISidePanelServiceType } from '@app/components/side-panel/ISidePanelService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import type { Container } from '@app/core/container/Container';
import { IAdaptPlanPromptType, ICalendarBannerType } from '@app/domain/scheduling/schedulingFeedback';
import { IRideBottomSheetServiceType, IRideModalServiceType } from '@app/player/prompts/promptServices';
import { PendingSurveysType } from '@app/slots/afterRide';
import {
  WorkoutControllerBottomSheetServiceAdapter,
  WorkoutControllerModalServiceAdapter,
} from '@app/widgets/ride-prompts/promptAdapters';

/** Binds the services that show panels, banners, prompts and surveys over a screen. */
export function registerScreenServices(container: Container): void {
  container.bind(ISidePanelServiceType).toAlias(SidePanelService);
  // Looked up when the token is resolved, so registering does not already build the
  // `BannerService`.
  container.bind(ICalendarBannerType).toDynamic(() => container.get(BannerService).calendar);
  container.bind(IAdaptPlanPromptType).toConstant({
    // The class is also the container's key, so it must be imported before `get`. The promise
    // resolves once the prompt has been asked to open, and rejects if the import fails.
    openAdjustPlanModal: async (change) => {
      const { AdaptPlanPrompt } = await import('@app/widgets/scheduling/AdaptPlanPrompt');
      container.get(AdaptPlanPrompt).openAdjustPlanModal(change);
    },
  });
  container.bind(PendingSurveysType).toConstant({
    pendingSurveyCheck: async () => {
      const { MissedSurveyPrompt } = await import('@app/views/post-ride/missed/MissedSurveyPrompt');
      // Awaited, so the caller's promise settles after the check itself and passes on its failure.
      await container.get(MissedSurveyPrompt).pendingSurveyCheck();
    },
  });
  container.bind(IRideModalServiceType).to(WorkoutControllerModalServiceAdapter);
  container.bind(IRideBottomSheetServiceType).to(WorkoutControllerBottomSheetServiceAdapter);
}
