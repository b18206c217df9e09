/** What had the focus when each layer opened. A closed layer stays known while something refers to it. */
const openers = new WeakMap<Element, Element | null>();

const nearestLayer = (element: Element | null): Element | null => {
  let nearest = element;
  while (nearest && !openers.has(nearest)) nearest = nearest.parentElement;
  return nearest;
};

const tryFocus = (element: Element | null): boolean => {
  (element as HTMLElement | null)?.focus({ preventScroll: true });
  return element !== null && document.activeElement === element;
};

export const focusedElement = (): unknown => document.activeElement;

/** Moves the keyboard and the screen reader into a layer, unless something in it has taken the focus already. */
export function enterLayer(view: unknown, opener: unknown): void {
  const layer = view as Element | null;
  if (!layer) return;
  if (!layer.contains(opener as Element | null)) openers.set(layer, opener as Element | null);
  if (!layer.contains(document.activeElement)) tryFocus(layer);
}

const isFocusLost = (): boolean => {
  const { activeElement } = document;
  return !activeElement || activeElement === document.body || activeElement.closest('[inert]') !== null;
};

/** Keeps the focus inside a layer whose content has changed, since the focused element may be gone. */
export function keepFocus(view: unknown): void {
  if (isFocusLost()) tryFocus(view as Element | null);
}

/**
 * Gives the focus back to where it was before the layer opened. Where that has gone, as a picker's row that opened a
 * modal, it goes to the layer that held it, or to where that one was opened from.
 */
export function leaveLayer(view: unknown): void {
  if (!isFocusLost() && !(view as Element).contains(document.activeElement)) return;
  const seen = new Set<Element>();
  for (let layer = nearestLayer(view as Element); layer && !seen.has(layer);) {
    seen.add(layer);
    const opener = openers.get(layer) ?? null;
    if (tryFocus(opener)) return;
    layer = nearestLayer(opener);
    if (tryFocus(layer)) return;
  }
}
