import { makeAutoObservable } from 'mobx';
import type { CalibrationOutcome, Spindown } from '../../model/calibration';
import { asBytes, toHexString, toNumber } from '../gatt/bytes';
import { toTargetWatts } from '../trainerTargets';

enum PowerBeamMode {
  Headless = 0,
  ManualPower = 1,
  ManualSlope = 2,
  WarmUp = 4,
  RollDown = 5,
}

enum PowerBeamCalibrationStatus {
  NoneOrOkay = 0,
  SpeedUp = 1,
  SlowDown = 2,
  TestInitializing = 3,
  InProcess = 4,
  TestPass = 5,
  TestFail = 6,
}

/** Commands and reports alike. */
const FRAME_LENGTH = 10;
const SET_MODE = [0x00, 0x10];
/** Every slope command carries this before its level. */
const SLOPE_PARAMETER = 6000;
const REPORT = 0x01;
/** The third and fourth byte of a report tell its kind. The second is a number of the trainer's own. */
const WARM_UP_PROGRESS = '00 10';
const WARM_UP_FINISHED = '05 10';
const ROLL_DOWN_RESULT = '09 10';
/** Milliseconds that the trainer gets to release its brake before a calibration. */
const RELEASE_TIME = 2000;
/** The trainer ignores a target that follows on another one within this many milliseconds. */
const TARGET_PAUSE = 3000;

/** Commands a PowerBeam, Magnus or Hammer, and leads it through warm-up and roll-down. Observable. */
export class PowerBeamControlPoint {
  isCalibrationReady = false;
  spindownResult: CalibrationOutcome<Spindown> | null = null;
  private stage: 'idle' | 'starting' | 'warming-up' | 'rolling-down' = 'idle';
  private release: ReturnType<typeof setTimeout> | undefined;
  /** Runs after each target. A newer one waits for its end. */
  private targetPause: ReturnType<typeof setTimeout> | null = null;
  private nextTarget: (() => Promise<void>) | null = null;

  constructor(
    private readonly skipWarmup: boolean,
    /** Never rejects. */
    private readonly writeToCharacteristic: (bytes: Uint8Array) => Promise<void>,
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get isCalibrating(): boolean {
    return this.stage !== 'idle';
  }

  async setErgMode(watts: number): Promise<void> {
    const target = asBytes(toTargetWatts(watts, Math.trunc), 2);
    await this.setTarget(() => this.send(PowerBeamMode.ManualPower, ...target));
  }

  setStandardMode(level: number): Promise<void> {
    const target = [...asBytes(SLOPE_PARAMETER, 2), ...asBytes(level * 10, 2)];
    return this.setTarget(() => this.send(PowerBeamMode.ManualSlope, ...target));
  }

  startCalibration(): void {
    if (this.isCalibrating) return;
    this.stage = 'starting';
    this.nextTarget = null;
    void this.send(PowerBeamMode.Headless);
    this.release = setTimeout(() => this.onReleased(), RELEASE_TIME);
  }

  cancelCalibration(): void {
    this.finishCalibration({ successful: false });
  }

  handleCalibrationData(report: Uint8Array): void {
    if (report.length !== FRAME_LENGTH) return;
    const kind = report[0] === REPORT ? toHexString(report.subarray(2, 4)) : null;
    if (this.stage === 'warming-up') {
      if (kind === WARM_UP_PROGRESS && report[4] === PowerBeamCalibrationStatus.InProcess)
        this.isCalibrationReady = true;
      if (kind === WARM_UP_FINISHED && report[4] === PowerBeamCalibrationStatus.NoneOrOkay) this.rollDown();
    } else if (this.stage === 'rolling-down' && kind === ROLL_DOWN_RESULT) {
      const data = { time: toNumber(report.subarray(4, 6)) / 1000, timestamp: Date.now(), offset: 0, temperature: 0 };
      if (report[9] === PowerBeamCalibrationStatus.TestPass) this.finishCalibration({ successful: true, data });
      if (report[9] === PowerBeamCalibrationStatus.TestFail) this.finishCalibration({ successful: false });
    }
  }

  finishCalibration(outcome: CalibrationOutcome<Spindown>): void {
    clearTimeout(this.release);
    this.spindownResult = outcome;
    this.stage = 'idle';
    this.isCalibrationReady = false;
    void this.send(PowerBeamMode.Headless);
  }

  dispose(): void {
    clearTimeout(this.release);
    this.forgetTargets();
  }

  /** A new connection takes its first target at once. */
  forgetTargets(): void {
    clearTimeout(this.targetPause ?? undefined);
    this.targetPause = this.nextTarget = null;
  }

  /** Resolves when the target is written, or when a newer one may take its place. */
  private async setTarget(write: () => Promise<void>): Promise<void> {
    this.nextTarget = write;
    if (!this.targetPause) await this.sendNextTarget();
  }

  private async sendNextTarget(): Promise<void> {
    const write = this.nextTarget;
    this.nextTarget = null;
    this.targetPause = write && setTimeout(() => void this.sendNextTarget(), TARGET_PAUSE);
    await write?.();
  }

  private onReleased(): void {
    if (this.skipWarmup) {
      this.rollDown();
      this.isCalibrationReady = true;
    } else {
      this.stage = 'warming-up';
      void this.send(PowerBeamMode.WarmUp);
    }
  }

  private rollDown(): void {
    this.stage = 'rolling-down';
    void this.send(PowerBeamMode.RollDown);
  }

  private send(mode: PowerBeamMode, ...parameters: number[]): Promise<void> {
    const frame = new Uint8Array(FRAME_LENGTH);
    frame.set([...SET_MODE, mode, ...parameters]);
    return this.writeToCharacteristic(frame);
  }
}
