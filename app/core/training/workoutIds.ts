export const RAMP_TEST_ID = 385142;

/** The workouts that measure an FTP. */
export const TEST_IDS: readonly number[] = [RAMP_TEST_ID, 1271, 1270];
