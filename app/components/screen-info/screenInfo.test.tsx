// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { act, render } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ScreenInfoContainer } from './ScreenInfoContainer';
import { UIStore } from './UIStore';

/**
 * Setting the size alone announces nothing, so the event has to follow. `act` applies the React
 * updates that it causes before the test reads on.
 */
function resize(width: number, height: number) {
  Object.assign(window, { innerWidth: width, innerHeight: height });
  act(() => void window.dispatchEvent(new Event('resize')));
}

test('the screen information follows the window while it is shown, the form factor stays', () => {
  const container = new Container();
  container.bind(UIStore).toSelf().asSingleton();
  const store = container.get(UIStore);
  // Read before any resize, to be compared with the value afterwards.
  const { isTablet } = store.screenInfo;
  const shown = render(<ContainerProvider container={container}>{() => <ScreenInfoContainer />}</ContainerProvider>);

  // 1180 is past the bound of 840 and below that of 1200, hence 'lg'.
  resize(1180, 820);
  expect(store.screenInfo).toMatchObject({
    isLandscape: true,
    isPortrait: false,
    breakpoint: 'lg',
    dimensions: { width: 1180 },
  });
  // 340 is below the first bound, 360, hence 'xs'.
  resize(340, 700);
  expect(store.screenInfo).toMatchObject({ isLandscape: false, isPortrait: true, breakpoint: 'xs', isTablet });

  shown.unmount();
  // Unmounting ended the subscriptions, so this size, which gave 'lg' before, no longer reaches
  // the store.
  resize(1180, 820);
  expect(store.screenInfo.breakpoint).toBe('xs');
});

test('the on-screen keyboard does not turn a window, but another half of the screen does', () => {
  // The store subscribes to nothing by itself, so without the container component the test feeds
  // it sizes directly.
  const store = new UIStore();
  const setHeight = (height: number) =>
    store.updateScreenInfo({ screen: { width: 390, height: 844 }, window: { width: 390, height } });
  // Gives the store a full window of 390 by 844 to measure later heights against.
  setHeight(844);
  const field = document.body.appendChild(document.createElement('input'));
  onTestFinished(() => field.remove());
  field.focus();
  // Taken by itself, 390 by 360 would be landscape. While a field has the focus, the store keeps
  // 844 as the full height, yet reports 360 as the current one.
  setHeight(360);
  expect(store.screenInfo).toMatchObject({ isPortrait: true, dimensions: { height: 360 } });
  // The field keeps its place as the active element while the rider arranges the windows.
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  onTestFinished(() => hasFocus.mockRestore());
  // Without the focus the shorter window counts as the full one, and 390 is wider than 380.
  setHeight(380);
  expect(store.screenInfo.isLandscape).toBe(true);
});
