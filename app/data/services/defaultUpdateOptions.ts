import { type DateTime, isDateTime, utcNow } from '@app/core/dates/DateTime';

export interface UpdateOptions {
  /** Whether the change is sent to the web service. */
  readonly sync: boolean;
  readonly highPriority: boolean;
  readonly timestamp: DateTime;
}

/** The options of an update for which the caller passes none. */
export function defaultUpdateOptions(): UpdateOptions {
  return { sync: true, highPriority: false, timestamp: utcNow() };
}

export function isUpdatable(value: object): value is { updated: DateTime } {
  return 'updated' in value && isDateTime(value.updated);
}
