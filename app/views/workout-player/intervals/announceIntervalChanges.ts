import { PlayerStageType } from '@app/core/training/playerStage';
import type { PreviewInterval } from '@app/player/controller/previewIntervals';
import { compareShallow, reaction } from 'mobx';
import { Subscription, timer } from 'rxjs';
import { currentAndFutureIntervalAnnouncements } from './intervalTexts';

/** A ride that is further on than this many seconds was under way before the announcements began. */
const START_OF_RIDE = 5;
// In milliseconds. The screen reader first reads the screen that has just appeared, or the prompt with the new FTP.
const DELAY_WHEN_JOINING = 5000;
const DELAY_AFTER_FTP_PROMPT = 2500;

export interface AnnouncedRide {
  readonly playerStage: PlayerStageType | null;
  readonly tickToDisplay: number | null;
  readonly course: { readonly basedOnFtp: number } | null;
  readonly ftpPrompt: { readonly isShowingFtpPrompt: boolean };
  readonly display: {
    readonly previewIntervals: readonly PreviewInterval[];
    readonly currentPreviewIntervalIndex: number;
  };
}

/**
 * Tells a rider who cannot see the screen what to ride, whenever the ride starts, resumes or enters another interval.
 * Returns the function that stops it.
 */
export function announceIntervalChanges(ride: AnnouncedRide, announce: (text: string) => void): () => void {
  const { display } = ride;
  const subscriptions = new Subscription();
  const after = (delay: number, speak: () => void) => subscriptions.add(timer(delay).subscribe(speak));
  let hasSpoken = false;
  let hasSeenFtpPrompt = false;

  const onChange = () => {
    hasSeenFtpPrompt ||= ride.ftpPrompt.isShowingFtpPrompt;
    if (ride.playerStage !== PlayerStageType.Running) return;
    const { previewIntervals, currentPreviewIntervalIndex: index } = display;
    const text = currentAndFutureIntervalAnnouncements(previewIntervals, index, ride.course?.basedOnFtp ?? 0).join(
      ', ',
    );
    if (!text) return;
    const speak = () => {
      hasSpoken = true;
      announce(text);
    };
    if (!hasSpoken && (ride.tickToDisplay ?? 0) > START_OF_RIDE) after(DELAY_WHEN_JOINING, speak);
    else if (hasSeenFtpPrompt) after(DELAY_AFTER_FTP_PROMPT, speak);
    else speak();
  };

  subscriptions.add(
    reaction(
      () => [display.currentPreviewIntervalIndex, ride.playerStage, ride.ftpPrompt.isShowingFtpPrompt],
      onChange,
      { equals: compareShallow, fireImmediately: true },
    ),
  );
  return () => subscriptions.unsubscribe();
}
