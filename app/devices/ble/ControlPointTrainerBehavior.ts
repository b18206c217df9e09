import { SensorType } from '@app/core/enumerations';
import type { CompositeDevice } from '../model/CompositeDevice';
import type { TrainerModeCommand } from '../model/trainerModes';
import { BaseBLEBehavior } from './BaseBLEBehavior';
import type { CharacteristicEntry } from './gatt/entries';
import type { GattCharacteristic } from './gatt/GattDevice';
import { CyclingPowerMeasurement, type CyclingPowerValue } from './gatt/measurements';
import { Services } from './gatt/services';

/**
 * A trainer that takes its commands through one characteristic of its maker. The target comes as soon as the device is
 * connected, which is before that characteristic is discovered, so it is sent again at each discovery.
 */
export abstract class ControlPointTrainerBehavior extends BaseBLEBehavior {
  readonly sensorType = SensorType.Trainer;
  readonly isTrainer = true;
  readonly supportsPower = true;
  readonly supportsSpeed = true;

  protected abstract readonly controlPointEntry: CharacteristicEntry;
  /** The control point of the present connection has been discovered. */
  protected hasControlPoint = false;

  override init(device: CompositeDevice): void {
    super.init(device);
    this.watch(
      () => this.gatt?.getCharacteristic(this.controlPointEntry.uuid),
      (controlPoint) => controlPoint && this.isConnected && this.takeControlPoint(controlPoint),
    );
    this.whenDisconnected(() => (this.hasControlPoint = false));
  }

  abstract setTrainerMode(command: TrainerModeCommand): Promise<void>;

  protected get cyclingPowerMeasurement(): CyclingPowerValue | null {
    return this.valueIn(Services.CyclingPower, CyclingPowerMeasurement);
  }

  /** Runs once for each connection, before its first command. */
  protected onControlPointDiscovered(_controlPoint: GattCharacteristic): void {}

  protected readonly writeToControlPoint = async (bytes: Uint8Array): Promise<void> => {
    if (this.hasControlPoint && this.isConnected) await this.writeTo(this.controlPointEntry, bytes);
  };

  private takeControlPoint(controlPoint: GattCharacteristic): void {
    this.hasControlPoint = true;
    this.onControlPointDiscovered(controlPoint);
    this.device?.restoreTrainerMode(this);
  }
}
