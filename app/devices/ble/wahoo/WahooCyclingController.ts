/*
 * Writes commands to a Wahoo trainer's control point and runs the spindown calibration on top of
 * them. The controller checks and encodes a target, remembers the mode and sends an op code with
 * its operands. The calibration is a small state machine: start sends the first command, and the
 * answers and events passed to onValue move it on until a result is set or it is cancelled.
 */
import { StandardLevel, TrainerMode } from '@app/core/enumerations';
import { makeAutoObservable } from 'mobx';
import { type CalibrationOutcome, CalibrationStatus, type Spindown } from '../../model/calibration';
import { logCharacteristicValue } from '../gatt/BaseBleCharacteristic';
import { asBytes } from '../gatt/bytes';
import { valueOf } from '../gatt/entries';
import type { GattCharacteristic } from '../gatt/GattDevice';
import { checkResistanceScale, toTargetWatts } from '../trainerTargets';
import {
  isEvent,
  isResponse,
  LEAST_RESISTANCE,
  UNLOCK_CODE,
  WahooControlPointOpCode as OpCode,
  type WahooControlPointValue,
  WahooCyclingPowerControlPoint,
} from './wahooProtocol';

/** Drives the control point for one connection. No command waits for an answer, because some firmware gives none. */
export class WahooCyclingController {
  /** The mode that was last written. */
  currentTrainerMode = TrainerMode.Standard;
  readonly calibration = new WahooSpindownCalibration(this);

  constructor(private readonly controlPoint: GattCharacteristic) {
    if (controlPoint.uuid !== WahooCyclingPowerControlPoint.uuid) {
      throw new Error('Invalid characteristic passed as control point.');
    }
  }

  /** The trainer's latest answer or event. Observable. */
  get value(): WahooControlPointValue | null {
    return valueOf(this.controlPoint, WahooCyclingPowerControlPoint);
  }

  unlock(): Promise<void> {
    return this.write('unlock', OpCode.Unlock, ...UNLOCK_CODE);
  }

  async setResistance(scale: number): Promise<void> {
    // Checked before the mode changes, so a refused scale leaves currentTrainerMode as it was.
    checkResistanceScale(scale);
    this.currentTrainerMode = TrainerMode.Resistance;
    // The operand runs against the scale: 0 gives LEAST_RESISTANCE and 1 gives 0.
    const operand = asBytes(Math.floor(LEAST_RESISTANCE * (1 - scale)), 2);
    await this.write('resistance', OpCode.TrainerSetResistanceMode, ...operand);
  }

  async setStandardLevel(level: StandardLevel): Promise<void> {
    // Written as a negated range so that NaN is refused too.
    if (!(level >= 0 && level <= 9)) throw new Error('Standard level must be in the range [0, 9]');
    this.currentTrainerMode = TrainerMode.Standard;
    await this.write('standard level', OpCode.TrainerSetStandardMode, level);
  }

  async setTargetPower(watts: number): Promise<void> {
    // Converted first, because a target above 65535 throws and must not leave the mode at Erg. A
    // target of 149.6 is sent as 150 and one of -20 as 0.
    const operand = asBytes(toTargetWatts(watts), 2);
    this.currentTrainerMode = TrainerMode.Erg;
    await this.write('target power', OpCode.TrainerSetErgMode, ...operand);
  }

  write(label: string, opCode: OpCode, ...operands: number[]): Promise<void> {
    logCharacteristicValue(this.controlPoint, `writing "${label}"`);
    return this.controlPoint.write(Uint8Array.of(opCode, ...operands));
  }
}

/** A spindown that the trainer refuses stays underway until it is cancelled. Observable. */
export class WahooSpindownCalibration {
  isUnderway = false;
  status: CalibrationStatus | null = null;
  result: CalibrationOutcome<Spindown> | null = null;
  private isLeavingErg = false;

  constructor(private readonly controller: WahooCyclingController) {
    makeAutoObservable(this, {}, { deep: false });
  }

  /** A trainer in ERG mode cannot spin down, so it is taken out of that first, and asked once it has answered. */
  async start(): Promise<void> {
    if (this.isUnderway) return;
    this.isUnderway = true;
    this.result = this.status = null;
    // Has to be read before setStandardLevel, which itself changes the current mode to Standard.
    this.isLeavingErg = this.controller.currentTrainerMode === TrainerMode.Erg;
    if (this.isLeavingErg) await this.controller.setStandardLevel(StandardLevel.Three);
    else await this.requestSpindown();
  }

  /**
   * Sends nothing to the trainer. Later values are ignored, because onValue returns while nothing
   * is underway.
   */
  cancel(): void {
    this.isUnderway = false;
    this.result = this.status = null;
  }

  /** Takes each value of the control point. */
  async onValue(value: WahooControlPointValue): Promise<void> {
    if (!this.isUnderway) return;
    if (isResponse(value)) {
      const { key, success } = value.response;
      if (key === OpCode.TrainerInitSpindown)
        this.status = success ? CalibrationStatus.InProcess : CalibrationStatus.Failure;
      if (key === OpCode.TrainerSetStandardMode && this.isLeavingErg) {
        // Cleared before the request, so a second answer to the standard mode command cannot ask
        // for another spindown.
        this.isLeavingErg = false;
        await this.requestSpindown();
      }
    } else if (isEvent(value) && value.event && this.status === CalibrationStatus.InProcess) {
      const { event, timestamp } = value;
      // An event with offset 0 and time 0 is a failure; one of the two being non-zero is enough
      // for success.
      const successful = event.offset !== 0 || event.time !== 0;
      this.result = successful ? { successful, data: { ...event, timestamp } } : { successful };
      this.status = successful ? CalibrationStatus.Success : CalibrationStatus.Failure;
      this.isUnderway = false;
    }
  }

  private requestSpindown(): Promise<void> {
    return this.controller.write('spindown', OpCode.TrainerInitSpindown);
  }
}
