import { reaction, when } from 'mobx';
import type { PlayerServices } from '../model/PlayerServices';

/**
 * Has the browser ask before the tab closes, whenever a ride has begun and is not yet stored as a whole. A full disk can
 * delay that until long after the player has closed, so the returned function first waits until every ride is stored.
 */
export function guardAgainstClosing({ platform, ridesUnderWay: { unsaved } }: PlayerServices): () => void {
  let lift = () => {};
  const stop = reaction(
    () => unsaved.size > 0,
    (isAtStake) => {
      lift();
      lift = isAtStake ? platform.askBeforeClosing() : () => {};
    },
    { fireImmediately: true },
  );
  const end = () => {
    stop();
    lift();
  };
  return () => void when(() => unsaved.size === 0, end);
}
