import { when } from 'mobx';
import type { PlayerServices } from '../model/PlayerServices';

/**
 * Has the browser ask before the tab closes, from the first second of a ride until all of it is stored. A full disk can
 * delay that until long after the player has closed. The returned function cancels this only if no ride has begun yet.
 */
export function guardAgainstClosing({ platform, ridesUnderWay: { unsaved } }: PlayerServices): () => void {
  return when(
    () => unsaved.size > 0,
    () => {
      const lift = platform.askBeforeClosing();
      when(() => unsaved.size === 0, lift);
    },
  );
}
