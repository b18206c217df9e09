import { useEffect, useEffectEvent, useState } from 'react';
import { useNearestContainer } from '../container/useContainer';
import { TaggedLogger } from '../logging/TaggedLogger';

export interface Loaded<Value> {
  /** Null until the value for the present key has arrived. */
  readonly value: Value | null;
  readonly hasFailed: boolean;
  readonly retry: () => void;
}

/**
 * Loads one value for a component, again whenever the key changes. An answer for an earlier key is never returned. It is
 * loaded again for another revision too, and the earlier value stays until the new one has arrived.
 */
export function useLoaded<Key, Value>(
  key: Key | null | undefined,
  load: (key: Key) => Promise<Value>,
  revision?: string,
): Loaded<Value> {
  const container = useNearestContainer();
  const [result, setResult] = useState<{ key: Key; value: Value | null; hasFailed: boolean } | null>(null);
  const [attempt, setAttempt] = useState(0);
  const start = useEffectEvent((wanted: Key) => load(wanted));

  useEffect(() => {
    if (key === null || key === undefined) return undefined;
    let isCurrent = true;
    start(key).then(
      (value) => isCurrent && setResult({ key, value, hasFailed: false }),
      (failure: unknown) => {
        container.get(TaggedLogger, 'useLoaded').log('could not load', failure);
        if (isCurrent) setResult({ key, value: null, hasFailed: true });
      },
    );
    return () => void (isCurrent = false);
  }, [container, key, attempt, revision]);

  const current = result && result.key === key ? result : null;
  const retry = () => {
    setResult(null);
    setAttempt(attempt + 1);
  };
  return { value: current?.value ?? null, hasFailed: current?.hasFailed ?? false, retry };
}
