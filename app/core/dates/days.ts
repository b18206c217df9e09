/** Names a day, the same in every language: "2024-06-07". */
export const DATE_ID_FORMAT = 'YYYY-MM-DD';
export const DAY_OF_WEEK_SHORT = 'ddd';
export const DAY_OF_WEEK_LONG = 'dddd';
export const DAY_OF_MONTH_NUMBER = 'D';

/** In seconds. */
export const SINGLE_DAY_DURATION = 86_400;
export const SINGLE_DAY_DURATION_HOURS = 24;
