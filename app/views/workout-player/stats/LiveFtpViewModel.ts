/** Until then the estimate reflects mostly the warm-up, and would be discouragingly low. */
const WAIT_TIME_SECONDS = 480;

interface TestedRide {
  readonly originalFtp: number;
  readonly tickToDisplay: number | null;
  readonly figures: { readonly rollingFtpSuggestionCalculator: { readonly suggestedFtp: number | null } | null };
}

/** The FTP that a ramp test would yield if it ended now. Observable through the ride. */
export class LiveFtpViewModel {
  constructor(private readonly ride: TestedRide) {}

  get liveFtpCapable(): boolean {
    return this.ride.figures.rollingFtpSuggestionCalculator !== null;
  }

  /** In seconds. */
  get waitTimeRemaining(): number {
    return Math.max(WAIT_TIME_SECONDS - (this.ride.tickToDisplay ?? 0), 0);
  }

  get liveFtpAvailable(): boolean {
    return this.liveFtpCapable && this.waitTimeRemaining === 0;
  }

  get liveFtp(): number {
    return this.ride.figures.rollingFtpSuggestionCalculator?.suggestedFtp ?? 0;
  }

  get isAboveStartingFtp(): boolean {
    return this.liveFtpAvailable && this.liveFtp > this.ride.originalFtp;
  }
}
