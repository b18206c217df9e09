import { reaction } from 'mobx';
import { useSyncExternalStore } from 'react';
import { type LayerLevel, layerStack } from './layerStack';

const subscribe = (redraw: () => void) => reaction(() => layerStack.top, redraw);

/**
 * Whether a layer lies over the screens; with a level, whether one lies above that. What is covered is `inert`:
 * out of reach for presses, keys and the screen reader.
 */
export function useIsCovered(above?: LayerLevel): boolean {
  const top = useSyncExternalStore(subscribe, () => layerStack.top);
  return top !== undefined && (above === undefined || top.level > above);
}
