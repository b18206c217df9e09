import { SensorType } from '@app/core/enumerations';
import type { CompositeDevice } from '../model/CompositeDevice';
import type { TrainerModeCommand } from '../model/trainerModes';
import { BaseBLEBehavior } from './BaseBLEBehavior';
import type { CharacteristicEntry } from './gatt/entries';
import type { GattCharacteristic } from './gatt/GattDevice';
import { CyclingPowerMeasurement, type CyclingPowerValue } from './gatt/measurements';
import { Services } from './gatt/services';

/**
 * A trainer that takes its commands through one characteristic of its maker. The target comes as soon as the link stands,
 * which is before that characteristic is discovered, so it is kept and sent at each discovery.
 */
export abstract class ControlPointTrainerBehavior extends BaseBLEBehavior {
  readonly sensorType = SensorType.Trainer;
  readonly isTrainer = true;
  readonly supportsPower = true;
  readonly supportsSpeed = true;

  protected abstract readonly controlPointEntry: CharacteristicEntry;
  /** The control point of the present connection has been discovered. */
  protected hasControlPoint = false;
  private lastCommand: TrainerModeCommand | null = null;

  override init(device: CompositeDevice): void {
    super.init(device);
    this.watch(
      () => this.gatt?.getCharacteristic(this.controlPointEntry.uuid),
      (controlPoint) => controlPoint && this.isConnected && this.takeControlPoint(controlPoint),
    );
    this.whenDisconnected(() => (this.hasControlPoint = false));
  }

  setTrainerMode(command: TrainerModeCommand): Promise<void> {
    this.lastCommand = command;
    return this.drive(command);
  }

  protected get cyclingPowerMeasurement(): CyclingPowerValue | null {
    return this.valueIn(Services.CyclingPower, CyclingPowerMeasurement);
  }

  protected abstract drive(command: TrainerModeCommand): Promise<void>;

  /** Runs once for each connection, before its first command. */
  protected onControlPointDiscovered(_controlPoint: GattCharacteristic): void {}

  protected readonly writeToControlPoint = async (bytes: Uint8Array): Promise<void> => {
    if (this.hasControlPoint && this.isConnected) await this.writeTo(this.controlPointEntry, bytes);
  };

  protected restoreMode(): void {
    if (this.lastCommand) this.inBackground('Restoring the trainer mode', this.drive(this.lastCommand));
  }

  private takeControlPoint(controlPoint: GattCharacteristic): void {
    this.hasControlPoint = true;
    this.onControlPointDiscovered(controlPoint);
    this.restoreMode();
  }
}
