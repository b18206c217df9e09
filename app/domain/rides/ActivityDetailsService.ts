import { inject } from '@app/core/container/inject';
import { ActivityType, AsyncStatus, type StressEstimateType } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { DbContext } from '@app/data/context/DbContext';
import type { Activity } from '@app/data/entities/Activity';
import { LatestOfEach } from '@platform/scheduling/LatestOfEach';
import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { action, makeObservable, observable } from 'mobx';
import { withoutAbsent } from '../entities/modelFields';
import { RideMatchingService } from '../scheduling/RideMatchingService';
import { ActivityEndpoint } from './rideEndpoints';

/** What is left out stays as it is. */
export interface ActivityEdits {
  readonly name?: string;
  readonly notes?: string;
  readonly stressEstimateType?: StressEstimateType;
  /** The level from 1 to 10 if the rider chose one, else the TSS. */
  readonly stressEstimateValue?: number | null;
  /** The rider's FTP at the time of a ride. */
  readonly ftp?: number;
  readonly useInTssScore?: boolean;
  readonly excludeFromPersonalRecords?: boolean;
}

/**
 * Edits and deletes completed activities other than rides. The rows change only after the web service has agreed. Each
 * operation resolves with whether it succeeded. A later one ends an earlier one for the same activity.
 */
export class ActivityDetailsService {
  static readonly singleton = true;
  /** How the latest change goes, or how it went. Observable. */
  status = AsyncStatus.None;
  private readonly changes = new LatestOfEach();
  private readonly latest = new LatestOnly();

  constructor(
    private readonly endpoint = inject(ActivityEndpoint),
    private readonly db = inject(DbContext),
    private readonly matching = inject(RideMatchingService),
    private readonly bus = inject(MessageBus),
    private readonly logger = inject(ITaggedLoggerType, 'ActivityDetailsService'),
  ) {
    makeObservable(this, { status: observable, setStatus: action });
  }

  setStatus(status: AsyncStatus): void {
    this.status = status;
  }

  reset(): void {
    this.setStatus(AsyncStatus.None);
  }

  updateActivityDetails({ id, type, isOtherActivity }: Activity, edits: ActivityEdits): Promise<boolean> {
    const { name, notes, ...details } = edits;
    return this.change(id, 'Activity update error:', async (signal) => {
      await this.endpoint.post(id, edits, signal);
      signal.throwIfAborted();
      const row = { id, ...withoutAbsent({ externalName: name, notes }) };
      if (!(await this.db.activities.update(row, undefined, true))) return false;
      if (Object.keys(details).length === 0) return true;
      if (type === ActivityType.Cycling) {
        const { excludeFromPersonalRecords: excludeFromPRs, ...rest } = details;
        return this.db.cyclingActivities.update({ id, ...withoutAbsent({ ...rest, excludeFromPRs }) }, undefined, true);
      }
      const { ftp: _, ...running } = details;
      if (!isOtherActivity) return this.db.runningActivities.update({ id, ...running }, undefined, true);
      // The stress of another sport is a metric, which only the web service writes.
      void this.bus.publish({ type: MessageTypes.SyncExecuteFull });
      return true;
    });
  }

  deleteActivity(id: string): Promise<boolean> {
    return this.change(id, 'Activity delete error:', async (signal) => {
      if (!(await this.endpoint.delete(id, signal))) throw new Error('The web service did not confirm it');
      await Promise.all([this.db.activities.deleteById(id), this.db.runningActivities.deleteById(id)]);
      // The planned activity is hidden while it is matched. The next synchronisation frees it too, so nothing waits.
      this.matching
        .removeRideAssociationByRideId(id)
        .catch((failure: unknown) => this.logger.log('The plan is still matched:', String(failure)));
      return true;
    });
  }

  private async change(
    id: string,
    complaint: string,
    work: (signal: AbortSignal) => Promise<boolean>,
  ): Promise<boolean> {
    const isLatest = this.latest.begin();
    this.setStatus(AsyncStatus.Pending);
    const isDone = await work(this.changes.begin(id)).catch((failure: unknown) => {
      this.logger.log(complaint, String(failure));
      return false;
    });
    if (isLatest()) this.setStatus(isDone ? AsyncStatus.Success : AsyncStatus.Error);
    return isDone;
  }
}
