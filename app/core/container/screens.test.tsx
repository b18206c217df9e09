// @vitest-environment jsdom
import { act, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { LoggingToMessageBus } from '../logging/LoggingToMessageBus';
import { TaggedLogger } from '../logging/TaggedLogger';
import { MessageBus } from '../messages/MessageBus';
import { Container } from './Container';
import { ContainerProvider } from './ContainerProvider';
import { inject } from './inject';
import { ScopeConfigurationType, scopedContainer } from './scopedContainer';
import { useContainer } from './useContainer';
import { useViewModel } from './useViewModel';

class Store {
  dispose = vi.fn();
}

function application() {
  const container = new Container();
  container.bind(MessageBus).to(class extends MessageBus {}).asSingleton();
  container.bind(LoggingToMessageBus).toSelf().asSingleton();
  // The name is the second argument of `inject`, which hands it to `get`. A request without one
  // makes a logger with an empty name.
  container.bind(TaggedLogger).toDynamic(({ container: c, name }) => new TaggedLogger(name ?? '', c.get(LoggingToMessageBus)));
  container.bind(ScopeConfigurationType).toConstant((scope) => scope.bind(Store).toSelf().asScoped());
  return container;
}

it('gives each mounted screen a store of its own and disposes it with the screen', () => {
  const stores: Store[] = [];
  const Screen = scopedContainer(function Screen() {
    stores.push(useContainer(Store));
    return null;
  });
  const container = application();
  const tree = (count: number) => (
    <ContainerProvider container={container}>
      {() => Array.from({ length: count }, (_, index) => <Screen key={index} />)}
    </ContainerProvider>
  );
  const { rerender } = render(tree(2));
  const [first, second] = stores;
  expect(first).not.toBe(second);

  // The index is the key, so going from two to one keeps the screen with key 0 and unmounts key 1,
  // whose effect cleanup disposes its scope.
  rerender(tree(1));
  expect(first!.dispose).not.toHaveBeenCalled();
  expect(second!.dispose).toHaveBeenCalledOnce();
});

it('shows a failed init as an error, tries again on demand, and disposes the view model at the end', async () => {
  const init = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined);
  const dispose = vi.fn();
  class Model {
    /**
     * `inject` throws a ResolutionError unless a container is building the object, so this default
     * rules out a plain `new Model()` in the test.
     */
    constructor(readonly store = inject(Store)) {}
    init = init;
    dispose = dispose;
  }
  function Screen() {
    const { loading, error, retry } = useViewModel(Model);
    return <button onClick={retry}>{error ? 'failed' : loading ? 'loading' : 'ready'}</button>;
  }
  const container = application();
  // Binds Store in the root as well, where `application()` has it only through the function for
  // scopes.
  container.bind(Store).toSelf();
  const { unmount } = render(<ContainerProvider container={container}>{() => <Screen />}</ContainerProvider>);

  await act(async () => {});
  // `getByText` throws when nothing matches, so this also checks that the rejected init has been
  // shown.
  const button = screen.getByText('failed');
  // The async `act` lets the promise of the second init settle and React render before the text is
  // read.
  await act(async () => button.click());
  expect(button.textContent).toBe('ready');
  unmount();
  // Every Model would share this mock, so the count covers the first attempt and the retry
  // together.
  expect(dispose).toHaveBeenCalledOnce();
});
