/** In seconds. */
export const SINGLE_DAY_DURATION = 86_400;
export const SINGLE_DAY_DURATION_HOURS = 24;
