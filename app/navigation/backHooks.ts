import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { BackHandlerService } from './BackHandlerService';

/** What Back does while the calling screen has the focus. Layers above the screen get the press first. */
export function useBackWhileFocused(key: string, onBack: () => unknown): void {
  useFocusEffect(useSubscription(key, onBack));
}

/** What Back does while a layer of the calling component is open. */
export function useBackWhileOpen(key: string, isOpen: boolean, onBack: () => unknown): void {
  const subscribe = useSubscription(key, onBack);
  useEffect(() => (isOpen ? subscribe() : undefined), [isOpen, subscribe]);
}

function useSubscription(key: string, onBack: () => unknown): () => () => void {
  const latest = useRef(onBack);
  latest.current = onBack;
  return useCallback(() => {
    const backHandlers = BackHandlerService.getInstance();
    backHandlers.subscribe(key, () => latest.current());
    return () => backHandlers.unsubscribe(key);
  }, [key]);
}
