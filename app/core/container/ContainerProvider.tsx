import { createContext, type ReactNode, useContext } from 'react';
import type { Container } from './Container';

const ContainerContext = createContext<Container | null>(null);

export interface ContainerProviderProps {
  readonly container: Container;
  readonly children: () => ReactNode;
}

export function ContainerProvider({ container, children }: ContainerProviderProps) {
  return <ContainerContext.Provider value={container}>{children()}</ContainerContext.Provider>;
}

/** The container of the nearest provider: the application's, or that of the screen around. */
export function useContainerContext(): Container | null {
  return useContext(ContainerContext);
}
