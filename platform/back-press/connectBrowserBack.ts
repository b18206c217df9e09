import { noteBackPress } from '../touch/secondPress';
import type { BackPress } from './BackPress';

/** So many presses in a row are taken, even while the page is too busy to answer the first. */
const ENTRIES_AHEAD = 5;
/**
 * In milliseconds. The browser loses a press that comes while we move, so we wait until the rider has finished pressing.
 * A second press right after the last layer has closed does not leave the application either.
 */
const HASTE = 500;

/** How many of our entries lie below the current one. */
function readDepth(): number {
  const state = history.state as { readonly velantorDepth?: number } | null;
  return state?.velantorDepth ?? 0;
}

const stateOf = (depth: number) => ({ velantorDepth: depth });

/**
 * Turns the browser's Back and the Escape key into presses of the back button.
 *
 * While a press has an effect in the application, the page stands on the last of several history entries of its own.
 * Back then leads to the one before, and we return to the last. While a press has none, the page stands on its first
 * entry, so that Back leaves the application.
 */
export function connectBrowserBack(backPress: BackPress): () => void {
  let depth = readDepth();
  let lastDepth = depth;
  /** Where a move of our own leads, until the browser has made it. */
  let destination: number | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const takePlace = () => {
    const wanted = backPress.hasListeners ? lastDepth : 0;
    if (destination !== null || wanted === depth) return;
    destination = wanted;
    history.go(wanted - depth);
  };
  const settle = () => {
    clearTimeout(timer);
    // With no entry left below us, the next press would leave the application.
    const isLow = backPress.hasListeners && depth <= 1;
    timer = setTimeout(takePlace, isLow ? 0 : HASTE);
  };
  /** Back skips entries that were made before the rider has touched the page, so they are made at a touch. */
  const onTouch = () => {
    if (lastDepth >= ENTRIES_AHEAD || destination !== null) return;
    while (depth < ENTRIES_AHEAD) history.pushState(stateOf(++depth), '');
    lastDepth = depth;
    settle();
  };
  const onPopState = () => {
    if (location.hash) {
      // A link into the application has added an entry, which ends our row.
      lastDepth = ++depth;
      history.replaceState(stateOf(depth), '');
    }
    const before = depth;
    depth = readDepth();
    const isOurs = depth === destination;
    destination = null;
    if (depth < before && !isOurs) {
      noteBackPress();
      backPress.press();
    }
    settle();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // For the browser, Escape is no touch.
    if (event.key !== 'Escape') return onTouch();
    if (event.defaultPrevented || event.isComposing) return;
    if (backPress.press()) event.preventDefault();
  };

  backPress.onListenersChanged = settle;
  addEventListener('pointerup', onTouch, { capture: true });
  addEventListener('keydown', onKeyDown);
  addEventListener('popstate', onPopState);
  return () => {
    clearTimeout(timer);
    backPress.onListenersChanged = null;
    removeEventListener('pointerup', onTouch, { capture: true });
    removeEventListener('keydown', onKeyDown);
    removeEventListener('popstate', onPopState);
  };
}
