import { type ComponentLoader, onDemand, type OnDemandComponent } from '@app/components/feedback/onDemand';
import type { ReactNode } from 'react';

export interface Slot<Props> extends OnDemandComponent<Props> {
  /** A control that opens the slot stays hidden while this is false. It does not change after the launch. */
  isBound(): boolean;
  bindTo(load: ComponentLoader<Props>): void;
}

/**
 * Declares a component that one feature shows and another implements. The shell binds it, and its code is loaded when
 * it is first rendered. Until then it shows `whileLoading`, by default a spinner.
 */
export function slot<Props extends object = object>(name: string, whileLoading?: ReactNode): Slot<Props> {
  let load: ComponentLoader<Props> | null = null;
  const component = onDemand<Props>(
    () => load?.() ?? Promise.reject(new Error(`Nothing is bound to the slot ${name}`)),
    whileLoading,
  );
  return Object.assign(component, {
    displayName: name,
    isBound: () => load !== null,
    bindTo: (loader: ComponentLoader<Props>) => void (load = loader),
  });
}

/** Loads those of the slots that are bound. A ride does this before it starts, so that it never waits for code. */
export async function preloadSlots(...slots: readonly Pick<Slot<object>, 'isBound' | 'preload'>[]): Promise<void> {
  await Promise.all(slots.filter((each) => each.isBound()).map((each) => each.preload()));
}
