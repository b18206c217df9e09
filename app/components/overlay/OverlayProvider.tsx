/*
 * Creates one slot for the life of the provider and shares it through context. The slot object
 * itself stays the same, so components see its changes by observing it with MobX, not through the
 * context.
 */
import { createContext, type ReactNode, useContext, useState } from 'react';
import { OverlaySlot } from './OverlaySlot';

const OverlayContext = createContext<OverlaySlot | null>(null);

/** Holds the overlay for everything below. */
export function OverlayProvider({ children }: { readonly children?: ReactNode }) {
  const [slot] = useState(() => new OverlaySlot());
  return <OverlayContext value={slot}>{children}</OverlayContext>;
}

export function useOverlayContext(): OverlaySlot {
  const context = useContext(OverlayContext);
  if (!context) throw new Error('No Overlay Provider');
  return context;
}
