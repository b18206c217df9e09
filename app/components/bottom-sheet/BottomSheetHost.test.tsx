// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { BackHandlerService } from '@app/navigation/BackHandlerService';
import { BackPress } from '@platform/back-press/BackPress';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BottomSheetHost } from './BottomSheetHost';
import { BottomSheetService } from './BottomSheetService';

const Note = ({ text }: { text: string }) => <p>{text}</p>;
let service: BottomSheetService;
let states: string[];
let text: () => string | null;
let pressOutside: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  // publish is a stub, needed because opening a sheet over an open one sends a message.
  service = new BottomSheetService({ publish: async () => undefined }, new BackHandlerService(new BackPress()));
  states = [];
  // Without immediateNotification the initial 'closed' is not recorded, so the list starts with
  // the first 'opening'.
  service.addStateListener('all', (state) => states.push(state));
  const container = new Container();
  container.bind(BottomSheetService).toConstant(service);
  const screen = render(<ContainerProvider container={container}>{() => <BottomSheetHost />}</ContainerProvider>);
  text = () => screen.container.textContent;
  pressOutside = () => void fireEvent.click(screen.getByTestId('bottomSheetBackdrop'));
});
afterEach(() => {
  // Unmounting comes before the real timers return, so that the host clears its timers while the
  // fake ones are still installed.
  cleanup();
  vi.useRealTimers();
});

/**
 * The change gets its own act, so that React has run its effects before the clock moves on.
 */
const run = (change: () => void, time: number) => {
  act(change);
  act(() => void vi.advanceTimersByTime(time));
};

it('reports each step of a sheet, and "closed" only when its content is gone', () => {
  let textWhenClosed: string | null = null;
  service.addStateListener('closed', () => (textWhenClosed = text()));
  run(() => service.open(Note, { text: 'Yellow day' }), 200);
  expect(text()).toBe('Yellow day');
  run(service.close, 199);
  expect(text()).toBe('Yellow day');
  // This step reaches 200 ms and unmounts the content; the effect that follows sets the timer for
  // 'closed', which the next step runs.
  run(() => undefined, 1);
  run(() => undefined, 1);
  expect(states).toEqual(['opening', 'open', 'closing', 'closed']);
  expect(textWhenClosed).toBe('');
});

it('shows what was opened last, also while the sheet before it still moves', () => {
  run(() => service.open(Note, { text: 'first' }), 100);
  // The first sheet's 'open' was due 100 ms into this step. It does not come, because the second
  // sheet restarts the timer, and 150 ms is too short for its own. The repeated 'opening' equals
  // the current state, so the listener is not told again.
  run(() => service.open(Note, { text: 'second' }), 150);
  run(service.close, 100);
  run(() => service.open(Note, { text: 'third' }), 1000);
  expect(text()).toBe('third');
  expect(states).toEqual(['opening', 'closing', 'opening', 'open']);
});

it.each<[what: string, answer: unknown, isOpen: boolean]>([
  ['closes', undefined, false],
  ['stays open', true, true],
])('%s when the callback for a press beside it answers %s', (_what, answer, isOpen) => {
  run(() => service.open(Note, { text: 'note' }, { onPressOutside: () => answer }), 200);
  // isOpen follows the service's config, so no time has to pass before the check.
  act(pressOutside);
  expect(service.isOpen).toBe(isOpen);
});

it('leaves a press beside it to the registered action', () => {
  const onPressOutside = vi.fn();
  service.registerComponentActions({ onPressOutside });
  run(() => service.open(Note, { text: 'note' }), 200);
  act(pressOutside);
  expect(onPressOutside).toHaveBeenCalledOnce();
  expect(service.isOpen).toBe(true);
});
