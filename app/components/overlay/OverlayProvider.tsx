import { observer } from 'mobx-react-lite';
import { createContext, type ReactNode, useContext, useState } from 'react';
import { OverlaySlot } from './OverlaySlot';

export type OverlayContextValue = Pick<
  OverlaySlot,
  'Component' | 'isOpen' | 'label' | 'openConfirmation' | 'openRecurringConfirmation' | 'openCustom' | 'close'
>;

const OverlayContext = createContext<OverlayContextValue | null>(null);

/** Holds the overlay for everything below. */
export const OverlayProvider = observer(function OverlayProvider({ children }: { readonly children?: ReactNode }) {
  const [slot] = useState(() => new OverlaySlot());
  const { Component, isOpen, label, openConfirmation, openRecurringConfirmation, openCustom, close } = slot;
  const value = { Component, isOpen, label, openConfirmation, openRecurringConfirmation, openCustom, close };
  return <OverlayContext.Provider value={value}>{children}</OverlayContext.Provider>;
});

export function useOverlayContext(): OverlayContextValue {
  const context = useContext(OverlayContext);
  if (!context) throw new Error('No Overlay Provider');
  return context;
}
