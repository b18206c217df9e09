/*
 * Draws a stored ride's pictures, starts a new log file, announces that the ride is processed and
 * asks for its upload. RidePersistence calls run from its write queue once the figures are saved,
 * and runAgainForNewFtp when the rider accepts an FTP after completion. Only the pictures are
 * awaited; the upload goes on by itself, and its failure ends in the log.
 */
import { inject } from '@app/core/container/inject';
import { LoggingToMessageBus } from '@app/core/logging/LoggingToMessageBus';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { DaylampService } from '@app/domain/day-colors/DaylampService';
import { WorkoutRecordStatusService } from '@app/domain/plans/adaptation/WorkoutRecordStatusService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import type { CyclingData } from '@app/formats/ride-file/CyclingData';
import type { MemberSnapshot } from '../rideArguments';
import { RideRecords } from './RideRecords';

/** The steps after a completed ride has been stored. Each failure is logged, and the ride stays saved. */
export class PostRideSteps {
  static readonly singleton = true;

  /**
   * The logger shares its tag with RidePersistence, so the messages of both stand together in the
   * log.
   */
  constructor(
    private readonly records = inject(RideRecords),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly syncService = inject(ISyncServiceType),
    private readonly rideStatus = inject(WorkoutRecordStatusService),
    private readonly daylamp = inject(DaylampService),
    private readonly logFiles = inject(LoggingToMessageBus),
    private readonly messageBus = inject(MessageBus),
    private readonly logger = inject(ITaggedLoggerType, 'RidePersistence'),
  ) {}

  async run(record: DbWorkoutRecord, data: CyclingData, member: MemberSnapshot, isFtpAccepted: boolean): Promise<void> {
    const { id } = record;
    await this.records.drawPictures(record, data);
    this.logger.logWithoutIndexing(`Uploading log because WorkoutRecord ${id} was completed.`);
    // The message before this call belongs to the old log, and the two after it tell the new one
    // which ride and member it starts with.
    this.logFiles.startNewLogFile(member.id);
    this.logger.logWithoutIndexing(`Started new log because WorkoutRecord ${id} was completed.`);
    this.logger.logWithoutIndexing(`Member is "${member.username}".`);
    // Sent before the upload is asked for, so a listener may not take it to mean that the web
    // service has the ride.
    void this.messageBus.publish({ type: MessageTypes.WorkoutRecordProcessingComplete, workoutRecordId: id });

    if (this.settings.value(MemberSettingKey.isDlEnabled)) {
      // The ride changes the colours of the days after it, once the web service has processed it.
      void this.rideStatus.getWorkoutRecordStatus(id, true).then(() => this.daylamp.refreshInBackground());
    }
    this.requestPostRideSync(id, isFtpAccepted).catch(this.complain('Post-ride sync failed'));
  }

  /** The ride may have been uploaded with the old FTP. It is sent again, so that other devices get the new one. */
  async runAgainForNewFtp(record: DbWorkoutRecord, data: CyclingData): Promise<void> {
    // The data has been rewritten for the accepted FTP, so the pictures are drawn again from it.
    await this.records.drawPictures(record, data);
    this.requestPostRideSync(record.id, true).catch(this.complain('Post-ride sync failed'));
  }

  private async requestPostRideSync(rideId: string, isFtpAccepted: boolean): Promise<void> {
    // A false result becomes an error, so that a postponed upload reaches the same handler as a
    // failed one.
    if (!(await this.syncService.syncPostRide(rideId, isFtpAccepted)))
      throw new Error('The upload waits for the next synchronisation.');
  }

  private complain(message: string) {
    return (error: unknown) => this.logger.log(message, error);
  }
}
