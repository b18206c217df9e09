import { useCallback, useEffect, useRef } from 'react';

/**
 * Tells whether the rider has left the component since. On a bad line they may have gone on to another panel when an
 * answer arrives, and what they are typing there must stay open.
 */
export function useHasLeft(): () => boolean {
  const hasLeft = useRef(false);
  useEffect(() => {
    hasLeft.current = false;
    return () => void (hasLeft.current = true);
  }, []);
  return useCallback(() => hasLeft.current, []);
}
