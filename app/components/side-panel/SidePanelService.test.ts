/*
 * Runs SidePanelService with a real BackHandlerService and a back button pressed by code, so that
 * the stacks and their back handlers are checked together. A test builds its own set for a tablet
 * or a phone, opens panels and looks at what the service then holds or which onClose callbacks
 * ran. Time is faked, because a panel that was left stays in its stack until a delayed cleanup.
 */
import { BackHandlerService } from '@app/navigation/BackHandlerService';
import { BackPress } from '@platform/back-press/BackPress';
import { observable } from 'mobx';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SidePanelService } from './SidePanelService';

const Panel = () => null;

/**
 * The layout is passed in, so the device flag that is its default plays no part. The closed list
 * keeps the order in which onClose ran.
 */
function setUp(isTablet: boolean) {
  const button = new BackPress();
  const panels = new SidePanelService(new BackHandlerService(button), isTablet);
  const closed: string[] = [];
  const told = (name: string) => ({ onClose: () => void closed.push(name) });
  return { panels, closed, told, back: () => button.press() };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  { device: 'tablet', isTablet: true },
  { device: 'phone', isTablet: false },
])('on a $device, back undoes the newest opening, whatever its variant, and tells each panel once', ({ isTablet }) => {
  const { panels, closed, told, back } = setUp(isTablet);
  panels.openPrimary(Panel, {}, told('A'));
  panels.openSlideOut(Panel, {}, 'B', told('B'));
  panels.openPrimary(Panel, {}, told('C'));

  for (const left of [['C'], ['C', 'B'], ['C', 'B', 'A']]) {
    expect(back()).toBe(true);
    // A phone calls onClose only in the cleanup, 200 + 100 = 300 ms after the press; a tablet has
    // called it at once.
    vi.advanceTimersByTime(300);
    expect(closed).toEqual(left);
  }
  expect(back()).toBe(false);
  vi.runAllTimers();
  expect(closed).toHaveLength(3);
});

it('on a phone, shows a new panel at once while another slides out, and lets that one go', () => {
  const { panels, closed, told, back } = setUp(false);
  panels.openPrimary(Panel, {}, told('A'));
  // A phone has one stack, so the variant does not matter: A leaves although it was opened as
  // primary.
  panels.goBackVariant('slideOver');
  expect(closed).toEqual([]);
  expect(panels.mobilePanels).toHaveLength(1);
  panels.openSlideOver(Panel, {}, 'B', told('B'));
  expect(closed).toEqual(['A']);
  expect(panels.mobilePanels.map(({ key }) => key)).toEqual(['B']);
  // One panel is open and B is the only entry, so nothing lies above it to remove. The timer
  // started when A was left finds the same below.
  panels.cleanupMobileAfterAnimation();
  vi.runAllTimers();
  expect(closed).toEqual(['A']);
  expect(panels.mobileSidePanelIsOpen).toBe(true);

  panels.closeAll();
  panels.cleanupMobileAfterAnimation();
  vi.runAllTimers();
  expect(closed).toEqual(['A', 'B']);
  expect(back()).toBe(false);
});

it('on a tablet, keeps a panel that opens while the one before it still fades out', () => {
  const { panels } = setUp(true);
  panels.openPrimary(Panel, { name: 'A' });
  panels.goBackVariant('primary');
  // The cleanup is due at 300 ms, so A is still in the stack with active at -1. Opening B keeps
  // slice(0, 0) of that stack, and the late cleanup then keeps slice(0, 1), which is B.
  vi.advanceTimersByTime(100);
  panels.openPrimary(Panel, { name: 'B' });
  vi.runAllTimers();
  expect(panels.tabletPanels.primary).toMatchObject({ stack: [{ props: { name: 'B' } }], active: 0 });
});

it('on a tablet, does not open again what already shows beside the primary panels', () => {
  const { panels, back } = setUp(true);
  panels.openSlideOut(Panel, {}, 'FilterView');
  panels.openSlideOut(Panel, {}, 'FilterView');
  panels.openSlideOver(Panel, {}, 'FilterView');
  expect(panels.tabletLength('slideOut')).toBe(1);
  // Both columns hold this key, and the slide-over is searched first.
  expect(panels.getSidePanelMeta('FilterView').panelType).toBe('slideOver');
  expect(panels.getSidePanelMeta('other').panelType).toBe('primary');
  expect(panels.getSidePanelMeta().panelType).toBe('primary');
  expect([back(), back(), back()]).toEqual([true, true, false]);
});

it('on a tablet, closes a variant with all its back handlers, and all variants from the right', () => {
  const { panels, closed, told, back } = setUp(true);
  panels.openPrimary(Panel, {}, told('bottom'));
  panels.openPrimary(Panel, {}, told('top'));
  panels.openSlideOut(Panel, {}, 'out', told('out'));
  panels.openSlideOver(Panel, {}, 'over', told('over'));
  panels.closeAll();
  expect(closed).toEqual(['over', 'out', 'top']);
  expect(back()).toBe(false);
});

it('on a tablet, opens another screen only after the question of a form that stands beside', () => {
  const { panels } = setUp(true);
  panels.openPrimary(Panel, {});
  panels.openSlideOut(Panel, {}, 'form');
  let answer = () => {};
  // The slide-over is empty, so frontPanel is the form. The question stores leave instead of
  // calling it, as if the rider had not answered yet.
  panels.askBeforeLeaving(panels.frontPanel!, (leave) => (answer = leave));
  const openScreen = vi.fn();
  panels.leaveFor(openScreen);
  vi.runAllTimers();
  expect([panels.isTabletSlideOutOpen, openScreen.mock.calls.length]).toEqual([true, 0]);
  answer();
  vi.runAllTimers();
  expect([panels.isTabletPrimaryOpen, openScreen.mock.calls.length]).toEqual([false, 1]);
});

it('lets a caller allow the swipe while the panel is open', () => {
  const { panels } = setUp(false);
  const options = observable({ preventCloseSwipe: true });
  panels.openPrimary(Panel, {}, options);
  // An observable record is kept as it is; a plain one is copied on opening, and this change would
  // not reach the entry.
  options.preventCloseSwipe = false;
  expect(panels.mobilePanels[0]!.config.preventCloseSwipe).toBe(false);
});
