// @vitest-environment document
import { act, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { Container } from '../container/Container';
import { ContainerProvider } from '../container/ContainerProvider';
import { inject } from '../container/inject';
import { loggerTo, TaggedLogger } from '../logging/TaggedLogger';
import { useViewModel } from './useViewModel';

class Store {}

/**
 * Renders a screen around a model with the given `init`. The model itself is not bound, so
 * `useViewModel` has the container build it, and `inject` finds the Store bound below.
 */
function showModel(init: () => unknown) {
  const dispose = vi.fn();
  class Model {
    constructor(readonly store = inject(Store)) {}
    init = init;
    dispose = dispose;
  }
  function Screen() {
    const { loading, error, retry } = useViewModel(Model);
    // The error is tested first because `loading` stays true after a failed `init`.
    return <button onClick={retry}>{error ? 'failed' : loading ? 'loading' : 'ready'}</button>;
  }
  const lines: unknown[] = [];
  const container = new Container();
  container.bind(Store).toSelf();
  // Log output is collected as joined strings, so a test can check that nothing was logged.
  container.bind(TaggedLogger).toConstant(loggerTo((...values) => lines.push(values.join(' '))) as TaggedLogger);
  const { unmount } = render(<ContainerProvider container={container}>{() => <Screen />}</ContainerProvider>);
  return { unmount, dispose, lines };
}

it('shows a failed init as an error, tries again on demand, and disposes the view model at the end', async () => {
  const { unmount, dispose } = showModel(
    vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined),
  );
  // An empty async `act` lets the rejected `init` settle and the screen render again before it is
  // queried.
  await act(async () => {});
  const button = screen.getByText('failed');
  await act(async () => button.click());
  expect(button.textContent).toBe('ready');
  unmount();
  expect(dispose).toHaveBeenCalledOnce();
});

it('says nothing of a view model whose screen has gone', async () => {
  let finish = () => {};
  const { unmount, lines } = showModel(() => new Promise<void>((resolve) => (finish = resolve)));
  unmount();
  // `init` finishes only after the unmount, when the hook must neither set state nor log the
  // elapsed time.
  finish();
  await act(async () => {});
  expect(lines).toEqual([]);
});
