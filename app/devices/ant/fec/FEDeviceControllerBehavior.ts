import { TrainerMode } from '@app/core/enumerations';
import { autorun } from 'mobx';
import type { UserConfiguration } from '../../model/sides';
import type { TrainerModeCommand } from '../../model/trainerModes';

export type FecModeCommand = Exclude<TrainerModeCommand, { mode: TrainerMode.Standard }>;

/** Checks the commands for an FE-C trainer, and sends it the rider's weight. */
export abstract class FEDeviceControllerBehavior {
  /** How many seconds the trainer takes to follow a command. */
  readonly trainerTimeOffset = 2;

  private sentUserConfigOnce = false;
  private stopWatching: (() => void) | null = null;

  constructor(
    private readonly userConfigurationStore: UserConfiguration,
    /** A trainer behind the Bluetooth tunnel is told the weight only once. */
    private readonly isTacx: boolean,
  ) {}

  init(): void {
    this.stopWatching = autorun(() => this.sendUserConfigPage());
  }

  dispose(): void {
    this.stopWatching?.();
  }

  /** Returns false for a mode that FE-C lacks, and throws for a value out of range. */
  setTrainerMode(request: TrainerModeCommand): boolean {
    if (request.mode === TrainerMode.Standard) return false;
    if (request.mode === TrainerMode.Resistance && (request.scale < 0 || request.scale > 1)) {
      throw new Error('Resistance scale must be in the range [0, 1]');
    }
    if (request.mode === TrainerMode.Erg && request.targetWatts > 65535) {
      throw new Error("Can't set target watts above 65535");
    }
    this.internalRequestSetTrainerMode(request);
    return true;
  }

  sendUserConfigPage(): void {
    if (this.isTacx && this.sentUserConfigOnce) return;
    this.internalRequestSetUserConfiguration(this.userConfigurationStore.userWeight);
    this.sentUserConfigOnce = true;
  }

  protected abstract internalRequestSetTrainerMode(request: FecModeCommand): void;
  protected abstract internalRequestSetUserConfiguration(weight: number): void;
}
