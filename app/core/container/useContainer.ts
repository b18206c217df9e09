import { useMemo } from 'react';
import type { Container } from './Container';
import { useContainerContext } from './ContainerProvider';
import type { Identifier } from './Token';

export function useNearestContainer(): Container {
  const container = useContainerContext();
  if (!container) throw new Error('This screen piece needs a ContainerProvider above it');
  return container;
}

/** A service for a screen piece: the same instance as long as the piece is shown. */
export function useContainer<T>(identifier: Identifier<T>): T {
  const container = useNearestContainer();
  return useMemo(() => container.get(identifier), [container, identifier]);
}

export const useService = useContainer;
