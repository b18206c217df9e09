import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { makeAutoObservable } from 'mobx';
import { type CalibrationOutcome, CalibrationStatus, type Spindown } from '../../model/calibration';
import { formatParsed } from '../gatt/BaseBleCharacteristic';
import {
  FtmsControlPoint,
  type FtmsResponse,
  FtmsStatus,
  isSpindownResponse,
  spindownCalibrationReadySpeed,
  type StatusValue,
} from '../gatt/fitnessMachine';

/**
 * A trainer names a low and a high speed. Some give as the low one the speed at which coasting ends, and not the speed
 * to reach first. A low speed of up to this many km/h is taken for that, and the high one is used instead.
 */
const HIGHEST_END_SPEED = 16;

/** The spindown of a fitness machine. A request that the trainer refuses stays underway until it is cancelled. Observable. */
export class FitnessMachineSpindownCalibration {
  isUnderway = false;
  /** Kilometres per hour. */
  readySpeed: number = spindownCalibrationReadySpeed;
  result: CalibrationOutcome<Spindown> | null = null;
  status: CalibrationStatus | null = null;

  constructor(
    private readonly writeSpinDownControl: (parameter: number) => Promise<void>,
    private readonly logger: ITaggedLogger,
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  async start(): Promise<void> {
    if (this.isUnderway) return;
    this.reset(true);
    try {
      await this.writeSpinDownControl(FtmsControlPoint.SpinDownControl.Start);
    } catch (failure) {
      this.interrupt();
      throw failure;
    }
  }

  async cancel(): Promise<void> {
    const wasUnderway = this.isUnderway;
    this.reset(false);
    if (wasUnderway) await this.writeSpinDownControl(FtmsControlPoint.SpinDownControl.Ignore);
  }

  /** Ends a spindown whose result can no longer arrive. */
  interrupt(): void {
    if (this.isUnderway) this.finish({ successful: false });
  }

  onResponse(response: FtmsResponse): void {
    if (!this.isUnderway || !isSpindownResponse(response) || !response.spindownRequestSuccessful) return;
    const { lowSpeed, highSpeed } = response;
    if (lowSpeed === undefined && highSpeed === undefined) return;
    this.readySpeed = lowSpeed !== undefined && lowSpeed > HIGHEST_END_SPEED ? lowSpeed : highSpeed || this.readySpeed;
    this.status = CalibrationStatus.InProcess;
    this.logger.log('FTMS spindown request successful. ReadySpeed:', this.readySpeed);
  }

  onStatus(value: StatusValue): void {
    this.logger.log('FTMS status changed', formatParsed(value));
    const { spindown, timestamp } = value;
    const { Success, Error } = FtmsStatus.SpinDownStatus;
    if (spindown?.status === Success) this.finish({ successful: true, data: { timestamp, time: spindown.time } });
    if (spindown?.status === Error) this.finish({ successful: false });
  }

  private reset(isUnderway: boolean): void {
    this.result = null;
    this.status = null;
    this.isUnderway = isUnderway;
  }

  private finish(result: CalibrationOutcome<Spindown>): void {
    this.result = result;
    this.status = result.successful ? CalibrationStatus.Success : CalibrationStatus.Failure;
    this.isUnderway = false;
  }
}
