/*
 * Drives the services for modals, pickers, bottom sheets, overlays and banners through fake time
 * and a simulated back button. The button and the handler service are made anew for each test, and
 * the layer services under test register with that handler service. A press answers true while a
 * handler takes it and false once none is left, so a row of presses counts the handlers still
 * registered. The banner tests need the clock alone.
 */
import { BackHandlerService } from '@app/navigation/BackHandlerService';
import { BackPress } from '@platform/back-press/BackPress';
import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BannerStore } from '../banners/BannerStore';
import { __setHost, type BottomSheetHostRecord, BottomSheetService } from '../bottom-sheet/BottomSheetService';
import { ModalService } from '../modal/ModalService';
import { OverlaySlot } from '../overlay/OverlaySlot';
import { PickerService } from '../picker/PickerService';

const Content = () => null;
let button: BackPress;
let backHandlers: BackHandlerService;

beforeEach(() => {
  vi.useFakeTimers();
  button = new BackPress();
  backHandlers = new BackHandlerService(button);
});
// The fake clock replaces global timers, so it has to be handed back even after a failed test.
afterEach(() => void vi.useRealTimers());

it('replaces an open modal, and leaves no back handler of the first behind', () => {
  const modal = new ModalService(backHandlers);
  const onBack = vi.fn();
  modal.open({ component: Content, config: { onBack } });
  modal.open({ component: Content, props: { title: 'second' } });
  // The second `open` needs no `close` before it: its props simply take the place of the first
  // ones.
  expect(modal.props).toEqual({ title: 'second' });

  expect(button.press()).toBe(true);
  expect(modal.isOpen).toBe(false);
  // Two opens must leave one handler. A leftover from the first would answer this press, or call
  // its `onBack`.
  expect(button.press()).toBe(false);
  expect(onBack).not.toHaveBeenCalled();
});

it('lets a modal decide what the back button does', () => {
  const modal = new ModalService(backHandlers);
  const onBack = vi.fn();
  modal.open({ component: Content, config: { onBack } });
  button.press();
  expect(onBack).toHaveBeenCalledOnce();
  // With `onBack` given, a press only calls it. Closing is then up to the callback, and this one
  // does nothing.
  expect(modal.isOpen).toBe(true);
});

it('keeps one more back handler for a picker opened over a picker', () => {
  const picker = new PickerService(backHandlers);
  picker.open({ component: Content });
  picker.open({ component: Content });
  // The elements are evaluated from left to right: two opens, two handled presses, and a third
  // that finds no handler.
  expect([button.press(), button.press(), button.press()]).toEqual([true, true, false]);
  expect(picker.isOpen).toBe(false);
});

it('hands its host only the last of two sheets, and closes it with one press', () => {
  const publish = vi.fn();
  const sheet = new BottomSheetService({ publish }, backHandlers);
  const host = { setStateListener: vi.fn(), setConfig: vi.fn() } satisfies BottomSheetHostRecord;
  const leave = sheet[__setHost](host);
  const heard: string[] = [];
  // Immediate notification reports the current state on subscribing, which is the first 'closed'
  // in `heard`.
  sheet.addStateListener(['open', 'closed'], (state) => heard.push(state), { immediateNotification: true });

  sheet.open(Content, { name: 'first' });
  sheet.open(Content, { name: 'second' });
  expect(host.setConfig.mock.calls.map(([config]) => config.props.name)).toEqual(['first', 'second']);
  // Opening the first sheet publishes nothing. Only the second, opened while the first is still
  // there, does.
  expect(publish).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ value: { action: 'BottomSheetServiceMultipleOpen', value: undefined } }),
  );

  // The service gave the host this listener on joining. The test now plays the host and reports
  // states through it.
  const report = host.setStateListener.mock.calls[0]![0];
  for (const state of ['opening', 'open', 'closing', 'closed']) report(state);
  // Four states are reported, but the subscription names two, so 'opening' and 'closing' are
  // filtered out.
  expect(heard).toEqual(['closed', 'open', 'closed']);
  expect([button.press(), button.press()]).toEqual([true, false]);
  expect(sheet.isOpen).toBe(false);
  leave();
  sheet.open(Content);
  // The two opens above made two calls, so everything since then may add only one.
  expect(host.setConfig).toHaveBeenCalledTimes(3);
});

it('keeps an overlay that opens while the one before it fades out', () => {
  const overlay = new OverlaySlot(backHandlers);
  overlay.close();
  // A slot that has never shown anything stays undefined, which differs from the false after a
  // real close.
  expect(overlay.isOpen).toBeUndefined();
  overlay.openConfirmation({ title: 'first' });
  overlay.close();
  expect(overlay.isOpen).toBe(false);
  // The second overlay opens 200 ms into the fade of the first. The next 1000 ms would let a
  // leftover removal timer take the new one away.
  vi.advanceTimersByTime(200);
  overlay.openConfirmation({ title: 'second' });
  vi.advanceTimersByTime(1000);
  expect(overlay).toMatchObject({ isOpen: true, label: 'second' });
  expect([button.press(), button.press()]).toEqual([true, false]);
  vi.runAllTimers();
  // Closing keeps the component for the fade, and only the timers that follow drop it.
  expect(overlay.Component).toBeUndefined();
});

it('lets the back button cancel a confirmation as its button does', () => {
  const onCancel = vi.fn();
  const overlay = new OverlaySlot(backHandlers);
  overlay.openConfirmation({ onCancel });
  button.press();
  expect(onCancel).toHaveBeenCalledOnce();
  // The press ran `onCancel` but closed nothing, just as a modal with `onBack` stays open.
  expect(overlay.isOpen).toBe(true);
});

it('shows a banner for a watcher that is still computing', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const store = new BannerStore();
  // Order matters: MobX by default warns of a change outside an action only where the value is
  // observed, so the first autorun must already watch. Both run at once, and the second changes
  // the store while it is itself being computed.
  const stops = [autorun(() => void store.openCount), autorun(() => store.error({ message: 'offline' }))];
  expect(store.errorBanner.isOpen).toBe(true);
  expect(warn).not.toHaveBeenCalled();
  for (const stop of stops) stop();
  warn.mockRestore();
});

it('hides each banner after its own time, and never a lasting one that has replaced it', () => {
  const store = new BannerStore();
  store.error({ message: 'not saved' });
  vi.advanceTimersByTime(2000);
  store.show({ intent: 'calendar', component: Content, autoClose: true });
  // At 2000 ms both are open. At 3000 ms the error has gone, while the calendar banner is only
  // 1000 ms old.
  expect(store).toMatchObject({ openCount: 2, firstOpenBannerIntent: 'error' });
  vi.advanceTimersByTime(1000);
  expect(store.firstOpenBannerIntent).toBe('calendar');

  // Shown again without `autoClose`, the banner must also shed the timer of the one it replaces.
  store.show({ intent: 'calendar', component: Content });
  vi.advanceTimersByTime(10_000);
  expect(store.calendarBanner.isOpen).toBe(true);
  store.hideAll();
  expect(store.isVisible).toBe(false);
});
