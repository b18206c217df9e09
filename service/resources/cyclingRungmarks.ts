import type { Resource } from '../server/Resource';

/** Levels fall with time. A member without levels has none that could. */
export const cyclingRungmarkDecay: Resource = {
  path: 'v1/cyclingrungmarks/decay',
  post: () => ({ status: 204 }),
};
