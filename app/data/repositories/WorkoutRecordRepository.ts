/*
 * Changes the state of recorded rides by id, with `change` as the common path into the inherited
 * `update`, which also announces the write. Only `updateFtp` turns a row that was not changed into
 * an error; the mark methods ignore the result.
 */
import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { EntityChangeManager } from '../changes/EntityChangeManager';
import { type IDbConnection, IDbConnectionType } from '../connection/IDbConnection';
import { type DbWorkoutRecord, workoutRecordTable } from '../tables/activityTables';
import { AsyncRepository } from './AsyncRepository';

export class WorkoutRecordRepository extends AsyncRepository<DbWorkoutRecord> {
  constructor(
    connection: IDbConnection = inject(IDbConnectionType),
    entityChangeManager: EntityChangeManager = inject(EntityChangeManager),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'WorkoutRecordRepository'),
  ) {
    super(workoutRecordTable, connection, entityChangeManager);
  }

  /** Rides that are being ridden, or that a crash has left behind. */
  unstableRidesForAllMembers(): Promise<DbWorkoutRecord[]> {
    return this.all({ filter: { isStable: false } });
  }

  async updateFtp(id: string, ftp: number): Promise<void> {
    const change = JSON.stringify({ rideGuid: id, newFtp: ftp });
    this.logger.logWithoutIndexing(`Updating WorkoutRecord FTP. ${change}`);
    // An FTP of 0 or less is only logged, and is written all the same.
    if (ftp <= 0) this.logger.logWithIndexing(`updateFtp FTP appears invalid. ${change}`);
    if (!(await this.change(id, { ftp }))) throw new Error(`Failed to update WorkoutRecord FTP. ${change}`);
    this.logger.logWithoutIndexing(`Updated WorkoutRecord FTP. ${change}`);
  }

  /**
   * The row stays in the table, flagged as deleted and as not yet synchronized.
   */
  async markForDeletion(id: string): Promise<void> {
    this.logger.logWithoutIndexing(`Marking WorkoutRecord for deletion. ${id}`);
    await this.change(id, { isDeleted: true, isSynchronized: false });
  }

  async markInUse(id: string): Promise<void> {
    await this.change(id, { isStable: false, isSynchronized: false });
  }

  /**
   * Leaves `isSynchronized` as it is, unlike `markInUse`, which clears it.
   */
  async markNotInUse(id: string): Promise<void> {
    await this.change(id, { isStable: true });
  }

  /** Triggers that mirror the ride may be counted too. */
  override wasMutationSuccessful(rowsAffected: number): boolean {
    // One ride changed plus one row written by a trigger may give 2. The inherited test for
    // exactly 1 would call that a failure, and `updateFtp` would throw.
    return rowsAffected >= 1;
  }

  /**
   * Stamps `updated` with the current time at every change.
   */
  private change(id: string, values: Partial<DbWorkoutRecord>): Promise<boolean> {
    return this.update({ id, ...values, updated: utcNow() });
  }
}
