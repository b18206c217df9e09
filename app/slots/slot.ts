import { type ComponentLoader, onDemand, type OnDemandComponent } from '@app/components/feedback/onDemand';
import type { ReactNode } from 'react';

export interface Slot<Props> extends OnDemandComponent<Props> {
  /** Takes the place of an earlier binding. */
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
    bindTo(loader: ComponentLoader<Props>) {
      load = loader;
      component.forget();
    },
  });
}
