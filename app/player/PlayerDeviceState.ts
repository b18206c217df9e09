/** The latest readings of all active devices together, which is all that the player knows of devices. */
export interface PlayerDeviceState {
  readonly cadence: number | null;
  readonly instantaneousPower: number | null;
  /** Only the controller's own copy has this. */
  readonly smoothedPower: number | null;
  readonly heartRate: number | null;
  readonly speed: number | null;
  /** Power or cadence is measured. */
  readonly isPedalingAvailable: boolean;
  readonly isPowerAvailable: boolean;
  readonly powerSource: string | null;
}

export const NO_READINGS: PlayerDeviceState = {
  cadence: null,
  instantaneousPower: null,
  smoothedPower: null,
  heartRate: null,
  speed: null,
  isPedalingAvailable: false,
  isPowerAvailable: false,
  powerSource: null,
};
