import { noteBackPress } from '../touch/secondPress';
import type { BackPress } from './BackPress';

const GUARD = { velantor: 'back' };

/**
 * Turns the browser's Back and the Escape key into presses of the back button. We keep an extra entry on top of the
 * history, so that Back never leaves the page: it pops that entry, and we push it again.
 */
export function connectBrowserBack(backPress: BackPress): () => void {
  let isGuarded = false;
  const guard = () => {
    if (isGuarded) return;
    isGuarded = true;
    history.pushState(GUARD, '');
  };
  const onPopState = () => {
    // This event came from a link into the application, not from Back.
    if (location.hash) return;
    isGuarded = false;
    guard();
    noteBackPress();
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
