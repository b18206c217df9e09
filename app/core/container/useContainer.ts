import { useMemo } from 'react';
import type { Container } from './Container';
import { useContainerContext } from './ContainerProvider';
import type { Identifier } from './Token';

export function useNearestContainer(): Container {
  const container = useContainerContext();
  if (!container) throw new Error('This screen piece needs a ContainerProvider above it');
  return container;
}

/** Resolves a service for a component, which keeps the same instance while it is mounted. */
export function useContainer<T>(identifier: Identifier<T>): T {
  const container = useNearestContainer();
  return useMemo(() => container.get(identifier), [container, identifier]);
}

/** For a service that only some screens have in their scope. */
export function useOptionalService<T>(identifier: Identifier<T>): T | null {
  const container = useNearestContainer();
  return useMemo(() => (container.isBound(identifier) ? container.get(identifier) : null), [container, identifier]);
}
