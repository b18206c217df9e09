import { allMigrations } from './runMigrations';

const timestamps = allMigrations().map(({ timestamp }) => timestamp);

/**
 * How many migrations there are, and the sum of their timestamps. The build replaces this module by its result, because
 * a start that has none to run does not load the migrations.
 */
export const ALL_APPLIED = `${timestamps.length} ${timestamps.reduce((sum, timestamp) => sum + timestamp, 0)}`;
