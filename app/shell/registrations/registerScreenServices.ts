import { ISidePanelServiceType } from '@app/components/side-panel/ISidePanelService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import type { Container } from '@app/core/container/Container';
import { IRideBottomSheetServiceType, IRideModalServiceType } from '@app/player/prompts/promptServices';
import {
  WorkoutControllerBottomSheetServiceAdapter,
  WorkoutControllerModalServiceAdapter,
} from '@app/widgets/ride-prompts/promptAdapters';

/** Which screen is shown, and everything that can be drawn over it. */
export function registerScreenServices(container: Container): void {
  container.bind(ISidePanelServiceType).toAlias(SidePanelService);
  container.bind(IRideModalServiceType).to(WorkoutControllerModalServiceAdapter);
  container.bind(IRideBottomSheetServiceType).to(WorkoutControllerBottomSheetServiceAdapter);
}
