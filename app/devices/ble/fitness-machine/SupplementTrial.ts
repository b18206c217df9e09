import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { CompositeDevice } from '../../model/CompositeDevice';
import { Characteristics } from '../gatt/characteristics';

/**
 * Some bikes send nothing once anything outside the fitness machine service is subscribed to, so what it supplies is not
 * taken twice. The makers' own control points and a strap that the machine passes on are not among these.
 */
export const REDUNDANT = [
  Characteristics.CyclingPowerMeasurement,
  Characteristics.CyclingPowerControlPoint,
  Characteristics.CscMeasurement,
  Characteristics.ScControlPoint,
  Characteristics.BatteryLevel,
  Characteristics.BatteryLevelState,
  Characteristics.TemperatureMeasurement,
  Characteristics.ServiceChanged,
].map(({ uuid }) => uuid);
/** Where a machine may send the power or the cadence that its own data lacks. */
export const SUPPLEMENTS: readonly string[] = [
  Characteristics.CyclingPowerMeasurement.uuid,
  Characteristics.CscMeasurement.uuid,
];
/** Some data comes in turns. After this many milliseconds of riding, all of it has been there. */
const ROUND = 5000;
/** For this many milliseconds, something may still come from a machine that the supplements silence. */
const AFTERGLOW = 1000;
/** Within this many milliseconds of a new link, a machine speaks at once, since some have to be started first. */
const AT_ONCE = 10_000;

/**
 * Subscribes to the supplements once a machine turns out to need them, and leaves them out again if its own data ends with
 * that. The silence alone does not tell, because some machines send nothing at rest. The next link does: without the
 * supplements, a machine that they have silenced speaks at once, and one that has rested only when the rider goes on.
 */
export class SupplementTrial {
  private state: 'left out' | 'on trial' | 'withdrawn' | 'settled' = 'left out';
  /** Since when the pedals have turned in this state, or since when there is a link without the withdrawn supplements. */
  private since: number | null = null;
  /** A rest can end just as a link begins, so one silence settles nothing. */
  private trust = 4;

  constructor(
    private readonly device: CompositeDevice,
    private readonly logger: ITaggedLogger,
  ) {}

  /** Called before anything is subscribed to over the link. */
  onNewLink(): void {
    if (this.state === 'on trial' && this.since === null) {
      this.state = 'withdrawn';
      this.device.ble?.leaveOut?.(REDUNDANT);
    }
    this.since = this.state === 'withdrawn' ? (this.since ?? this.device.clock.now()) : null;
  }

  /** Called when the readings have ended before the link. A link that stays silent is replaced in any case, but later. */
  onSilence(lastDataAt: number): void {
    const wasSilencedAtOnce = this.since !== null && lastDataAt - this.since < AFTERGLOW;
    this.since = null;
    // A device in use is connected again at once.
    if (this.state === 'on trial' && wasSilencedAtOnce) void this.device.disconnect();
  }

  /** Called with the machine's own data, which is enough if it lacks neither power nor cadence. */
  onData(now: number, isTurning: boolean, isEnough: boolean): void {
    if (this.state === 'withdrawn') {
      // What seems a rest counts too, though less, or a machine that is slow to speak would be tried for ever.
      this.trust -= now - this.since! < AT_ONCE ? 2 : 1;
      this.state = this.trust > 0 ? 'left out' : 'settled';
      this.since = null;
    }
    this.since = isTurning ? (this.since ?? now) : null;
    // The supplements are asked for some time before they can silence anything.
    const proof = this.state === 'on trial' ? ROUND + AFTERGLOW : ROUND;
    if (this.state === 'settled' || this.since === null || now - this.since < proof) return;
    if (this.state === 'on trial' || isEnough) {
      this.state = 'settled';
      return;
    }
    this.logger.log('The machine sends no power or no cadence, so its other services are tried.');
    this.state = 'on trial';
    this.since = now;
    this.device.ble?.leaveOut?.(REDUNDANT.filter((uuid) => !SUPPLEMENTS.includes(uuid)));
  }
}
