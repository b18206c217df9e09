// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { OpenPanel } from './PanelContent';
import { type PanelEntry, SidePanelService } from './SidePanelService';
import { useHasLeft } from './useHasLeft';

it('knows where the rider is, also when the component has gone before its panel', () => {
  const container = new Container();
  const panels = container.get(SidePanelService);
  // Renders the hook as if inside the given panel, or in none for null, and returns the function
  // it produced.
  const askFrom = (panel: PanelEntry | null = null) => {
    const { result, unmount } = renderHook(useHasLeft, {
      wrapper: ({ children }) => (
        <ContainerProvider container={container}>
          {() => <OpenPanel value={panel}>{children}</OpenPanel>}
        </ContainerProvider>
      ),
    });
    // Unmounting first shows that the function still answers after its component has gone, as when
    // a late reply arrives.
    unmount();
    return result.current;
  };
  const hasLeftScreen = askFrom();
  expect(hasLeftScreen()).toBe(false);
  panels.openPrimary(() => null, {});
  const hasLeftPanel = askFrom(panels.frontPanel);
  expect([hasLeftScreen(), hasLeftPanel()]).toEqual([true, false]);
  panels.closePrimary();
  // The same kind of panel opens again, but as a new entry. The function remembers the old entry,
  // so the rider counts as having left.
  panels.openPrimary(() => null, {});
  expect(hasLeftPanel()).toBe(true);
});
