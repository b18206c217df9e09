import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { action, makeObservable, observableRef, runInAction, when } from 'mobx';
import { Status, WorkoutRecordEndpoint } from '../../rides/rideEndpoints';
import { IWorkoutRecordServiceType } from '../../rides/WorkoutRecordService';
import { emptyAtSignOut } from '../../session/MemberCache';

const ONE_SECOND_POLL = 1000;
const ONE_MINUTE_POLL = 60_000;
const MOST_ATTEMPTS = 100;

export interface WorkoutRecordStatus {
  /** Empty when there is no ride to wait for. */
  readonly id: string;
  readonly settled: boolean;
}

/** Tells when the web service has finished processing a ride. */
export class WorkoutRecordStatusService {
  static readonly singleton = true;

  /** All polls share this flag, so the first one that ends also ends the others. */
  isPolling = false;

  constructor(
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly endpoint = inject(WorkoutRecordEndpoint),
    private readonly logger = inject(TaggedLogger, 'WorkoutRecordService'),
    bus = inject(MessageBus),
  ) {
    makeObservable(this, { isPolling: observableRef, cancelPolling: action });
    bus.subscribe(MessageTypes.SyncCancel, () => this.cancelPolling());
    emptyAtSignOut({ unloadService: () => this.cancelPolling() });
  }

  /** A ride that ended an hour ago counts as settled without a request. */
  async getLatestWorkoutRecordStatus(signal?: AbortSignal): Promise<WorkoutRecordStatus> {
    const ride = await this.rides.getLatestWorkoutRecord();
    const isRecent = ride && utcNow().diff(ride.dateTime.clone().add(ride.duration), 'hours') < 1;
    return isRecent ? this.getWorkoutRecordStatus(ride.id, false, signal) : { id: '', settled: true };
  }

  /** Asks at doubling intervals. With `retry` it goes on when the web service does not know the ride yet. */
  async getWorkoutRecordStatus(id: string, retry: boolean, signal?: AbortSignal): Promise<WorkoutRecordStatus> {
    runInAction(() => (this.isPolling = true));
    const cancel = () => this.cancelPolling();
    signal?.addEventListener('abort', cancel);
    try {
      let interval = ONE_SECOND_POLL;
      for (let attempt = 1; attempt <= MOST_ATTEMPTS && (await this.outlasts(interval)); attempt++) {
        this.logger.log(`Checking for Workout Record status, attempt ${attempt}`);
        const status = await this.checkWorkoutRecordStatus(id, signal);
        if (status?.settled) return status;
        if (status) interval = Math.min(2 * interval, ONE_MINUTE_POLL);
        else if (!retry) break;
      }
      return { id: '', settled: false };
    } finally {
      signal?.removeEventListener('abort', cancel);
      this.cancelPolling();
    }
  }

  cancelPolling(): void {
    this.isPolling = false;
  }

  /** Null when there is no answer. */
  private async checkWorkoutRecordStatus(id: string, signal?: AbortSignal): Promise<WorkoutRecordStatus | null> {
    const answer = await this.endpoint.status(id, signal);
    if (!answer) return null;
    if (answer.status === Status.Deleted) return { id: '', settled: true };
    return { id, settled: answer.status === Status.Settled };
  }

  /** Waits for the interval, and resolves with false as soon as the poll is cancelled. */
  private outlasts(timeout: number): Promise<boolean> {
    return when(() => !this.isPolling, { timeout }).then(
      () => false,
      () => true,
    );
  }
}
