// @vitest-environment document
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Stepper } from './Stepper';

afterEach(() => {
  // Unmounting comes before the real clock returns, so a repeat still running is cleared on the
  // fake clock that started it.
  cleanup();
  vi.useRealTimers();
});

test('a held button steps at once, then repeats and speeds up, until it is released or gone', () => {
  vi.useFakeTimers();
  const steps: number[] = [];
  const { unmount } = render(<Stepper onValueChange={(step) => steps.push(step)} />);
  const plus = screen.getByTestId('plusButton');
  fireEvent.mouseDown(plus);
  expect(steps).toEqual([1]);
  // Six repeats fit into 1200 ms at 200 ms each: four of 1, then two of 5.
  act(() => void vi.advanceTimersByTime(1200));
  fireEvent.mouseUp(plus);
  // The click that ends a press must not count as another step.
  fireEvent.click(plus);
  act(() => void vi.advanceTimersByTime(1000));

  fireEvent.mouseDown(screen.getByTestId('minusButton'));
  // Unmounting while the button is held must end the repeat, so only the first -1 is recorded.
  unmount();
  vi.advanceTimersByTime(1000);
  expect(steps).toEqual([1, 1, 1, 1, 1, 5, 5, -1]);
});
