/*
 * Reads power, speed and cadence from trainers that offer the Elite service, and sends targets to
 * those that take them. The factory chooses by advertised name between a behaviour with a control
 * point and one that only measures. Both scale the rider's wheel circumference by model, because
 * some models count roller revolutions.
 */
import { SensorType, TrainerMode } from '@app/core/enumerations';
import { calculateSpeed } from '../../model/sensors';
import type { BLEBehaviorFactory, BLECharacteristic } from '../../model/sides';
import { ResistanceMode, type TrainerModeCommand } from '../../model/trainerModes';
import { offers } from '../BaseBLEBehavior';
import { ControlPointTrainerBehavior } from '../ControlPointTrainerBehavior';
import { Characteristics } from '../gatt/characteristics';
import { valueOf } from '../gatt/entries';
import { Services } from '../gatt/services';
import { CyclingSpeedCadenceMeasurement } from '../sensors/CyclingSpeedCadenceMeasurement';
import { SpeedCadenceBLEBehavior } from '../sensors/SpeedCadenceBLEBehavior';
import { countedCircumference, EliteControlPoint, HARD_TRAINER, KURA } from './eliteProtocol';

/** Kilometres per hour. */
const HIGHEST_SPEED = 150;

/** Power and speed come from the Cycling Power service, and cadence from the speed and cadence service. Observable. */
export class EliteBLEBehavior extends ControlPointTrainerBehavior {
  readonly supportsCadence = true;
  readonly requiresWheelCircumference = true;
  readonly supportedTrainerModes = [TrainerMode.Erg, TrainerMode.Resistance];
  readonly defaultErgPower = 50;
  readonly trainerTimeOffset = 1;
  protected readonly controlPointEntry = Characteristics.EliteControlPoint;
  /**
   * The writer is handed over detached and is called from EliteControlPoint, so it must not depend
   * on being called on this behaviour.
   */
  private readonly controlPoint = new EliteControlPoint(this.writeToControlPoint);
  private readonly cscMeasurement = new CyclingSpeedCadenceMeasurement();

  get defaultTestMode(): ResistanceMode {
    // A scale of 0.1 is sent as 20 of 200 steps, and 0.5 as 100.
    return new ResistanceMode(this.device?.name === HARD_TRAINER ? 0.1 : 0.5);
  }

  get power(): number | null {
    return this.cyclingPowerMeasurement?.instantaneousPower ?? null;
  }

  get cadence(): number | null {
    return this.cscMeasurement.cadence;
  }

  get speed(): number | null {
    const wheelRpm = this.cyclingPowerMeasurement?.wheelRpm;
    // A rate of zero counts as no reading, so a standing wheel gives null and not 0.
    if (!wheelRpm) return null;
    // For the name 'TM', a 2100 mm wheel counts as 2100 / 17.6, about 119 mm per revolution. A
    // name without a ratio keeps the full circumference.
    const speed = calculateSpeed(
      wheelRpm,
      countedCircumference(this.device?.name ?? null, this.riderWheelCircumference),
    );
    // A speed above the limit is dropped rather than capped, while exactly 150 still passes.
    return speed > HIGHEST_SPEED ? null : speed;
  }

  onBLECharacteristicNotify(_serviceUuid: string, characteristic: BLECharacteristic): void {
    const revolutions = valueOf(characteristic, Characteristics.CscMeasurement);
    if (revolutions) this.cscMeasurement.update(revolutions);
  }

  async setTrainerMode(command: TrainerModeCommand): Promise<void> {
    this.logger.log(
      `Setting trainer mode. Control point exists: ${this.hasControlPoint}, trainerMode: ${JSON.stringify(command)}`,
    );
    // A command in any other mode is logged and sends nothing. Watts are clamped to 0 to 4000 and
    // rounded on the way out.
    if (command.mode === TrainerMode.Erg) await this.controlPoint.setErgMode(command.targetWatts);
    if (command.mode === TrainerMode.Resistance) await this.controlPoint.setResistanceMode(command.scale);
  }
}

/** A trainer without a brake that could be set, and so a power meter to the application. Observable. */
export class EliteKuraBLEBehavior extends SpeedCadenceBLEBehavior {
  override readonly sensorType = SensorType.Power;
  readonly supportsPower = true;

  get power(): number | null {
    return this.valueIn(Services.CyclingPower, Characteristics.CyclingPowerMeasurement)?.instantaneousPower ?? null;
  }

  /**
   * The ratio of 3.43 turns 2100 mm into about 612 mm. The constant can stand for the device's
   * name because the factory creates this class for that name alone.
   */
  protected override get riderWheelCircumference(): number {
    return countedCircumference(KURA, super.riderWheelCircumference);
  }
}

export const EliteBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  create(device, loggers) {
    // An empty name is turned down like a missing one, since the model is told by its name.
    if (!device.advertisingName || !offers(device, Services.Elite)) return null;
    if (device.advertisingName === KURA)
      return new EliteKuraBLEBehavior(loggers.makeTaggedLogger('EliteKuraBLEBehavior'));
    return new EliteBLEBehavior(loggers.makeTaggedLogger('EliteBLEBehavior'));
  },
};
