/*
 * Hands checked mode commands and the rider's weight from the base class straight to the device,
 * with no queue or page building in between.
 */
import type { ANTDevice, UserConfiguration } from '../../model/sides';
import { type FecModeCommand, FEDeviceControllerBehavior } from './FEDeviceControllerBehavior';

/** Controls a trainer on ANT+ itself, where the device builds the pages. */
export class ANTPlusProfileFEDeviceControllerBehavior extends FEDeviceControllerBehavior {
  constructor(
    private readonly device: ANTDevice,
    userConfigurationStore: UserConfiguration,
  ) {
    // With `false` the weight is not limited to one sending, so a later change of an observable
    // `userWeight` reaches the device too.
    super(userConfigurationStore, false);
  }

  protected internalRequestSetTrainerMode(request: FecModeCommand): void {
    // A device without this method is passed over, and the outcome is not awaited.
    void this.device.requestSetTrainerMode?.(request);
  }

  protected internalRequestSetUserConfiguration(weight: number): void {
    this.device.requestSetUserConfiguration?.(weight);
  }
}
