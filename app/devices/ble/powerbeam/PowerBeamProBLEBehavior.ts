/*
 * Drives a trainer through a control point and reads its output from the inherited cycling power
 * measurement. Mode commands and calibration requests go down to `PowerBeamControlPoint`, which
 * frames, spaces and writes them. Notifications from the same characteristic go back to it as
 * reports and move the calibration on. The calibration getters hold no state of their own but pass
 * on what the control point has reached. The factory decides by service and advertised name
 * whether this behavior fits and which traits it gets.
 */
import { StandardLevel, TrainerMode } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { CalibrationOutcome, Spindown } from '../../model/calibration';
import type { CompositeDevice } from '../../model/CompositeDevice';
import { calculateSpeed } from '../../model/sensors';
import type { BLEBehaviorFactory, BLECharacteristic } from '../../model/sides';
import { StandardMode, type TrainerModeCommand } from '../../model/trainerModes';
import { lowerCaseName, offers } from '../BaseBLEBehavior';
import { ControlPointTrainerBehavior } from '../ControlPointTrainerBehavior';
import { Characteristics } from '../gatt/characteristics';
import { valueOf } from '../gatt/entries';
import { Services } from '../gatt/services';
import { PowerBeamControlPoint } from './PowerBeamControlPoint';

/** The later models, which also measure cadence, by a word of their advertised names. */
const MODELS_WITH_CADENCE = [
  { word: 'magnus', tag: 'CycleOpsMagnusBeamProBLEBehavior' },
  { word: 'hammer', tag: 'CycleOpsHammerBLEBehavior' },
];

/** A PowerBeam, Magnus or Hammer. Observable. */
export class PowerBeamProBLEBehavior extends ControlPointTrainerBehavior {
  /**
   * Each mode listed here has its branch in `setTrainerMode`, so the two must change together.
   */
  readonly supportedTrainerModes = [TrainerMode.Erg, TrainerMode.Standard];
  readonly defaultTestMode = new StandardMode(StandardLevel.Three);
  readonly defaultErgPower = 60;
  readonly requiresWheelCircumference = true;
  readonly trainerTimeOffset = 1;
  readonly supportsSpindownCalibration = true;
  readonly spindownCalibrationReadySpeed = 38.62;
  readonly supportsCadence: boolean;
  protected readonly controlPointEntry = Characteristics.PowerBeamControlPoint;
  private readonly controlPoint: PowerBeamControlPoint;

  constructor(logger: ITaggedLogger, traits: { readonly supportsCadence: boolean; readonly skipWarmup: boolean }) {
    super(logger);
    this.supportsCadence = traits.supportsCadence;
    // Handed over as a bare function, so it has to work without its receiver. The control point
    // drops the promises of its calibration writes, which is why it demands one that never
    // rejects.
    this.controlPoint = new PowerBeamControlPoint(traits.skipWarmup, this.writeToControlPoint);
  }

  get power(): number | null {
    return this.cyclingPowerMeasurement?.instantaneousPower ?? null;
  }

  get cadence(): number | null {
    return this.supportsCadence ? (this.cyclingPowerMeasurement?.crankRpm ?? null) : null;
  }

  /**
   * Null without a measurement or without wheel data. A standing wheel, 0 rpm, is still
   * calculated.
   */
  get speed(): number | null {
    const wheelRpm = this.cyclingPowerMeasurement?.wheelRpm;
    return wheelRpm === undefined ? null : calculateSpeed(wheelRpm, this.riderWheelCircumference);
  }

  get isCalibrating(): boolean {
    return this.controlPoint.isCalibrating;
  }

  get isCalibrationReady(): boolean {
    return this.controlPoint.isCalibrationReady;
  }

  get spindownCalibrationResult(): CalibrationOutcome<Spindown> | null {
    return this.controlPoint.spindownResult;
  }

  override init(device: CompositeDevice): void {
    super.init(device);
    // Without this a lost connection would leave the stage where it was, and `startCalibration`
    // would turn down every later request.
    this.whenDisconnected(() => this.controlPoint.cancelCalibration());
    this.own(() => this.controlPoint.dispose());
  }

  protected override onControlPointDiscovered(): void {
    this.controlPoint.forgetTargets();
  }

  onBLECharacteristicNotify(_serviceUuid: string, characteristic: BLECharacteristic): void {
    const report = valueOf(characteristic, this.controlPointEntry);
    if (report) this.controlPoint.handleCalibrationData(report);
  }

  async requestCalibration(): Promise<void> {
    this.controlPoint.startCalibration();
  }

  /** A cancel releases the brake even when the calibration is over, and then nothing else would send the target again. */
  async cancelCalibration(): Promise<void> {
    // Has to be read before the cancel, which sets the stage to idle in either case.
    const wasOver = !this.isCalibrating;
    this.controlPoint.cancelCalibration();
    if (wasOver) this.device?.restoreTrainerMode(this);
  }

  /**
   * Resolves early when a target has to wait. With 200 W at 0 s, 210 W at 1 s and 220 W at 2 s,
   * the first is written at once, the second is replaced, and the third goes out at 3 s.
   */
  async setTrainerMode(command: TrainerModeCommand): Promise<void> {
    this.logger.log(
      `Setting trainer mode. Control point exists: ${this.hasControlPoint}, trainerMode: ${JSON.stringify(command)}`,
    );
    if (command.mode === TrainerMode.Erg) await this.controlPoint.setErgMode(command.targetWatts);
    if (command.mode === TrainerMode.Standard) await this.controlPoint.setStandardMode(command.level);
  }
}

/**
 * A name with "hammer" gives cadence and a warm-up, one with only "powerbeam" gives neither, and
 * one with none of the words gives a warm-up without cadence.
 */
export const PowerBeamProBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  create(device, loggers) {
    if (!offers(device, Services.PowerBeam)) return null;
    const name = lowerCaseName(device);
    const model = MODELS_WITH_CADENCE.find(({ word }) => name.includes(word));
    const logger = loggers.makeTaggedLogger(model?.tag ?? 'PowerBeamProBLEBehavior');
    return new PowerBeamProBLEBehavior(logger, { supportsCadence: !!model, skipWarmup: name.includes('powerbeam') });
  },
};
