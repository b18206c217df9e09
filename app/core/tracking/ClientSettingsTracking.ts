/*
 * Publishes the trainer's mode and power matching as tracked actions at the moment a ride starts.
 * The settings are read from the trainer in use at that point and not kept, so a change during the
 * ride is not recorded until the next start. A failure while reading them is logged and does not
 * reach the bus.
 */
import { inject } from '../container/inject';
import { Token } from '../container/Token';
import { TrainerMode, WattlinkMode } from '../enumerations';
import { type ITaggedLogger, TaggedLogger } from '../logging/TaggedLogger';
import { MessageBus } from '../messages/MessageBus';
import { MessageTypes } from '../messages/MessageTypes';
import { trackedAction } from '../messages/trackedAction';

interface Trainer {
  /** Connected, connecting, or cut off against the rider's will. */
  readonly stateShowsUserIntentToConnect: boolean;
  readonly wattlink?: WattlinkMode | null;
}

/** The trainer in use and how the rider set it up. */
export interface ITrainerInUse {
  readonly lastActiveTrainer: Trainer | null | undefined;
  getUserConfiguration(trainer: Trainer): { readonly trainerMode: TrainerMode } | null | undefined;
}

export const ITrainerInUseType = Token.for<ITrainerInUse>('ITrainerInUse');

/** Records the trainer's settings when a ride starts. */
export class ClientSettingsTracking {
  static readonly singleton = true;

  constructor(
    private readonly messageBus = inject(MessageBus),
    private readonly trainerInUse = inject(ITrainerInUseType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'ClientSettingsTracking'),
  ) {}

  init(): void {
    this.messageBus.subscribe(MessageTypes.RideStarted, () => this.recordTrainerSettings());
  }

  private recordTrainerSettings(): void {
    try {
      const trainer = this.trainerInUse.lastActiveTrainer;
      // Also covers the case of no trainer at all.
      if (!trainer?.stateShowsUserIntentToConnect) return;
      const configuration = this.trainerInUse.getUserConfiguration(trainer);
      // The enum is indexed by its number to get the name, so the log shows Erg instead of a
      // figure.
      if (configuration) this.record('ClientSettingTrainerMode', TrainerMode[configuration.trainerMode]);
      // Tests for a number and not for truth, because a mode with the value 0 would otherwise be
      // dropped.
      if (typeof trainer.wattlink === 'number') this.record('ClientSettingsWattlink', WattlinkMode[trainer.wattlink]);
    } catch (failure) {
      this.logger.logWithIndexing('Error tracking trainer settings: ', failure);
    }
  }

  /**
   * The value may be undefined, since an enum has no name for a number it does not know.
   */
  private record(action: string, value: string | undefined): void {
    void this.messageBus.publish(trackedAction(action, value));
  }
}
