/*
 * Turns a submitted ride form into at most two requests: one for the ride's own details and one
 * for the race priority, which belongs to the matched planned activity. Both run at the same time
 * and report failure as false, which submit turns into a single error for the form. Since one can
 * succeed while the other fails, a later attempt has to compare with all earlier values and not
 * just the latest.
 */
import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { inject } from '@app/core/container/inject';
import type { RacePriority } from '@app/core/enumerations';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { changedFields } from '@app/domain/entities/changedFields';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { WorkoutRecordDetailsService } from '@app/domain/rides/WorkoutRecordDetailsService';
import { SchedulingApiService } from '@app/domain/scheduling/SchedulingApiService';
import { type RideFormValues, toRideEdits } from './rideFormValues';

/** Saves the form of a completed ride. */
export class RideEditor {
  static readonly singleton = true;

  constructor(
    private readonly details = inject(WorkoutRecordDetailsService),
    private readonly scheduling = inject(SchedulingApiService),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly online = inject(MobileOnlineService),
  ) {}

  /** Saves what differs from anything that may be stored. Rejects with a message that the form can show. */
  async submit(ride: WorkoutRecord, values: RideFormValues, before: readonly RideFormValues[]): Promise<void> {
    // The current and the earlier values pass through the same conversion, so the comparison is
    // between edits as they would be sent, not between raw form fields.
    const toEdits = (each: RideFormValues) => toRideEdits(each, ride);
    const changes = changedFields(toEdits(values), ...before.map(toEdits));
    // One differing earlier value is enough. If the form began at None, an attempt sent A, and the
    // rider then returns to None, the priority is sent again because A may have been stored.
    const hasChangedPriority = before.some(({ racePriority }) => racePriority !== values.racePriority);
    // An unchanged priority yields true here and counts as done. When ensureOnline gives false,
    // the details request is not made and that false ends up in the results.
    const results = await Promise.all([
      !hasChangedPriority || this.updatePlannedActivity(ride, values.racePriority),
      this.online.ensureOnline() && this.details.updateWorkoutRecordDetails(ride.id, changes),
    ]);
    if (results.includes(false)) throw new Error(tStr('Failed to save.'));
  }

  /** For a form that closes. It has asked whether to discard what is not saved yet. */
  leave({ id }: WorkoutRecord): void {
    this.details.giveUpEdit(id);
  }

  private async updatePlannedActivity(ride: WorkoutRecord, racePriority: RacePriority): Promise<boolean> {
    // Indoor rides, and outside rides without a matched activity, have no priority to store, so
    // they count as success.
    const planned = ride.isOutside ? await ride.loadMatchedActivity() : null;
    if (!planned) return true;
    const found = planned.toJS();
    // Copies the planned activity with only the priority replaced. The untouched original goes
    // along with it to the service.
    const changed = this.plannedActivities.createDomainEntity({ ...found, racePriority });
    // A rejected request is logged and becomes false, so the rider sees the general message from
    // submit and not this failure.
    return this.scheduling
      .updatePlannedActivity(changed, found)
      .catch((failure: unknown) => logFailure('The planned activity of the ride was not changed', failure) ?? false);
  }
}
