// A reading has the same colour in the chart of a ride under way and in that of a finished one.

export const TARGET_LINE_SERIES_COLOR = '#00ff00';
export const CADENCE_LINE_SERIES_COLOR = '#ffffff';
export const HEART_RATE_LINE_SERIES_COLOR = '#ff0000';
export const POWER_LINE_SERIES_COLOR = '#ffff4d';
export const PACE_LINE_SERIES_COLOR = '#00aaaa';
export const SPEED_LINE_SERIES_COLOR = '#36b3b5';
