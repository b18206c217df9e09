/*
 * Holds the summary of a completed interval for five seconds, or until it is closed earlier. A
 * summary that arrives while another is held is dropped, not queued, so the first keeps its full
 * time.
 */
import type { LiveIntervalSummary } from '@app/player/figures/liveIntervals';
import { makeAutoObservable } from 'mobx';
import { type Subscription, timer } from 'rxjs';
import { logBatteryInfo } from '../background/keepAwake';
import type { WorkoutPlayerViewModel } from './WorkoutPlayerViewModel';

const SHOWN_MS = 5000;

/** Shows the averages of an interval for a moment when the rider has ridden into the next one. Observable. */
export class IntervalSummaryPopup {
  intervalSummaryToDisplay: LiveIntervalSummary | null = null;

  private closing: Subscription | undefined;

  constructor(private readonly player: WorkoutPlayerViewModel) {
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
    player.disposers.add(player.controller.figures.intervalCompleted$.subscribe((summary) => this.show(summary)));
  }

  closeIntervalSummary(): void {
    // Without this, the timer of a summary closed early could cut short the next one.
    this.closing?.unsubscribe();
    this.intervalSummaryToDisplay = null;
  }

  private show(summary: LiveIntervalSummary): void {
    const { controller, disposers, services } = this.player;
    // The interval that ends with the course has no next one to ride into, so it gets no popup.
    if (summary.isFake || summary.endTick === controller.course?.lastTick || this.intervalSummaryToDisplay) return;
    this.intervalSummaryToDisplay = summary;
    // The method can be passed without its object because autoBind has bound it.
    this.closing = timer(SHOWN_MS).subscribe(this.closeIntervalSummary);
    disposers.add(this.closing);
    logBatteryInfo(services);
  }
}
