import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { pick } from '@app/core/tools/collections';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { EDITABLE_FIELDS, type RideEdits } from './rideEndpoints';
import { toEntity, type WorkoutRecordModel } from './workoutRecordModel';

/**
 * Remembers which fields of a ride the rider has changed on this device since it was last sent. The others belong to the
 * web service, where another device may have changed them.
 */
export class UnsentRideEdits {
  static readonly singleton = true;

  constructor(private readonly settings = inject(GlobalSettingRepository)) {}

  static keyOf(rideId: string): string {
    return `${GlobalSettingKeys.UnsentRideEdits}-${rideId}`;
  }

  async add(rideId: string, changes: object): Promise<void> {
    const fields = EDITABLE_FIELDS.filter((field) => field in changes);
    if (fields.length === 0) return;
    const value = [...new Set([...(await this.fieldsOf(rideId)), ...fields])].join();
    await this.settings.save({ id: UnsentRideEdits.keyOf(rideId), value, updated: utcNow() });
  }

  /** The fields that the ride takes over from the web service's copy before it is sent. */
  async fieldsOfOthers(served: WorkoutRecordModel): Promise<Partial<RideEdits>> {
    const own = await this.fieldsOf(served.Id);
    return pick(
      toEntity(served),
      EDITABLE_FIELDS.filter((field) => !own.includes(field)),
    );
  }

  private async fieldsOf(rideId: string): Promise<readonly string[]> {
    return (await this.settings.find(UnsentRideEdits.keyOf(rideId)))?.value.split(',') ?? [];
  }
}
