import { useRef } from 'react';

/** A form takes a moment to open, and a second press in that time would open a second one. */
const PAUSE = 1500;

/** Wraps a press handler so that the first press acts and those that follow it closely are ignored. */
export function useFirstPress(onPress: () => void): () => void {
  const lastAccepted = useRef(-Infinity);
  return () => {
    const now = performance.now();
    if (now - lastAccepted.current < PAUSE) return;
    lastAccepted.current = now;
    onPress();
  };
}
