/*
 * Turns the notifications of a power meter into power, cadence and speed, and runs its zero offset
 * calibration. Both arrive through `onBLECharacteristicNotify`: a measurement replaces the last
 * one, from which the getters derive their values, and a control point answer ends the
 * calibration. `isCalibrating` ties request and outcome together, since an outcome counts only
 * while it is set. The advertised name corrects what some models report, and lets the factory
 * refuse the right half of a pair.
 */
import { AutoZeroStatus, SensorType } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { action, makeObservable, observable, observableRef } from 'mobx';
import type { CalibrationOutcome, ZeroOffset } from '../../model/calibration';
import type { CompositeDevice } from '../../model/CompositeDevice';
import { calculateSpeed } from '../../model/sensors';
import type { BLEBehaviorFactory, BLECharacteristic } from '../../model/sides';
import { BaseBLEBehavior, lowerCaseName, offers } from '../BaseBLEBehavior';
import { toNumber } from '../gatt/bytes';
import { Characteristics } from '../gatt/characteristics';
import { valueOf } from '../gatt/entries';
import { CyclingPowerMeasurement, type CyclingPowerValue } from '../gatt/measurements';
import { Services } from '../gatt/services';

/**
 * The first is sent as a command. An answer starts with the second, then repeats the command it
 * belongs to, then gives the result: 32, 12, 1 is a successful offset compensation.
 */
const CyclingPowerControlPointOpCode = { StartOffsetCompensation: 12, ResponseCode: 32 };
const SUCCESS = 1;

/**
 * The numbers are those of the Bluetooth standard, so they must not be reordered.
 */
enum SensorLocation {
  Other = 0,
  TopOfShoe = 1,
  InShoe = 2,
  Hip = 3,
  FrontWheel = 4,
  LeftCrank = 5,
  RightCrank = 6,
  LeftPedal = 7,
  RightPedal = 8,
  FrontHub = 9,
  RearDropout = 10,
  Chainstay = 11,
  RearWheel = 12,
  RearHub = 13,
  Chest = 14,
  Spider = 15,
  ChainRing = 16,
}

/** The right half of a pair reports through the left one. */
const RIGHT_HALVES = /^(powertap( p1)?\.r$|assioma.*r$|4ir)/s;
/** These units measure one leg and report it as it is. */
const SINGLE_SIDED = /^(powertap( p1)?\.l$|polar pwr)/;

/** A power meter of the standard profile. Observable. */
export class CyclingPowerBLEBehavior extends BaseBLEBehavior {
  readonly sensorType = SensorType.Power;
  readonly supportsPower = true;
  readonly supportsCadence = true;
  readonly requiresWheelCircumference = true;
  protected override readonly measurements = [CyclingPowerMeasurement];

  cyclingPowerMeasurement: CyclingPowerValue | null = null;
  isCalibrating = false;
  zeroCalibrationResult: CalibrationOutcome<ZeroOffset> | null = null;

  constructor(logger: ITaggedLogger) {
    super(logger);
    // The measurement and the result are observed by reference: replace them whole, as a change
    // inside the object would go unnoticed.
    makeObservable(this, {
      cyclingPowerMeasurement: observableRef,
      isCalibrating: observable,
      zeroCalibrationResult: observableRef,
      onBLECharacteristicNotify: action,
      requestCalibration: action,
      cancelCalibration: action,
    });
  }

  /**
   * A unit that reports one leg is doubled, so 120 W becomes 240 W. Zero stays zero, and only a
   * missing measurement gives null.
   */
  get power(): number | null {
    const watts = this.cyclingPowerMeasurement?.instantaneousPower;
    return watts === undefined ? null : watts * (this.doublePower ? 2 : 1);
  }

  get cadence(): number | null {
    return this.cyclingPowerMeasurement?.crankRpm ?? null;
  }

  get speed(): number | null {
    const wheelRpm = this.cyclingPowerMeasurement?.wheelRpm;
    return wheelRpm === undefined || this.isMisuro ? null : calculateSpeed(wheelRpm, this.riderWheelCircumference);
  }

