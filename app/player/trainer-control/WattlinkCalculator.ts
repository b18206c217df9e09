import { inject } from '@app/core/container/inject';
import { TrainerMode, WattlinkMode } from '@app/core/enumerations';
import { DeviceDiscoveryModel } from '@app/devices/discovery/DeviceDiscoveryModel';
import { ActiveDeviceSelector } from '@app/devices/readings/ActiveDeviceSelector';
import { TrainerModeConfigurationSession } from '@app/devices/trainer/TrainerModeConfigurationSession';
import { autorun } from 'mobx';
import { WattlinkHelper } from './WattlinkHelper';
import { WattlinkV2Helper } from './WattlinkV2Helper';

const RESPONSIVENESS_DELAY = 1000;

/** Power matching: makes the rider's power meter, not the trainer's own sensor, the reference for ERG mode. */
export class WattlinkCalculator {
  static readonly singleton = true;

  constructor(
    private readonly model = inject(DeviceDiscoveryModel),
    private readonly selector = inject(ActiveDeviceSelector),
    private readonly session = inject(TrainerModeConfigurationSession),
    private readonly auto = inject.ofRider(WattlinkHelper),
    private readonly autoV2 = inject.ofRider(WattlinkV2Helper),
  ) {
    autorun(
      () => {
        const trainer = model.trainerWithWattlink;
        if (trainer) autoV2()?.updateConfiguration(trainer.wattlinkAutoV2Responsiveness);
      },
      { delay: RESPONSIVENESS_DELAY },
    );
  }

  get canDoWattlink(): boolean {
    return this.selector.powerDevice?.isTrainer === false && this.model.trainerWithWattlink !== null;
  }

  /** The watts to add to the ERG target. Called once for each tick. */
  calculateWattlinkOffset(targetWatts: number, targetPercent: number): number {
    const trainer = this.model.trainerWithWattlink;
    if (!trainer || !this.canDoWattlink) return 0;
    const runsErg = this.session.getUserConfiguration(trainer)?.trainerMode === TrainerMode.Erg;
    if (!this.session.isWorkoutInErgMode || !runsErg) {
      this.resetWattlink();
      return 0;
    }
    const meterWatts = this.selector.power;
    switch (trainer.wattlink) {
      case WattlinkMode.AutoV2:
        return meterWatts && trainer.power
          ? (this.autoV2()?.getOffset(meterWatts, trainer.power, targetPercent) ?? 0)
          : 0;
      case WattlinkMode.Auto:
        return meterWatts ? (this.auto()?.getOffset(meterWatts, targetWatts, targetPercent) ?? 0) : 0;
      case WattlinkMode.Manual:
        return trainer.wattlinkOffset;
      case WattlinkMode.Disable:
      case null:
        return 0;
    }
  }

  /** Resets the older kind of matching. The newer kind resets itself, after a gap or when the rider stops. */
  resetWattlink(): void {
    this.auto()?.reset();
  }
}
