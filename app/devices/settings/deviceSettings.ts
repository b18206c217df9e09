// What the signed-in member has stored for each device.

import { inject } from '@app/core/container/inject';
import type { DateTime, Duration } from '@app/core/dates/DateTime';
import { type AutoZeroStatus, type StandardLevel, TrainerMode, WattlinkMode } from '@app/core/enumerations';
import { DbContext } from '@app/data/context/DbContext';
import { MemberService } from '@app/domain/member/MemberService';

/**
 * Base of the services that keep rows per device. It offers two ways to deal with a missing
 * sign-in: isEnabled lets a caller skip its work, and requireMemberId makes it fail.
 */
abstract class DeviceSettingService {
  static readonly singleton = true;

  constructor(
    protected readonly context = inject(DbContext),
    private readonly members = inject(MemberService),
  ) {}

  /** Null while nobody is signed in. Observable. */
  get memberId(): number | null {
    return this.members.member?.id ?? null;
  }

  get isEnabled(): boolean {
    return this.memberId !== null;
  }

  /**
   * Throws instead of returning null, so that a caller cannot go on to store a row without an
   * owner.
   */
  protected requireMemberId(): number {
    if (this.memberId === null) throw new Error('Member must be set before accessing DB');
    return this.memberId;
  }
}

export interface Calibration {
  readonly deviceId: string;
  readonly autoZeroStatus: AutoZeroStatus;
  readonly offset: number | null;
  readonly temperature: number | null;
  readonly duration: Duration | null;
  readonly created: DateTime;
}

export class DeviceCalibrationService extends DeviceSettingService {
  async getLastCalibration(deviceId: string): Promise<Calibration | null> {
    // This only demands that somebody is signed in. The query filters by device and not by member,
    // so the newest calibration may come from another rider. Without any row the result is null.
    this.requireMemberId();
    return this.context.deviceCalibrations
      .where((row) => row.deviceId.equals(deviceId))
      .orderBy((row) => [row.created, 'DESC'])
      .firstOrDefaultAsync();
  }

  async save(calibration: Calibration): Promise<void> {
    // The memberId comes after the spread and thus overrides one that the calibration object might
    // carry.
    await this.context.deviceCalibrations.save({ ...calibration, memberId: this.requireMemberId() });
  }
}

export interface WattlinkSetting {
  readonly id: number;
  readonly mode: WattlinkMode;
  readonly manualOffset: number | null;
  readonly autoV2Responsiveness: number;
}

export class DeviceWattlinkService extends DeviceSettingService {
  /** A device without a row gets one with the defaults. */
  get(deviceId: string): Promise<WattlinkSetting> {
    return this.context.deviceWattlink.findOrCreate({ deviceId });
  }

  /** Stores only the value that belongs to the mode, so that the values of the other modes survive. */
  async set(deviceId: string, mode: WattlinkMode, manualOffset: number, autoV2Responsiveness: number): Promise<void> {
    // Without a member the change is dropped silently, unlike a calibration, whose save throws.
    if (!this.isEnabled) return;
    // The update needs the id of an existing row, so the row is created here if it is missing.
    const { id } = await this.get(deviceId);
    // Spreading false adds no property. Manual with 30 and then AutoV2 with 0.7 leaves the offset
    // at 30, since the second update does not name it.
    await this.context.deviceWattlink.update({
      id,
      mode,
      ...(mode === WattlinkMode.Manual && { manualOffset }),
      ...(mode === WattlinkMode.AutoV2 && { autoV2Responsiveness }),
    });
  }
}

export interface SavedTrainerMode {
  readonly trainerMode: TrainerMode | null;
  readonly resistanceScale: number | null;
  readonly standardLevel: StandardLevel | null;
}

export class DeviceTrainerModeService extends DeviceSettingService {
  /**
   * Gives null for a device without a row, whereas the wattlink service creates one on reading.
   */
  find(deviceId: string): Promise<SavedTrainerMode | null> {
    return this.context.deviceTrainerModes.firstOrDefaultAsync((row) => row.deviceId.equals(deviceId));
  }

  /** Stores only the value that belongs to the mode, so that the values of the other modes survive. */
  async set(
    deviceId: string,
    trainerMode: TrainerMode,
    resistanceScale: number,
    standardLevel: StandardLevel,
  ): Promise<void> {
    // The check comes before the first database call, so a refused mode leaves no empty row
    // behind.
    if (trainerMode === TrainerMode.Ftp || trainerMode === TrainerMode.Sim) {
      throw new Error(`Tried to set unsupported trainer mode ${trainerMode}.`);
    }
    const { id } = await this.context.deviceTrainerModes.findOrCreate({ deviceId });
    // After Resistance with 0.46, storing Standard with 7 changes the mode and the level and
    // leaves 0.46 in place. Other accepted modes store the mode alone.
    await this.context.deviceTrainerModes.update({
      id,
      trainerMode,
      ...(trainerMode === TrainerMode.Resistance && { resistanceScale }),
      ...(trainerMode === TrainerMode.Standard && { standardLevel }),
    });
  }
}
