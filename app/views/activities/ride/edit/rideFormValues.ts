/*
 * Maps a ride to form values, checks them, and maps them back to the edits that are sent. The form
 * speaks of what to include and the ride of what to exclude, so both mappings invert those flags
 * and must stay in step. Which fields count depends on the ride, not just on the values.
 */
import type { FormErrors } from '@app/components/forms/useForm';
import { RacePriority, StressEstimateType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { RideEdits } from '@app/domain/rides/rideEndpoints';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';

export interface RideFormValues {
  readonly name: string;
  /** The priority of the planned activity that the ride is matched with. */
  readonly racePriority: RacePriority;
  /**
   * Null stands for an empty field, here and in tss.
   */
  readonly ftp: number | null;
  readonly stressEstimateType: StressEstimateType;
  /**
   * Holds the chosen intensity level. It is not sent while the type is Tss, when the number in tss
   * takes its place.
   */
  readonly stressEstimateValue: number | null;
  readonly tss: number | null;
  readonly notes: string;
  readonly useInTssScore: boolean;
  readonly includeInPrs: boolean;
  readonly includeInProgressionHistory: boolean;
  readonly includeInKestrel: boolean;
}

export const isEligibleForTssEstimation = ({ isOutside, hasPowerData }: WorkoutRecord) => isOutside && !hasPowerData;

/**
 * An FTP of 0 becomes null, so the field starts empty instead of showing 0. toRideEdits falls back
 * to the ride's own FTP for null, so that 0 comes back unchanged in a comparison.
 */
export function getInitialFormValues(ride: WorkoutRecord): RideFormValues {
  return {
    name: ride.name,
    racePriority: ride.matchedActivity?.racePriority ?? RacePriority.None,
    ftp: ride.ftp || null,
    stressEstimateType: ride.stressEstimateType,
    stressEstimateValue: ride.stressEstimateValue,
    tss: ride.tss,
    notes: ride.notes ?? '',
    useInTssScore: ride.useInTssScore,
    includeInPrs: !ride.excludeFromPRs,
    includeInProgressionHistory: !ride.excludeFromProgressionHistory,
    includeInKestrel: !ride.excludeFromKestrel,
  };
}

/** Only what the rider can change in the form of this ride is checked. */
export function validateRideForm(values: RideFormValues, ride: WorkoutRecord): FormErrors<RideFormValues> {
  // With type None no estimate was made, so an empty TSS must not block saving the other fields.
  const isEstimated = isEligibleForTssEstimation(ride) && values.stressEstimateType !== StressEstimateType.None;
  // A name of only spaces counts as empty. Indoor rides skip this check because their name can't
  // be edited.
  return {
    name: ride.isOutside && !values.name.trim() ? tStr('You must enter a name') : undefined,
    ftp: ftpError(values.ftp),
    tss: isEstimated ? tssError(values.tss) : undefined,
  };
}

/**
 * Accepts 1 to 999, so 0 and 1000 are both refused.
 */
function ftpError(ftp: number | null): string | undefined {
  if (ftp === null) return tStr('You must enter an FTP value');
  if (ftp < 1) return tStr('FTP must be greater than 0');
  return ftp > 999 ? tStr('FTP must be less than 1000') : undefined;
}

/**
 * Accepts 1 to 9999. An empty field gets its own message, as choosing an intensity also fills it.
 */
function tssError(tss: number | null): string | undefined {
  if (tss === null) return tStr('Enter TSS value or select an intensity');
  if (tss < 1) return tStr('TSS must be greater than 0');
  return tss > 9999 ? tStr('TSS must be less than 10000') : undefined;
}

export function toRideEdits(values: RideFormValues, ride: WorkoutRecord): RideEdits {
  const { stressEstimateType, notes, useInTssScore } = values;
  // The estimate value has two meanings, told apart by its type: with Tss and 85 typed it is 85,
  // otherwise it is the stored level. The name is null for indoor rides, whatever the form holds.
  return {
    id: ride.id,
    memberId: ride.memberId,
    outsideWorkoutName: ride.isOutside ? values.name : null,
    ftp: values.ftp ?? ride.ftp,
    notes,
    stressEstimateType,
    stressEstimateValue: stressEstimateType === StressEstimateType.Tss ? (values.tss ?? 0) : values.stressEstimateValue,
    useInTssScore,
    excludeFromPRs: !values.includeInPrs,
    excludeFromProgressionHistory: !values.includeInProgressionHistory,
    excludeFromKestrel: !values.includeInKestrel,
  };
}
