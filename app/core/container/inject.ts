import { currentResolution, type Resolution, ResolutionError, resolveWithin } from './resolution';
import { belongsToRider, type Identifier, identifierName } from './Token';

function resolutionFor(identifier: Identifier<unknown>): Resolution {
  const resolution = currentResolution();
  if (resolution) return resolution;
  throw new ResolutionError(`${identifierName(identifier)} was not given, and no container is building this object`);
}

/**
 * Asks the container that builds the current object for a collaborator. Used as the default of a constructor's
 * parameter, so that a test can pass its own. The name reaches functions bound with `toDynamic`, as a logger's tag does.
 */
export function inject<T>(identifier: Identifier<T>, name?: string): T {
  return resolutionFor(identifier).container.get(identifier, name);
}

inject.all = <T>(identifier: Identifier<T>): T[] => resolutionFor(identifier).container.getAll(identifier);

inject.optional = <T>(identifier: Identifier<T>): T | null => {
  const { container } = resolutionFor(identifier);
  return container.isBound(identifier) ? container.get(identifier) : null;
};

/** For services that need each other: looked up when first called, not while building. */
inject.lazy = <T>(identifier: Identifier<T>, name?: string): (() => T) => {
  const { container } = resolutionFor(identifier);
  if (belongsToRider(identifier)) throw new ResolutionError(`${identifierName(identifier)} needs inject.ofRider`);
  let found: { service: T } | null = null;
  return () => (found ??= { service: container.get(identifier, name) }).service;
};

/** For whatever outlives a sign-in: each call gives the service of the rider who is signed in then, or null. */
inject.ofRider = <T>(identifier: Identifier<T> & { readonly belongsToRider: true }): (() => T | null) => {
  const { container } = resolutionFor(identifier);
  return () => (container.isBound(identifier) ? resolveWithin(null, () => container.get(identifier)) : null);
};
