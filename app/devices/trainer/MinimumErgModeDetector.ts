import { inject } from '@app/core/container/inject';
import { makeAutoObservable, reaction } from 'mobx';
import { type Clock, DateClock } from '../model/Clock';
import { ActiveDeviceSelector } from '../readings/ActiveDeviceSelector';

/** In ERG mode a slower cadence means a heavier load. Below this one, few riders get out of it by themselves. */
const BOGGED_CADENCE = 45;
/** A little less than the second between two readings, which is not exact. */
const BOGGED_MILLISECONDS = 900;
/**
 * A cadence that drops at once, while the wheel keeps its speed, is probably misread, and must last this long. Forced
 * pedals slow down step by step, and the wheel with them, unless the trainer computes its speed. A gear changes the ratio
 * of both by less than this factor.
 */
const DOUBTFUL_MILLISECONDS = 1900;
const LARGEST_SHIFT = 1.3;
const RECOVERED_CADENCE = 50;
const RECOVERED_MILLISECONDS = 2900;

/**
 * Notices that the workout's ERG target forces the pedals to a stop, and lifts it until they turn again. Without a
 * cadence it cannot tell, and lifts nothing. Observable.
 */
export class MinimumErgModeDetector {
  static readonly singleton = true;

  readonly minimumErgModePower = 50;
  isMinimumErgModeActive = false;

  /** The slow cadence from which the rider has not risen, since when, and whether it came at once, without the wheel. */
  private bogged: { readonly cadence: number; readonly since: number; readonly isSudden: boolean } | null = null;
  private recoveredSince: number | null = null;
  /** Kilometres per hour for each turn a minute, when the pedals last turned well. */
  private gear: number | null = null;
  private stopFollowing: (() => void) | null = null;

  constructor(
    private readonly selector = inject(ActiveDeviceSelector),
    private readonly clock: Clock = inject(DateClock),
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  /** Called with every new target, also while monitoring is on. */
  startMonitoring(): void {
    this.stopFollowing ??= reaction(
      // The counter advances even when a reading repeats its value.
      () => [this.selector.cadence, this.selector.cadenceTick] as const,
      ([cadence]) => this.onCadence(cadence),
    );
  }

  stopMonitoring(): void {
    this.stopFollowing?.();
    this.stopFollowing = null;
    this.onCadence(null);
  }

  private onCadence(cadence: number | null): void {
    const now = this.clock.now();
    if (cadence === null || cadence >= RECOVERED_CADENCE) this.recoveredSince ??= now;
    else this.recoveredSince = null;

    const speed = this.selector.speedDevice?.speed;
    const gear = speed && cadence ? speed / cadence : null;
    const isWheelAhead = gear !== null && this.gear !== null && gear > LARGEST_SHIFT * this.gear;
    if (cadence === null || cadence >= BOGGED_CADENCE) {
      this.bogged = null;
      this.gear = gear;
    } else if (this.bogged && cadence <= this.bogged.cadence) {
      const limit = this.bogged.isSudden && isWheelAhead ? DOUBTFUL_MILLISECONDS : BOGGED_MILLISECONDS;
      if (now - this.bogged.since >= limit) this.isMinimumErgModeActive = true;
    }
    // A drop from a normal cadence straight to 0 is a stop, and needs no relief.
    else if (cadence > 0) this.bogged = { cadence, since: now, isSudden: this.bogged?.isSudden ?? isWheelAhead };

    const isRecovered = this.recoveredSince !== null && now - this.recoveredSince >= RECOVERED_MILLISECONDS;
    if (cadence === null || isRecovered) this.isMinimumErgModeActive = false;
  }
}
