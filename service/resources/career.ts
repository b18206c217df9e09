import type { Resource } from '../server/Resource';

/** Whether the member has a ride that was recorded with the application. */
export const internalActivity: Resource = {
  path: 'v1/career/has-internal-activity',
  get: ({ memberTable }) => ({ body: { any: memberTable('WorkoutRecord').size > 0 } }),
};
