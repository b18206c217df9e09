import { noteBackPress } from '../touch/secondPress';
import type { BackPress } from './BackPress';

/** The browser takes so many presses at once, even while the page is too busy to answer the first. */
const LAST_ENTRY = 5;
/**
 * In milliseconds. The browser loses a press that comes while the page moves, so the page moves when the rider has
 * finished pressing. A second press right after the last layer has closed does not leave the application either.
 */
const PAUSE_AFTER_PRESS = 500;
/** In milliseconds. The page may also stay, if the rider wants to finish an edit. */
const TIME_TO_LEAVE = 30_000;

/** The number of the history entry on which the page stands. The one that opened the page has none, and counts as 0. */
function readEntry(): number {
  const state = history.state as { readonly velantorDepth?: number } | null;
  return state?.velantorDepth ?? 0;
}

const stateOf = (entry: number) => ({ velantorDepth: entry });

/**
 * Turns the browser's Back and the Escape key into presses of the back button.
 *
 * A page hears of Back only when it has history entries to go back to. So it adds five to the one that opened it. While
 * a press has an effect in the application, the page rests on the last of them. Back then leads to the entry before,
 * which counts as a press, and soon afterwards the page returns to the last. While a press would have no effect, the page
 * rests on entry 0, and Back leaves the application.
 */
export function connectBrowserBack(backPress: BackPress): () => void {
  let entry = readEntry();
  let lastEntry = entry;
  /** The entry to which the page is moving by itself. */
  let destination: number | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const moveToRest = () => {
    const restingEntry = backPress.hasListeners ? lastEntry : 0;
    if (destination !== null || entry === restingEntry) return;
    destination = restingEntry;
    history.go(restingEntry - entry);
  };
  const moveToRestSoon = () => {
    clearTimeout(timer);
    const wouldNextPressLeave = backPress.hasListeners && entry <= 1;
    timer = setTimeout(moveToRest, wouldNextPressLeave ? 0 : PAUSE_AFTER_PRESS);
  };
  /**
   * Back skips entries that were added before the rider has touched the page, so they are added at a touch. A link
   * that has opened the page stays in the address until the sign-in, and each entry would repeat it.
   */
  const addEntries = () => {
    if (lastEntry >= LAST_ENTRY || destination !== null || location.hash) return;
    while (entry < LAST_ENTRY) history.pushState(stateOf(++entry), '');
    lastEntry = entry;
    moveToRestSoon();
  };
  const onPopState = () => {
    if (location.hash) {
      // A link into the application has added an entry, and removed those after it.
      lastEntry = ++entry;
      history.replaceState(stateOf(entry), '');
    }
    const before = entry;
    entry = readEntry();
    const hasMovedItself = entry === destination;
    destination = null;
    if (entry < before && !hasMovedItself) {
      noteBackPress();
      backPress.press();
    }
    moveToRestSoon();
  };
  /** A move would cancel a reload that is under way, and the old page would stay. */
  const onBeforeUnload = () => {
    clearTimeout(timer);
    timer = setTimeout(moveToRest, TIME_TO_LEAVE);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // For the browser, Escape is no touch.
    if (event.key !== 'Escape') return addEntries();
    if (event.defaultPrevented || event.isComposing) return;
    if (backPress.press()) event.preventDefault();
  };

  backPress.onListenersChanged = moveToRestSoon;
  addEventListener('pointerup', addEntries, { capture: true });
  addEventListener('keydown', onKeyDown);
  addEventListener('popstate', onPopState);
  addEventListener('beforeunload', onBeforeUnload);
  // In a tab that the browser has restored, the first move to an older entry loads the page anew. So it comes now, before
  // the rider can begin anything.
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  if (start?.type === 'back_forward') moveToRest();
  return () => {
    clearTimeout(timer);
    backPress.onListenersChanged = null;
    removeEventListener('pointerup', addEntries, { capture: true });
    removeEventListener('keydown', onKeyDown);
    removeEventListener('popstate', onPopState);
    removeEventListener('beforeunload', onBeforeUnload);
  };
}
