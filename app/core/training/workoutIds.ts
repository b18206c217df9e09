import { FitnessThresholdSource } from '../enumerations';

export const RAMP_TEST_ID = 385142;
export const EIGHT_MINUTE_FTP_TEST_ID = 1271;
export const TWENTY_MINUTE_FTP_TEST_ID = 1270;
export const INTRO_SMART_ID = 438549;
export const INTRO_NON_SMART_ID = 438548;
export const POWER_TRAINING_RIDETHROUGH = 1887;
/** Takes the place of a planned FTP test once the FTP is known. */
export const DEFAULT_REPLACEMENT_WORKOUT_ID = 115751;

export const TEST_WORKOUT_TYPE_ID = 776;
export const WARMUP_WORKOUT_TYPE_ID = 807;
export const OUTSIDE_WORKOUT_TYPE_ID = 810;
export const ACTIVE_RECOVERY_WORKOUT_TYPE_ID = 812;

/** The workouts that measure an FTP. */
export const TEST_IDS: readonly number[] = [RAMP_TEST_ID, EIGHT_MINUTE_FTP_TEST_ID, TWENTY_MINUTE_FTP_TEST_ID];

const INTRO_IDS: readonly number[] = [INTRO_SMART_ID, INTRO_NON_SMART_ID, POWER_TRAINING_RIDETHROUGH];

const ACCEPTED_RESULTS = new Map<number | null, FitnessThresholdSource>([
  [RAMP_TEST_ID, FitnessThresholdSource.AcceptedRampTestResult],
  [EIGHT_MINUTE_FTP_TEST_ID, FitnessThresholdSource.Accepted8MinTestResult],
  [TWENTY_MINUTE_FTP_TEST_ID, FitnessThresholdSource.Accepted20MinTestResult],
]);

export function isTestId(id: number | null): boolean {
  return id !== null && TEST_IDS.includes(id);
}

export function isIntroId(id: number | null): boolean {
  return id !== null && INTRO_IDS.includes(id);
}

export function isOpenerTypeId(typeId: number): boolean {
  return typeId === WARMUP_WORKOUT_TYPE_ID;
}

/** The source that is recorded with an FTP when the rider accepts the result of this test. */
export function getTestIdPersonalRecordType(id: number | null): FitnessThresholdSource | null {
  return ACCEPTED_RESULTS.get(id) ?? null;
}
