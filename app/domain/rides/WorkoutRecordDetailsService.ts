import { inject } from '@app/core/container/inject';
import { AsyncStatus } from '@app/core/enumerations';
import { logFailureOf } from '@app/core/logging/failures';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { pick } from '@app/core/tools/collections';
import { delay } from '@app/core/tools/timing';
import { tStr } from '@app/core/translation/tStr';
import { LatestOfEach } from '@platform/scheduling/LatestOfEach';
import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { action, makeObservable, observable } from 'mobx';
import moment from 'moment';
import { ISyncServiceType } from '../sync/ISyncService';
import { ServiceData } from '../sync/ServiceData';
import { RIDE_EDITS_FIELDS, type RideEdits, Status, WorkoutRecordEndpoint } from './rideEndpoints';
import type { WorkoutRecord } from './WorkoutRecord';
import { toEntity } from './workoutRecordModel';
import { IWorkoutRecordServiceType } from './WorkoutRecordService';

const PATIENCE_WITH_DELETION = 2000;
/** A ride that has just ended may not have reached the web service yet. */
const ATTEMPTS = 4;
const PAUSE = 5000;

/** Another device has deleted the ride. The message is for the rider. */
class RideIsGone extends Error {}

/**
 * Edits and deletes completed rides. Each operation resolves with whether it succeeded. Only an edit of a ride that
 * another device has deleted rejects, with a message for the rider. A later operation ends the attempts of an earlier one
 * for the same ride, which would otherwise undo it.
 */
export class WorkoutRecordDetailsService {
  static readonly singleton = true;
  /** How the latest change goes. One that has succeeded leaves `None`. Observable, as is the message. */
  status = AsyncStatus.None;
  /** Why the latest change failed. */
  errorMessage = '';
  private readonly changes = new LatestOfEach();
  private readonly latest = new LatestOnly();

  constructor(
    private readonly endpoint = inject(WorkoutRecordEndpoint),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly serviceData = inject(ServiceData),
    private readonly sync = inject.lazy(ISyncServiceType),
    private readonly bus = inject(MessageBus),
    private readonly logger = inject(ITaggedLoggerType, 'WorkoutRecordDetailsService'),
  ) {
    makeObservable(this, { status: observable, errorMessage: observable, setStatus: action });
  }

  setStatus(status: AsyncStatus, errorMessage = ''): void {
    this.status = status;
    this.errorMessage = errorMessage;
  }

  reset(): void {
    this.setStatus(AsyncStatus.None);
  }

  updateWorkoutRecordDetails(id: string, changes: Partial<RideEdits>): Promise<boolean> {
    return this.change(id, async (signal) => {
      for (let attempt = 1; attempt < ATTEMPTS; attempt++) {
        if (await this.succeeds(() => this.sendEdits(id, changes, signal))) return;
        await delay(PAUSE);
        signal.throwIfAborted();
      }
      await this.sendEdits(id, changes, signal);
    });
  }

  /** Ends the attempts to save an edit that the rider has discarded. */
  giveUpEdit(id: string): void {
    this.changes.begin(id);
  }

  /** The ride is deleted once it is marked: a later synchronisation sends the mark if this one cannot. */
  deleteWorkoutRecord(id: string): Promise<boolean> {
    return this.change(id, async () => {
      if (!(await this.rides.get(id))) throw new Error(`There is no ride ${id}`);
      await this.rides.updateWorkoutRecordProps(id, { isDeleted: true, isSynchronized: false });
      await this.sync()
        .resyncRide(id, PATIENCE_WITH_DELETION)
        .catch((failure: unknown) => this.logger.log('The deletion is still to be sent:', String(failure)));
    });
  }

  /**
   * The ride changes on this device only after the web service has accepted the edits and worked out its stress. What
   * the rider has not changed goes back as the web service has it, since another device may have changed that.
   */
  private async sendEdits(id: string, changes: Partial<RideEdits>, signal: AbortSignal): Promise<void> {
    const [ride, served] = await Promise.all([this.rides.get(id), this.endpoint.getLatest(id, signal)]);
    if (ride && (await this.serviceData.owes(ride.memberId, 'WorkoutRecord'))) {
      await this.sync().resyncRide(id);
      throw new Error('The web service has lost data, which goes back before it is changed');
    }
    if (!ride || (!served && (await this.isDeletedElsewhere(ride, signal)))) {
      throw new RideIsGone(tStr('Workout Deleted from Calendar'));
    }
    if (!served) throw new Error(`The web service has no ride ${id}`);
    const edits = { ...pick({ ...ride.toJS(), ...toEntity(served) }, RIDE_EDITS_FIELDS), ...changes };
    const { Tss: tss, Updated } = await this.endpoint.edit(edits, signal);
    signal.throwIfAborted();
    // A copy that lacks seconds keeps its stamp, or no synchronisation would ever bring them.
    const isCurrent = !moment.utc(served.Updated).isAfter(ride.updated, 'second');
    const updated = isCurrent ? moment.utc(Updated) : ride.updated;
    await this.rides.updateWorkoutRecordProps(id, { ...edits, tss, updated });
    if (!isCurrent) logFailureOf(this.sync().refreshRide(id), 'The ride was not fetched again');
  }

  /** A copy with changes that are yet to be sent may bring the ride back. */
  private async isDeletedElsewhere({ id, isSynchronized }: WorkoutRecord, signal: AbortSignal): Promise<boolean> {
    if (!isSynchronized || (await this.endpoint.status(id, signal))?.status !== Status.Deleted) return false;
    void this.bus.publish({ type: MessageTypes.SyncExecuteFull });
    return true;
  }

  private change(id: string, work: (signal: AbortSignal) => Promise<void>): Promise<boolean> {
    const signal = this.changes.begin(id);
    const isLatest = this.latest.begin();
    this.setStatus(AsyncStatus.Pending);
    return this.succeeds(async () => {
      try {
        await work(signal);
        if (isLatest()) this.reset();
      } catch (failure) {
        if (isLatest() && signal.aborted) this.reset();
        else if (isLatest()) this.setStatus(AsyncStatus.Error, (failure as Error).message);
        throw failure;
      }
    });
  }

  private async succeeds(work: () => Promise<void>): Promise<boolean> {
    try {
      await work();
      return true;
    } catch (failure) {
      this.logger.log('The ride was not changed:', String(failure));
      if (failure instanceof RideIsGone) throw failure;
      return false;
    }
  }
}
