import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import { BackHandlerService } from './BackHandlerService';

/** What Back does while the calling screen has the focus. Layers above the screen get the press first. */
export function useBackWhileFocused(key: string, onBack: () => unknown): void {
  const latest = useRef(onBack);
  latest.current = onBack;
  useFocusEffect(
    useCallback(() => {
      const backHandlers = BackHandlerService.getInstance();
      backHandlers.subscribe(key, () => latest.current());
      return () => backHandlers.unsubscribe(key);
    }, [key]),
  );
}
