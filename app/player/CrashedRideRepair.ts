import { inject } from '@app/core/container/inject';
import { presentTime } from '@app/core/dates/clock';
import { ClientSupportLevel } from '@app/core/enumerations';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { MemberService } from '@app/domain/member/MemberService';
import { RideFileRewriter } from '@app/domain/rides/RideFileRewriter';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import type { CyclingData } from '@app/formats/ride-file/CyclingData';
import { EarlierPart } from './recording/EarlierPart';
import { RideRecords } from './recording/RideRecords';
import { RideInitialiser } from './RideInitialiser';

/** In milliseconds, with the minute that has begun. */
const HOUR = 61 * 60_000;

/** Finishes a ride during which the application ended. If the ride is recent, the rider is offered to resume it. */
export class CrashedRideRepair {
  static readonly singleton = true;

  constructor(
    private readonly workouts = inject(IWorkoutServiceType),
    private readonly initialiser = inject(RideInitialiser),
    private readonly rewriter = inject(RideFileRewriter),
    private readonly records = inject(RideRecords),
    private readonly members = inject(MemberService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly earlierPart = inject(EarlierPart),
  ) {}

  /** Resolves with false, and leaves the ride for a later start, when this device lacks its workout. */
  async repair(record: DbWorkoutRecord): Promise<boolean> {
    const workout = record.workoutId ? await this.workouts.get(record.workoutId) : null;
    if (!workout) return false;
    const { course } = await this.initialiser.readRide(record, workout);
    const data = await this.rewriter.rewriteRideFile(record.id, course, record.ftp);
    if (!course.isRampTest && record.memberId === this.members.memberId && wasRiddenInLastHour(record, data)) {
      await this.settings.addOrUpdate(MemberSettingKey.CrashedRideId, record.id);
      await this.earlierPart.onBrokenOff(record);
    } else {
      // Nobody is asked about the ride, so it counts as accepted. The settings may not be loaded yet, and are not read.
      await this.settings.addOrUpdate(MemberSettingKey.UnsavedRideId, null);
    }
    const supportLevel = course.isRampTest ? ClientSupportLevel.RampTest : ClientSupportLevel.Default;
    await this.records.drawPictures(await this.records.saveFigures(record.id, data, supportLevel), data);
    return true;
  }
}

/**
 * The time stamp of the record may be that of the start. The last recorded second tells when the ride broke off. It lies
 * in the future if the clock was ahead then, and nobody knows how long ago that was.
 */
function wasRiddenInLastHour({ updated }: DbWorkoutRecord, { workoutData }: CyclingData): boolean {
  const lastSignOfLife = Math.max(updated.valueOf(), workoutData.at(-1)?.time?.getTime() || 0);
  return Math.abs(presentTime() - lastSignOfLife) < HOUR;
}
