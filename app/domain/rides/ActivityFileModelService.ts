import { inject } from '@app/core/container/inject';
import { TimerCache } from '@app/core/tools/TimerCache';
import type { Activity } from '@app/data/entities/Activity';
import {
  type ActivityFileModel,
  type ActivityFileRecord,
  toActivityFileModel,
} from '@app/formats/activity-file/ActivityFileModel';
import { ActivityDataService } from './ActivityDataService';
import { ActivityEndpoint } from './rideEndpoints';

const IDLE_TIME = 120_000;

/** Gives the recording of an activity: that of a run from its ride file, any other from the web service. */
export class ActivityFileModelService {
  static readonly singleton = true;
  private readonly rideFiles = new TimerCache(IDLE_TIME, (id: string) => this.files.readData(id));
  private readonly fetched = new TimerCache(IDLE_TIME, (id: string) => this.download(id));

  constructor(
    private readonly files = inject(ActivityDataService),
    private readonly endpoint = inject(ActivityEndpoint),
  ) {}

  /** A fetched model stays with its activity, which then opens without a network. */
  async getModel(activity: Activity): Promise<ActivityFileModel> {
    if (!activity.isOtherActivity) return this.rideFiles.get(activity.id);
    const model = activity.fileModel ?? (await this.fetched.get(activity.id));
    if (!activity.fileModel) activity.setFileModel(model);
    return model;
  }

  private async download(id: string): Promise<ActivityFileModel> {
    const { data } = await this.endpoint.details<ActivityFileRecord | null>(id);
    if (!data) throw new Error(`Error retrieving details for activity with guid: ${id}`);
    return toActivityFileModel(data);
  }
}
