// @vitest-environment document
import { render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { Container } from './Container';
import { ContainerProvider } from './ContainerProvider';
import { ScopeConfigurationType, scopedContainer } from './scopedContainer';
import { useContainer } from './useContainer';

class Store {
  /**
   * A field, so each instance has a mock of its own and the calls of two stores are counted apart.
   */
  dispose = vi.fn();
}

it('gives each mounted screen a store of its own and disposes it with the screen', () => {
  const stores: Store[] = [];
  const Screen = scopedContainer(function Screen() {
    stores.push(useContainer(Store));
    return null;
  });
  const container = new Container();
  // `createScreenScope` gets this function from the parent and runs it on each new scope, so Store
  // is bound there and not in the root.
  container.bind(ScopeConfigurationType).toConstant((scope) => scope.bind(Store).toSelf().asScoped());
  const tree = (count: number) => (
    <ContainerProvider container={container}>
      {() => Array.from({ length: count }, (_, index) => <Screen key={index} />)}
    </ContainerProvider>
  );
  const { rerender } = render(tree(2));
  // Taken before the rerender, because a screen pushes its store again with each further render.
  const [first, second] = stores;
  expect(first).not.toBe(second);

  rerender(tree(1));
  expect(first!.dispose).not.toHaveBeenCalled();
  expect(second!.dispose).toHaveBeenCalledOnce();
});
