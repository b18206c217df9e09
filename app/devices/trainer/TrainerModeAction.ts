import { inject } from '@app/core/container/inject';
import { TrainerMode } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import type { TimerHandle } from '@platform/timers/Timers';
import { compareStructural, reaction } from 'mobx';
import { DeviceService } from '../DeviceService';
import { DeviceDiscoveryModel, type IDeviceDiscoveryAction } from '../discovery/DeviceDiscoveryModel';
import type { Device } from '../model/Device';
import type { TrainerModeCommand } from '../model/trainerModes';
import { TrainerModeConfigurationSession } from './TrainerModeConfigurationSession';

/** A trainer can miss a command, and some stop holding the target when they receive nothing for ten seconds. */
export const refreshIntervalInMS = 9500;
/** The milliseconds in which a trainer that is let go hears of it, also over ANT+. */
const RELEASE_TAKES = 1000;

/**
 * Sends the trainer its mode whenever that changes, and again when nothing has changed for a while. Of several connected
 * trainers only one is driven: they may be one trainer over two radios, which would get two loads in turn.
 */
export class TrainerModeAction implements IDeviceDiscoveryAction {
  /** Each id has one sending loop, which outlives the device objects under that id. */
  private readonly loops = new Map<string, () => void>();

  constructor(
    private readonly model = inject(DeviceDiscoveryModel),
    private readonly deviceService = inject(DeviceService),
    private readonly session = inject(TrainerModeConfigurationSession),
    private readonly timers = inject(TimerFactoryType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'TrainerModeApplicator'),
  ) {}

  canExecute(device: Device): boolean {
    return device.isTrainer;
  }

  execute(device: Device): void {
    const user = this.session.getUserConfiguration(device);
    const actual = this.session.getActualConfiguration(device);
    if (!user || !actual) return this.log('Could not find DeviceActiveTrainerMode for Device.', device);
    user.useDevice(device);
    if (this.loops.has(device.id)) return this.log('Device is already present in deviceIdList.', device);
    this.log('Found smart trainer, setting up TrainerModeAction.', device);

    let refresh: TimerHandle | null = null;
    const run = () => {
      refresh?.dispose();
      refresh = this.timers.setTimeout('TrainerModeAction', refreshIntervalInMS, run);
      this.send(user.device, actual.command);
    };
    this.loops.set(device.id, run);
    const { model } = this;
    reaction(
      () => [
        actual.command,
        // An ANT+ trainer tells its modes only after it has connected, and drops what it is sent before that.
        [...user.device.supportedTrainerModes],
        model.isAnyDeviceCalibrating,
        model.isDeviceDiscoveredAndConnected(device.id),
        this.isDriven(device),
      ],
      run,
      { equals: compareStructural, fireImmediately: true },
    );
  }

  private send(device: Device, command: TrainerModeCommand): void {
    if (this.model.isAnyDeviceCalibrating) {
      return this.log('Cannot set Trainer Mode when Device is calibrating.', device);
    }
    if (!this.model.isDeviceDiscoveredAndConnected(device.id)) {
      return this.log('Cannot set Trainer Mode when Device is not discovered and connected.', device);
    }
    if (!this.isDriven(device)) {
      if (device.compositeDevice.releaseTrainer()) this.repeatAfterRelease();
      return this.log('Cannot set Trainer Mode when another Device is driven.', device);
    }
    this.logger.log(`Sending ${describe(command)} to ${device.id}/${device.name}`);
    this.deviceService.setDeviceTrainerMode(device.id, command);
  }

  /** The driven trainer may be the released one over another radio, and have had its target a moment before. */
  private repeatAfterRelease(): void {
    this.timers.setTimeout('TrainerModeAction', RELEASE_TAKES, () => {
      const driven = this.model.lastActiveTrainer;
      if (driven) this.loops.get(driven.id)?.();
    });
  }

  private isDriven({ id }: Device): boolean {
    return this.model.lastActiveTrainer?.id === id;
  }

  private log(event: string, { name, id }: Device): void {
    this.logger.log(`${event} Name: ${name}, Id: ${id}.`);
  }
}

function describe(command: TrainerModeCommand): string {
  switch (command.mode) {
    case TrainerMode.Erg:
      return `erg trainer mode (target=${command.targetWatts})`;
    case TrainerMode.Resistance:
      return `resistance trainer mode (scale=${command.scale})`;
    case TrainerMode.Standard:
      return `standard trainer mode (level=${command.level})`;
  }
}
