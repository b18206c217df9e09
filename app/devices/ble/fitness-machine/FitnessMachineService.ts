/*
 * Looks up characteristics of one GATT service by UUID on each access, so a getter shows what the
 * service holds at that moment. The value getters share one helper; the control point is also
 * given out as a characteristic, because commands are written to it.
 */
import { type CharacteristicEntry, valueOf } from '../gatt/entries';
import {
  FitnessMachineControlPoint,
  FitnessMachineFeature,
  FitnessMachineIndoorBikeData,
  FitnessMachineResistanceRange,
  FitnessMachineStatus,
  FitnessMachineSupportedPowerRange,
} from '../gatt/fitnessMachine';
import type { GattCharacteristic, GattService } from '../gatt/GattDevice';
import { Services } from '../gatt/services';

/** The characteristics of a fitness machine, for one connection. Observable. */
export class FitnessMachineService {
  constructor(private readonly service: GattService) {
    if (service.uuid !== Services.FitnessMachine.uuid) throw new Error('Invalid service.');
  }

  get controlPoint(): GattCharacteristic | undefined {
    return this.service.characteristics.get(FitnessMachineControlPoint.uuid);
  }

  get controlPointValue() {
    return this.read(FitnessMachineControlPoint);
  }

  get feature() {
    return this.read(FitnessMachineFeature);
  }

  get indoorBikeData() {
    return this.read(FitnessMachineIndoorBikeData);
  }

  get powerRange() {
    return this.read(FitnessMachineSupportedPowerRange);
  }

  get resistanceRange() {
    return this.read(FitnessMachineResistanceRange);
  }

  get status() {
    return this.read(FitnessMachineStatus);
  }

  /**
   * The entry brings both the UUID and the type of the value. A characteristic that the service
   * lacks reaches valueOf as undefined.
   */
  private read<Value>(entry: CharacteristicEntry<Value>): Value | null {
    return valueOf(this.service.characteristics.get(entry.uuid), entry);
  }
}
