import { inject } from '@app/core/container/inject';
import { isDebugSymbol } from '@app/core/system/platformTokens';
import { exposeForDebugging } from '@platform/page/page';
import { DeviceService } from './DeviceService';
import { DeviceDiscoveryModel } from './discovery/DeviceDiscoveryModel';
import { DeviceDiscoveryRegistry } from './discovery/DeviceDiscoveryRegistry';
import { TrainerModeConfigurationSession } from './trainer/TrainerModeConfigurationSession';

/**
 * The device layer at work. From the first request for this service on, a discovered device gets its settings, connects
 * by itself and follows the workout. The shell imports this module on demand, so it is not part of the first download.
 */
export class Devices {
  static readonly singleton = true;

  constructor(
    readonly service = inject(DeviceService),
    readonly model = inject(DeviceDiscoveryModel),
    readonly trainerModes = inject(TrainerModeConfigurationSession),
    registry = inject(DeviceDiscoveryRegistry),
    isDebug = inject(isDebugSymbol),
  ) {
    registry.init();
    if (isDebug) exposeForDebugging('deviceManager', service.simulatedDeviceManager);
  }

  /** Never asks the rider for anything. ANT+ starts even if Bluetooth fails. */
  async startRadios(): Promise<void> {
    try {
      await this.service.startBLE();
    } finally {
      await this.service.startANT();
    }
  }
}
