/** What had the focus when each layer opened. A closed layer stays known while something refers to it. */
const openers = new WeakMap<Element, Element | null>();

const nearestLayer = (element: Element | null): Element | null => {
  let nearest = element;
  while (nearest && !openers.has(nearest)) nearest = nearest.parentElement;
  return nearest;
};

export const focusedElement = (): unknown => document.activeElement;

/** Moves the keyboard and the screen reader into a layer, unless something in it has taken the focus already. */
export function enterLayer(view: unknown, opener: unknown): void {
  const layer = view as HTMLElement;
  openers.set(layer, opener as Element | null);
  if (!layer.contains(document.activeElement)) layer.focus({ preventScroll: true });
}

/**
 * Gives the focus back to where it was before the layer opened. Where that has gone together with a layer of its own,
 * as a picker's row that opened a modal, it goes to where that one was opened from.
 */
export function leaveLayer(view: unknown): void {
  const { activeElement } = document;
  const isFocusElsewhere = activeElement && activeElement !== document.body && !(view as Element).contains(activeElement);
  if (isFocusElsewhere) return;
  for (let layer = nearestLayer(view as Element); layer; ) {
    const opener = openers.get(layer) as HTMLElement | null;
    opener?.focus({ preventScroll: true });
    if (!opener || document.activeElement === opener) return;
    layer = nearestLayer(opener);
  }
}
