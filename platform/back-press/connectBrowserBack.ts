import type { BackPress } from './BackPress';

const GUARD = { velantor: 'back' };

/**
 * Turns the browser's Back and the Escape key into presses of the back button. An entry of our own lies on top of the
 * history, so that Back never leaves the page: it takes that entry away, and we put it back.
 */
export function connectBrowserBack(backPress: BackPress): () => void {
  let isGuarded = false;
  const guard = () => {
    if (isGuarded) return;
    isGuarded = true;
    history.pushState(GUARD, '');
  };
  const onPopState = () => {
    // A link into the application was opened: that leads on, not back.
    if (location.hash) return;
    isGuarded = false;
    guard();
    backPress.press();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    guard();
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
    if (backPress.press()) event.preventDefault();
  };

  // Browsers skip entries that were added before the page was touched.
  addEventListener('pointerdown', guard, { capture: true });
  addEventListener('keydown', onKeyDown);
  addEventListener('popstate', onPopState);
  return () => {
    removeEventListener('pointerdown', guard, { capture: true });
    removeEventListener('keydown', onKeyDown);
    removeEventListener('popstate', onPopState);
  };
}
