/** What had the focus when each layer opened. A closed layer stays known while something refers to it. */
const openers = new WeakMap<Element, Element | null>();

/** The first element of the current screen. It takes the focus when nothing else on the screen has it. */
let screenStart: Element | null = null;

const nearestLayer = (element: Element | null): Element | null => {
  let nearest = element;
  while (nearest && !openers.has(nearest)) nearest = nearest.parentElement;
  return nearest;
};

const tryFocus = (element: Element | null | undefined): boolean => {
  (element as HTMLElement | null)?.focus({ preventScroll: true });
  return document.activeElement === element;
};

export const focusedElement = (): unknown => document.activeElement;

/** Moves the keyboard and the screen reader into a layer, unless something in it has taken the focus already. */
export function enterLayer(view: unknown, opener: unknown): void {
  const layer = view as Element | null;
  if (!layer) return;
  if (!layer.contains(opener as Element | null)) openers.set(layer, opener as Element | null);
  if (!layer.contains(document.activeElement)) tryFocus(layer);
}

/** True also when the focus is where the rider did not put it: at the start of the screen, or on a hidden screen. */
const isFocusLost = (): boolean => {
  const { activeElement } = document;
  if (!activeElement || activeElement === document.body || activeElement === screenStart) return true;
  return (
    activeElement.closest('[inert]') !== null || activeElement.checkVisibility?.({ visibilityProperty: true }) === false
  );
};

/** Keeps the focus inside a layer whose content has changed, since the focused element may be gone. */
export function keepFocus(view: unknown): void {
  if (isFocusLost()) tryFocus(view as Element | null);
}

/**
 * Returns the focus to the element that opened the layer. That element may be gone, as when a picker's row opened a
 * modal and the picker has closed. Then the layer around that element takes the focus, or else the element that opened
 * that layer, and so on. The last resort is the start of the screen.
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
  tryFocus(screenStart);
}

/** Moves the focus to where it was when the rider left this screen, or to the start of a new one. */
export function enterScreen(start: unknown, left: unknown): void {
  screenStart = start as Element | null;
  if (isFocusLost() && !tryFocus(left as Element | null)) tryFocus(screenStart);
}
