/*
 * Puts a ride's power, its target and the interval's average on one scale that ends at five times
 * the FTP, and blends a colour from the gap between power and target. The getters store nothing
 * and work from the ride at the moment they are read. The percentages share one helper, which
 * answers null when there is no reading or the scale has no length.
 */
import type { LiveIntervalSummary } from '@app/player/figures/liveIntervals';

export interface BarColor {
  readonly R: number;
  readonly G: number;
  readonly B: number;
}

const goodColor: BarColor = { R: 67, G: 159, B: 31 };
const badColor: BarColor = { R: 128, G: 24, B: 16 };
/** In watts off the target, above or below. */
const ON_TARGET = 5;
const FAR_OFF_TARGET = 25;
const SCALE_IN_FTPS = 5;

interface MeasuredRide {
  readonly ftp: number;
  readonly tickToDisplay: number | null;
  readonly currentIntervalSummary: Pick<LiveIntervalSummary, 'startTick' | 'averagePower' | 'isCourseInterval'> | null;
  readonly deviceState: { readonly smoothedPower: number | null };
  readonly display: { readonly targetPowerSameAsRedIve: { readonly rightWatts: number | null } };
}

/** Power, target and the interval's average as percentages of one scale. Observable through the ride. */
export class PowerBarViewModel {
  constructor(private readonly ride: MeasuredRide) {}

  get smoothedPowerPercent(): number | null {
    return this.percentOf(this.smoothedPower);
  }

  get targetPowerPercent(): number | null {
    return this.percentOf(this.targetPower);
  }

  /** On the first second of an interval, the present power stands for the average. */
  get averageIntervalPowerPercent(): number {
    const { currentIntervalSummary: summary, tickToDisplay } = this.ride;
    if (!summary) return 0;
    // An average that is still null ends as 0 here, whereas the other two percentages pass null
    // on.
    return this.percentOf(summary.startTick === tickToDisplay ? this.smoothedPower : summary.averagePower) ?? 0;
  }

  get showDot(): boolean {
    return this.ride.currentIntervalSummary?.isCourseInterval ?? false;
  }

  get color(): BarColor | null {
    const { smoothedPower, targetPower } = this;
    if (smoothedPower === null || targetPower === null) return null;
    const distance = Math.abs(targetPower - smoothedPower);
    if (distance < ON_TARGET) return goodColor;
    // The blend measures from zero, so it starts with a step: at 5 W off, the share is already 0.2
    // and red goes from 67 to 79. From 25 W on it stays at 1.
    const share = Math.min(distance / FAR_OFF_TARGET, 1);
    const blend = (channel: keyof BarColor) =>
      Math.round(goodColor[channel] + share * (badColor[channel] - goodColor[channel]));
    return { R: blend('R'), G: blend('G'), B: blend('B') };
  }

  private get smoothedPower(): number | null {
    return this.ride.deviceState.smoothedPower;
  }

  private get targetPower(): number | null {
    return this.ride.display.targetPowerSameAsRedIve.rightWatts;
  }

  private percentOf(watts: number | null): number | null {
    const maxWatts = SCALE_IN_FTPS * this.ride.ftp;
    // With an FTP of 200 the scale ends at 1000 W, so 250 W gives 25. An FTP of 0 gives null
    // instead of a division by zero. Power beyond the scale gives more than 100.
    return watts === null || maxWatts <= 0 ? null : (100 * watts) / maxWatts;
  }
}