  /**
   * Asks whether the key is present, not what it holds. Before the first measurement the empty
   * object makes this false.
   */
  get supportsSpeed(): boolean {
    return !this.isMisuro && 'wheelRpm' in (this.cyclingPowerMeasurement ?? {});
  }

  get supportsZeroCalibration(): boolean {
    return !this.isMisuro;
  }

  /**
   * Compares the exact name, capitals included, unlike the patterns above, which expect lower
   * case.
   */
  private get isMisuro(): boolean {
    return this.device?.bluetoothAdvertisingName === 'Misuro B+';
  }

  /** A pair of Assioma pedals reports both sides, and calls its place `Other`. */
  private get doublePower(): boolean {
    const name = lowerCaseName(this.device?.ble);
    // An Assioma is judged by its place alone: `LeftPedal` doubles, `Other` does not. Other names
    // double only if the pattern matches.
    return name.startsWith('assioma') ? this.sensorLocation !== SensorLocation.Other : SINGLE_SIDED.test(name);
  }

  /**
   * Most trainers have this behaviour as a second one. Their first one already writes the log line and reads the
   * battery.
   */
  override init(device: CompositeDevice): void {
    this.attach(device);
    // No trainer gets a command while any device calibrates, and the answer cannot come over a later connection.
    this.watch(
      () => this.isConnected,
      (isConnected) => isConnected || this.finishCalibration({ successful: false }),
    );
  }

  onBLECharacteristicNotify(serviceUuid: string, characteristic: BLECharacteristic): void {
    if (serviceUuid !== Services.CyclingPower.uuid) return;
    // A notification without a measurement, such as a control point answer, keeps the last one, so
    // the power does not drop to null in between.
    this.cyclingPowerMeasurement = valueOf(characteristic, CyclingPowerMeasurement) ?? this.cyclingPowerMeasurement;
    const answer = valueOf(characteristic, Characteristics.CyclingPowerControlPoint);
    const { ResponseCode, StartOffsetCompensation } = CyclingPowerControlPointOpCode;
    if (answer?.[0] === ResponseCode && answer[1] === StartOffsetCompensation)
      this.finishCalibration(this.toOutcome(answer));
  }

  async requestCalibration(): Promise<void> {
    // Set before the write, because an answer that arrives while the write is still pending would
    // otherwise be ignored. The previous result stays until a new outcome replaces it.
    this.isCalibrating = true;
    const command = Uint8Array.of(CyclingPowerControlPointOpCode.StartOffsetCompensation);
    await this.writeTo(Characteristics.CyclingPowerControlPoint, command);
  }

  /**
   * Writes nothing to the sensor and leaves the last result alone. An answer that still comes
   * finds the flag cleared and is dropped.
   */
  async cancelCalibration(): Promise<void> {
    this.isCalibrating = false;
  }

  private toOutcome(answer: Uint8Array): CalibrationOutcome<ZeroOffset> {
    // Three bytes of head and two of offset make five, so a shorter answer counts as failed even
    // if it reports success.
    if (!this.device || answer[2] !== SUCCESS || answer.length < 5) return { successful: false };
    // Taken from the end: bytes 3 and 4 of a five-byte answer.
    const offset = toNumber(answer.subarray(-2), true);
    return {
      successful: true,
      data: { offset, timestamp: this.device.clock.now(), autoZeroStatus: AutoZeroStatus.NotSupported },
    };
  }

  private finishCalibration(outcome: CalibrationOutcome<ZeroOffset>): void {
    if (!this.isCalibrating) return;
    this.isCalibrating = false;
    this.zeroCalibrationResult = outcome;
  }
}

/**
 * Refuses a name like "assioma12r" but takes "assioma12l", whose power is then doubled or not by
 * its sensor location.
 */
export const CyclingPowerBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  create: (device, loggers) =>
    offers(device, Services.CyclingPower) && !RIGHT_HALVES.test(lowerCaseName(device))
      ? new CyclingPowerBLEBehavior(loggers.makeTaggedLogger('CyclingPowerBLEBehavior'))
      : null,
};
