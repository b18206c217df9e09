import { inject } from '@app/core/container/inject';
import { type DateTime, durationOf, utcNow } from '@app/core/dates/DateTime';
import { ActivityType, ClientSupportLevel, StressEstimateType } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { RideImageService } from '@app/domain/pictures/RideImageService';
import { populateStats } from '@app/domain/rides/RideFileRewriter';
import { MisdatedRides } from '@app/domain/scheduling/MisdatedRides';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import type { CyclingData } from '@app/formats/ride-file/CyclingData';
import type { RideInitResult } from '../rideArguments';

/** The member setting that holds the rider's answer to the motivation question until the figures of the ride are saved. */
export const motivationSettingKey = (rideId: string) => `Motivation-${rideId}` as const;

export interface RideStart {
  readonly dateTime: DateTime;
  /** Of the clock, at that moment. */
  readonly correction: number;
}

/** Stores the records of the rides that are recorded on this device. */
export class RideRecords {
  static readonly singleton = true;

  constructor(
    private readonly repository = inject(WorkoutRecordRepository),
    private readonly pictures = inject(RideImageService),
    private readonly misdated = inject(MisdatedRides),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly systemInfo = inject(SystemInfoProvider),
    private readonly logger = inject(ITaggedLoggerType, 'RidePersistence'),
  ) {}

  /** A new record is not stable: if the application ends before the ride does, the next start repairs it. */
  async findOrCreate(ride: RideInitResult, memberId: number, { dateTime, correction }: RideStart) {
    const stored = await this.repository.find(ride.guid);
    if (stored) return stored;
    const activityId = ride.plannedActivityIdToAssociate ?? null;
    await this.misdated.remember(ride.guid, memberId, { correction, activityId });
    const { appVersion, osName, osVersion } = this.systemInfo;
    const record: DbWorkoutRecord = {
      ...NOTHING_RIDDEN,
      id: ride.guid,
      memberId,
      dateTime,
      updated: utcNow(),
      duration: durationOf(0),
      workoutId: ride.course.workoutId,
      groupWorkoutSessionId: ride.groupSessionInfo?.id ?? null,
      ftp: ride.course.basedOnFtp,
      originalFtp: ride.course.basedOnFtp,
      appVersion,
      os: `${osName} ${osVersion}`,
    };
    await this.save(record);
    const { id, workoutId, groupWorkoutSessionId, ftp, originalFtp } = record;
    this.logger.logWithoutIndexing(
      `Created WorkoutRecord. id: ${id}, workoutId: ${workoutId}, groupWorkoutSessionId: ${groupWorkoutSessionId}, ftp: ${ftp}, originalFtp: ${originalFtp}`,
    );
    return record;
  }

  /** Updates the stored record with the figures of the ride and with the given changes. */
  async saveFigures(
    id: string,
    data: CyclingData,
    supportLevel: ClientSupportLevel,
    changes: Partial<DbWorkoutRecord> = {},
  ): Promise<DbWorkoutRecord> {
    const stored = await this.repository.find(id);
    if (!stored) throw new Error(`WorkoutRecord does not exist ${id}`);
    populateStats(stored, data, supportLevel);
    const hasPowerData = data.workoutData.some(({ power }) => power !== null);
    const motivation = await this.motivationFor(id);
    const record = {
      ...stored,
      ...(motivation !== null && { motivation }),
      hasPowerData,
      imagesLastGenerated: null,
      updated: utcNow(),
      ...changes,
    };
    await this.save(record);
    if (motivation !== null) {
      await this.settings
        .deleteByIdBatch([motivationSettingKey(id)])
        .catch((error: unknown) => this.logger.log(`The motivation of ride ${id} was not removed:`, error));
    }
    return record;
  }

  /** Never rejects: pictures that are missing are drawn after the next synchronisation. */
  async drawPictures({ id, ftp }: DbWorkoutRecord, data: CyclingData): Promise<void> {
    try {
      await this.pictures.generateChartImages(id, ftp, data);
      await this.repository.update({ id, imagesLastGenerated: utcNow() }, undefined, true);
    } catch (error) {
      this.logger.log(`The pictures of ride ${id} were not drawn:`, error);
    }
  }

  markForDeletion(id: string): Promise<void> {
    return this.repository.markForDeletion(id);
  }

  /** Ends the use of a ride that was resumed, and leaves it as it is. */
  release(id: string): Promise<void> {
    return this.repository.markNotInUse(id);
  }

  /** Null if the rider has not answered, or if the answer is in the record already. */
  private async motivationFor(id: string): Promise<number | null> {
    // A ride that broke off is finished before the sign-in loads them.
    await this.settings.load();
    return this.settings.value(motivationSettingKey(id));
  }

  private async save(record: DbWorkoutRecord): Promise<void> {
    if (!(await this.repository.save(record))) throw new Error(`Failed to save WorkoutRecord ${record.id}`);
  }
}

const NOTHING_RIDDEN = {
  activityType: ActivityType.Cycling,
  clientSupportLevel: ClientSupportLevel.Default,
  stressEstimateType: StressEstimateType.Tss,
  useInTssScore: true,
  excludeFromKestrel: false,
  excludeFromProgressionHistory: false,
  excludeFromPRs: false,
  hasPathCoordinates: false,
  hasPowerData: false,
  isDeleted: false,
  isManualMatch: false,
  isOutside: false,
  isStable: false,
  isSynchronized: false,
  activeDuration: null,
  averagePower: null,
  distance: null,
  imagesLastGenerated: null,
  kj: null,
  motivation: null,
  normalizedPower: null,
  notes: null,
  outsideElevationGain: null,
  outsideSource: null,
  outsideSpeedAvg: null,
  outsideSpeedMax: null,
  outsideWorkoutName: null,
  postRideFtp: null,
  powerSource: null,
  recommendedFtp: null,
  stressEstimateValue: null,
  tss: null,
} satisfies Partial<DbWorkoutRecord>;
