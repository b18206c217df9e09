import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import moment from 'moment';
import { type RideEdits, WorkoutRecordEndpoint } from './rideEndpoints';
import { IWorkoutRecordServiceType } from './WorkoutRecordService';

/** Edits and deletes completed rides, one change at a time. Each operation resolves with whether it succeeded. */
export class WorkoutRecordDetailsService {
  static readonly singleton = true;
  private isPending = false;

  constructor(
    private readonly endpoint = inject(WorkoutRecordEndpoint),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly logger = inject(ITaggedLoggerType, 'WorkoutRecordDetailsService'),
  ) {}

  /** The ride changes on this device only after the web service has accepted the edits and worked out its stress. */
  updateWorkoutRecordDetails(edits: RideEdits): Promise<boolean> {
    return this.change(async () => {
      const { Tss: tss, Updated } = await this.endpoint.edit(edits);
      await this.rides.updateWorkoutRecordProps(edits.id, { ...edits, tss, updated: moment.utc(Updated) });
    });
  }

  /** Marks the ride, and the synchronisation carries the mark to the web service. */
  deleteWorkoutRecord(id: string): Promise<boolean> {
    return this.change(async () => {
      if (!(await this.rides.get(id))) throw new Error(`There is no ride ${id}`);
      await this.rides.updateWorkoutRecordProps(id, { isDeleted: true }, true);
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
