import { BannerService } from '@app/components/banners/BannerService';
import type { ConfirmationScreenProps } from '@app/components/overlay/ConfirmationScreen';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { UpdateSelection } from '@app/domain/scheduling/UpdateSelection';

type Question = Pick<ConfirmationScreenProps, 'title' | 'text' | 'confirmText'>;

export interface ConfirmedChange {
  readonly single: Question;
  /** Comes with the choice between this occurrence and all from this one on. */
  readonly recurring: Question;
  /** Resolves with null when the device is offline. */
  readonly send: (selection: UpdateSelection) => Promise<object | null>;
  readonly onAccepted?: () => void;
  /** Left out where the scheduling service reports the failure itself. */
  readonly failureText?: string;
}

/** Asks before an activity is changed, and closes the panels if the change was accepted. */
export function useConfirmedChange() {
  const overlay = useOverlayContext();
  const banner = useContainer(BannerService).calendar;
  const closePanels = useClosePanels();

  return (activity: PlannedActivity, { single, recurring, send, onAccepted, failureText }: ConfirmedChange): void => {
    const confirm = async (selection: UpdateSelection) => {
      const result = await send(selection).catch((failure: unknown) =>
        logFailure('An activity was not changed', failure),
      );
      overlay.close();
      if (result === null) return banner.show(tStr('Internet connection required for submission'), true);
      if (!result) return failureText ? banner.show(failureText, true) : undefined;
      onAccepted?.();
      closePanels();
    };
    const onConfirm = (selection = UpdateSelection.ThisOnly) => void confirm(selection);
    if (activity.isRecurring) overlay.openRecurringConfirmation({ ...recurring, onConfirm });
    else overlay.openConfirmation({ ...single, onConfirm });
  };
}
