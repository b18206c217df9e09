import { currentResolution, describeChain, type Resolution, ResolutionError } from './resolution';
import { type Identifier, identifierName } from './Token';

function resolutionFor(identifier: Identifier<unknown>): Resolution {
  const resolution = currentResolution();
  if (resolution) return resolution;
  throw new ResolutionError(`${identifierName(identifier)} was not given, and no container is building this object`);
}

function resolve<T>(identifier: Identifier<T>, lookUp: (resolution: Resolution) => T): T {
  const resolution = resolutionFor(identifier);
  try {
    return lookUp(resolution);
  } catch (failure) {
    throw withChain(failure, resolution);
  }
}

/** The innermost failure names the whole chain; the steps outside it pass it on unchanged. */
function withChain(failure: unknown, resolution: Resolution): unknown {
  if (!(failure instanceof ResolutionError) || failure.message.includes(' > ') || failure.message.includes(' (for ')) {
    return failure;
  }
  return new ResolutionError(`${failure.message} (for ${describeChain(resolution)})`);
}

/**
 * Asks the container that builds the current object for a collaborator. Used as the default of a constructor's
 * parameter, so that a test can pass its own. The name reaches functions bound with `toDynamic`, as a logger's tag does.
 */
export function inject<T>(identifier: Identifier<T>, name?: string): T {
  return resolve(identifier, ({ container }) => container.get(identifier, name));
}

inject.all = <T>(identifier: Identifier<T>): T[] =>
  resolve(identifier as Identifier<unknown>, ({ container }) => container.getAll(identifier)) as T[];

inject.optional = <T>(identifier: Identifier<T>): T | null =>
  resolutionFor(identifier).container.isBound(identifier) ? inject(identifier) : null;

/** For services that need each other: looked up when first called, not while building. */
inject.lazy = <T>(identifier: Identifier<T>, name?: string): (() => T) => {
  const { container } = resolutionFor(identifier);
  let found: { service: T } | null = null;
  return () => (found ??= { service: container.get(identifier, name) }).service;
};
