import type { Resource } from '../server/Resource';
import { memberTable } from '../store/Store';

/** Whether the member has a ride that was recorded with the application. */
export const internalActivity: Resource = {
  path: 'v1/career/has-internal-activity',
  get: (request) => ({ body: { any: memberTable('WorkoutRecord')(request).keys().length > 0 } }),
};
