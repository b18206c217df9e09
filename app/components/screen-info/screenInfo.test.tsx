// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { act, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ScreenInfoContainer } from './ScreenInfoContainer';
import { UIStore } from './UIStore';

function resize(width: number, height: number) {
  Object.assign(window, { innerWidth: width, innerHeight: height });
  act(() => void window.dispatchEvent(new Event('resize')));
}

test('the screen information follows the window while it is shown, the form factor stays', () => {
  const container = new Container();
  container.bind(UIStore).toSelf().asSingleton();
  const store = container.get(UIStore);
  const { isTablet } = store.screenInfo;
  const shown = render(<ContainerProvider container={container}>{() => <ScreenInfoContainer />}</ContainerProvider>);

  resize(1180, 820);
  expect(store.screenInfo).toMatchObject({
    isLandscape: true,
    isPortrait: false,
    breakpoint: 'lg',
    dimensions: { width: 1180 },
  });
  resize(340, 700);
  expect(store.screenInfo).toMatchObject({ isLandscape: false, isPortrait: true, breakpoint: 'xs', isTablet });

  shown.unmount();
  resize(1180, 820);
  expect(store.screenInfo.breakpoint).toBe('xs');
});

test('the on-screen keyboard does not turn a tablet', () => {
  const store = new UIStore();
  const screen = { width: 820, height: 1180 };
  store.updateScreenInfo({ screen, window: { width: 820, height: 1100 } });
  expect(store.screenInfo.isPortrait).toBe(true);
  store.updateScreenInfo({ screen, window: { width: 820, height: 640 } });
  expect(store.screenInfo).toMatchObject({ isPortrait: true, dimensions: { height: 640 } });
});
