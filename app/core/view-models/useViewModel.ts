import { useCallback, useEffect, useRef, useState } from 'react';
import { isDisposable, release } from '../container/DisposableManager';
import { useNearestContainer } from '../container/useContainer';
import { TaggedLogger } from '../logging/TaggedLogger';

interface Initialisable<Arguments extends unknown[]> {
  init(...args: Arguments): unknown;
}

export interface ViewModelState<ViewModel> {
  readonly viewModel: ViewModel;
  /** True until `init` has succeeded. */
  readonly loading: boolean;
  /** Why `init` failed; `retry` runs it again. */
  readonly error: unknown;
  readonly retry: () => void;
}

/**
 * Gives a screen its view model, made when the screen first renders and disposed when it goes away. A class that no
 * container binds is built with its collaborators from the nearest one.
 */
export function useViewModel<ViewModel extends object>(
  type: new () => ViewModel,
  ...args: ViewModel extends Initialisable<infer Arguments> ? Arguments : []
): ViewModelState<ViewModel> {
  const container = useNearestContainer();
  const [viewModel] = useState(() => (container.isBound(type) ? container.get(type) : container.build(type)));
  const [loading, setLoading] = useState(true);
  const [error, setError] = useState<unknown>(null);
  // The view model keeps the arguments of the first render for its whole life.
  const [firstArgs] = useState(args);
  const isMounted = useRef(false);

  const initialise = useCallback(async () => {
    const start = performance.now();
    const { init } = viewModel as Partial<Initialisable<unknown[]>>;
    setError(null);
    try {
      await init?.apply(viewModel, firstArgs);
    } catch (failure) {
      container.get(TaggedLogger, type.name).log('could not initialise', failure);
      if (isMounted.current) setError(failure ?? new Error('Unknown failure'));
      return;
    }
    if (!isMounted.current) return;
    setLoading(false);
    const elapsed = Math.round(performance.now() - start);
    container
      .get(TaggedLogger, 'name')
      .logWithIndexing(`Time to ${init ? 'init' : 'construct'}: ${type.name} -`, elapsed);
  }, [container, firstArgs, type, viewModel]);

  useEffect(() => {
    isMounted.current = true;
    void initialise();
    return () => {
      isMounted.current = false;
      if (isDisposable(viewModel)) void release(viewModel);
    };
  }, [initialise, viewModel]);

  return { viewModel, loading, error, retry: () => void initialise() };
}
