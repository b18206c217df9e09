import { inject } from '@app/core/container/inject';
import { logFailureOf } from '@app/core/logging/failures';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { pick } from '@app/core/tools/collections';
import moment from 'moment';
import { ISyncServiceType } from '../sync/ISyncService';
import { RIDE_EDITS_FIELDS, type RideEdits, WorkoutRecordEndpoint } from './rideEndpoints';
import { toEntity } from './workoutRecordModel';
import { IWorkoutRecordServiceType } from './WorkoutRecordService';

const PATIENCE_WITH_DELETION = 2000;

/** Edits and deletes completed rides, one change at a time. Each operation resolves with whether it succeeded. */
export class WorkoutRecordDetailsService {
  static readonly singleton = true;
  private isPending = false;

  constructor(
    private readonly endpoint = inject(WorkoutRecordEndpoint),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly sync = inject.lazy(ISyncServiceType),
    private readonly logger = inject(ITaggedLoggerType, 'WorkoutRecordDetailsService'),
  ) {}

  /**
   * The ride changes on this device only after the web service has accepted the edits and worked out its stress. What
   * the rider has not changed goes back as the web service has it, since another device may have changed that.
   */
  updateWorkoutRecordDetails(id: string, changes: Partial<RideEdits>): Promise<boolean> {
    return this.change(async () => {
      const [ride, served] = await Promise.all([this.rides.get(id), this.endpoint.getLatest(id)]);
      if (!ride || !served) throw new Error(`The web service has no ride ${id}`);
      const edits = { ...pick({ ...ride.toJS(), ...toEntity(served) }, RIDE_EDITS_FIELDS), ...changes };
      const { Tss: tss, Updated } = await this.endpoint.edit(edits);
      // A copy that lacks seconds keeps its stamp, or no synchronisation would ever bring them.
      const isCurrent = !moment.utc(served.Updated).isAfter(ride.updated, 'second');
      const updated = isCurrent ? moment.utc(Updated) : ride.updated;
      await this.rides.updateWorkoutRecordProps(id, { ...edits, tss, updated });
      if (!isCurrent) logFailureOf(this.sync().refreshRide(id), 'The ride was not fetched again');
    });
  }

  /** The ride is deleted once it is marked: a later synchronisation sends the mark if this one cannot. */
  deleteWorkoutRecord(id: string): Promise<boolean> {
    return this.change(async () => {
      if (!(await this.rides.get(id))) throw new Error(`There is no ride ${id}`);
      await this.rides.updateWorkoutRecordProps(id, { isDeleted: true, isSynchronized: false });
      await this.sync()
        .resyncRide(id, PATIENCE_WITH_DELETION)
        .catch((failure: unknown) => this.logger.log('The deletion is still to be sent:', String(failure)));
    });
  }

  private async change(work: () => Promise<void>): Promise<boolean> {
    if (this.isPending) return false;
    this.isPending = true;
    try {
      await work();
      return true;
    } catch (failure) {
      this.logger.log('The ride was not changed:', String(failure));
      return false;
    } finally {
      this.isPending = false;
    }
  }
}
