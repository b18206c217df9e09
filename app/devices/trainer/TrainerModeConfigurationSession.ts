import { inject } from '@app/core/container/inject';
import { TrainerMode } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { compareStructural, makeAutoObservable, reaction, untracked } from 'mobx';
import type { Device } from '../model/Device';
import { roadPower } from '../model/road';
import type { TrainerModeCommand } from '../model/trainerModes';
import { DeviceTrainerModeService } from '../settings/deviceSettings';
import { DeviceTrainerModeConfigurationController } from './DeviceTrainerModeConfigurationController';
import { MinimumErgModeDetector } from './MinimumErgModeDetector';

const USUAL_CADENCE = 90;
const USUAL_SPEED = 32;

/** What one trainer must run now. A mode other than ERG is the rider's choice, and wins over the workout. Observable. */
export class DeviceActiveTrainerMode {
  constructor(
    private readonly user: DeviceTrainerModeConfigurationController,
    private readonly workoutPower: () => number | null,
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get ergPower(): number {
    return this.workoutPower() ?? this.user.device.defaultErgPower;
  }

  /** The command that has the wanted effect on this trainer. */
  get command(): TrainerModeCommand {
    const { trainerMode: mode, resistanceScale: scale, standardLevel: level, device } = this.user;
    if (mode === TrainerMode.Resistance) return { mode, scale };
    if (mode !== TrainerMode.Standard) return { mode: TrainerMode.Erg, targetWatts: this.ergPower };
    if (device.supportedTrainerModes.includes(mode)) return { mode, level };
    const targetWatts = Math.max(device.defaultErgPower, roadPower(paceOf(device), level));
    return { mode: TrainerMode.Erg, targetWatts };
  }
}

/**
 * In km/h. Some machines compute their speed from the power, and a target that followed that would run away. So the speed
 * counts only on those without a cadence, some of which always report one of 0.
 */
function paceOf(device: Device): number {
  const { cadence, speed } = device;
  if (cadence === null) return speed ?? USUAL_SPEED;
  const hasCounted = device.lastMeasured('cadence') > 0;
  return hasCounted || speed === null ? (cadence / USUAL_CADENCE) * USUAL_SPEED : speed;
}

interface Configurations {
  readonly user: DeviceTrainerModeConfigurationController;
  readonly actual: DeviceActiveTrainerMode;
}

/** What the workout asks of trainers, and each trainer's configurations, which outlive its connections. Observable. */
export class TrainerModeConfigurationSession {
  static readonly singleton = true;

  private workoutErgTarget: number | null = null;
  private isWorkoutInTestMode = false;
  private readonly trainers = new Map<string, Configurations>();

  constructor(
    private readonly saved = inject(DeviceTrainerModeService),
    private readonly detector = inject(MinimumErgModeDetector),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'TrainerModeConfigurationSession'),
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get isWorkoutInErgMode(): boolean {
    return this.workoutErgTarget !== null;
  }

  setWorkoutTrainerModeToErg(watts: number): void {
    this.setWorkoutMode(watts, false);
  }

  setWorkoutTrainerModeToTestMode(): void {
    this.setWorkoutMode(null, true);
  }

  clearWorkoutTrainerMode(): void {
    this.setWorkoutMode(null, false);
  }

  /** Null for a device that is not a trainer. */
  getUserConfiguration(device: Device): DeviceTrainerModeConfigurationController | null {
    return this.configurationsOf(device)?.user ?? null;
  }

  getActualConfiguration(device: Device): DeviceActiveTrainerMode | null {
    return this.configurationsOf(device)?.actual ?? null;
  }

  private setWorkoutMode(ergTarget: number | null, isTestMode: boolean): void {
    this.workoutErgTarget = ergTarget;
    this.isWorkoutInTestMode = isTestMode;
    if (ergTarget === null) this.detector.stopMonitoring();
    else this.detector.startMonitoring();
  }

  private configurationsOf(device: Device): Configurations | null {
    if (!device.isTrainer) return null;
    return this.trainers.get(device.id) ?? untracked(() => this.configure(device));
  }

  private configure(device: Device): Configurations {
    const { detector } = this;
    const user = new DeviceTrainerModeConfigurationController(device, () => this.isWorkoutInTestMode);
    const actual = new DeviceActiveTrainerMode(user, () => {
      const { workoutErgTarget: target } = this;
      if (target === null || !detector.isMinimumErgModeActive) return target;
      // A rider whose target is lower still would get a heavier load.
      return Math.min(target, detector.minimumErgModePower);
    });
    const configurations = { user, actual };
    this.trainers.set(device.id, configurations);
    this.keepStored(device.id, user);
    return configurations;
  }

  /** A member's row is read before anything is written for that member, so no default or other rider's choice replaces it. */
  private keepStored(deviceId: string, user: DeviceTrainerModeConfigurationController): void {
    const { saved } = this;
    const report = (failure: unknown) => this.logger.log(`The trainer mode of ${deviceId} was not kept:`, failure);
    let stopSaving = () => {};
    const restore = async (memberId: number) => {
      const row = await saved.find(deviceId);
      if (saved.memberId !== memberId) return;
      stopSaving();
      user.applySavedDatabaseSettings(row);
      stopSaving = reaction(
        // A mode that was chosen for test mode alone is not stored.
        () => [user.userSelectedTrainerMode, user.resistanceScale, user.standardLevel] as const,
        (choice) => void saved.set(deviceId, ...choice).catch(report),
        { equals: compareStructural, fireImmediately: true },
      );
    };
    reaction(
      () => saved.memberId,
      (memberId) => {
        stopSaving();
        if (memberId !== null) restore(memberId).catch(report);
      },
      { fireImmediately: true },
    );
  }
}
