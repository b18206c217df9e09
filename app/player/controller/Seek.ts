import { makeAutoObservable } from 'mobx';
import { type RecordedTick, ticksBetween } from '../figures/RecordedTick';

interface SoughtRide {
  readonly course: { readonly isRampTest: boolean } | null;
  readonly recordedTicks: readonly RecordedTick[];
}

/**
 * The cursor on the chart of a paused ride. Moving the cursor changes only what is shown; the next play starts there.
 * If that would overwrite recorded seconds, playing is refused until the rider has agreed. Observable.
 */
export class Seek {
  /** The tick that is shown. The ride continues after it. */
  apparentCurrentTick: number | null = null;
  showPrompt = false;
  showRewindButton = false;
  rewindButtonLocationInTicks: number | null = null;
  isPlayAllowed = true;

  /** The last tick that was played. "Rewind" returns to it. */
  private committedTick: number | null = null;

  constructor(private readonly ride: SoughtRide) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get rewindButtonFacesLeft(): boolean {
    const { committedTick, apparentCurrentTick } = this;
    return committedTick === null || (apparentCurrentTick !== null && committedTick <= apparentCurrentTick);
  }

  onPlayerLoadedToTick(tick: number | null): void {
    this.committedTick = this.apparentCurrentTick = tick;
  }

  onTickPlayed(tick: number): void {
    this.committedTick = this.apparentCurrentTick = tick;
    this.showPrompt = this.showRewindButton = false;
  }

  /** The screen suppresses the warning while the cursor is dragged, so that the rider is asked only at its release. */
  onClick(tick: number, suppressWarning: boolean): void {
    const { course, recordedTicks } = this.ride;
    const wouldCauseDataLoss = ticksBetween(recordedTicks, tick, Infinity).some(hasReading);
    this.isPlayAllowed = !wouldCauseDataLoss;
    if (!course || course.isRampTest || this.showPrompt) return;
    this.apparentCurrentTick = this.rewindButtonLocationInTicks = tick;
    this.showRewindButton = true;
    this.showPrompt = wouldCauseDataLoss && !suppressWarning;
  }

  rewind(): void {
    this.apparentCurrentTick = this.committedTick;
    this.showRewindButton = false;
  }

  respondToDataLoss(accepted: boolean): void {
    if (accepted) this.committedTick = this.apparentCurrentTick ?? this.committedTick;
    this.rewind();
    this.showPrompt = false;
    this.isPlayAllowed = true;
  }
}

function hasReading({ cadence, heartRate, power, speed }: RecordedTick): boolean {
  return (cadence ?? heartRate ?? power ?? speed) !== null;
}
