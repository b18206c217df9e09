// @vitest-environment document
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { observable, runInAction } from 'mobx';
import type { LayoutChangeEvent, LayoutRectangle } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
import { ErrorWrapper } from '../forms/ErrorWrapper';
import TextField from '../inputs/TextField';
import { Card } from './Card';
import { Loading } from './Loading';
import { isNullRect, useLayout } from './useLayout';

// Queries on screen search the whole document, so what one test rendered must be gone before the
// next.
afterEach(cleanup);

test('a field shows the first of its errors, as long as there is one', () => {
  const errors = observable.box<[string, string][]>([]);
  // Reads the box at each call, so a component that observes it while rendering draws again when
  // the errors change.
  const form = { getErrors: () => errors.get() };
  render(
    <ErrorWrapper viewModel={form} field="weight">
      <TextField label="Weight" />
    </ErrorWrapper>,
  );
  expect(screen.queryByTestId('errorMessage')).toBeNull();
  // The action makes the change in MobX, and act lets React finish drawing before the next
  // expectation.
  act(() =>
    runInAction(() =>
      errors.set([
        ['min', 'Too light'],
        ['step', 'Too exact'],
      ]),
    ),
  );
  expect(screen.getByTestId('errorMessage').textContent).toBe('Too light');
  act(() => runInAction(() => errors.set([])));
  expect(screen.queryByTestId('errorMessage')).toBeNull();
});

test('a field that is being saved says so', () => {
  // With no errors, the saved message cannot depend on one.
  const form = { getErrors: () => [] };
  render(
    <ErrorWrapper viewModel={form} field="weight" isSaving>
      <TextField label="Weight" />
    </ErrorWrapper>,
  );
  expect(screen.getByTestId('savedMessage').textContent).toBe('Saved');
});

test('presses reach what lies under a loading overlay', () => {
  render(<Loading label="Loading" />);
  expect(getComputedStyle(screen.getByRole('status')).pointerEvents).toBe('none');
});

test('a card is a button, whatever its caller says, and loses its border when asked', () => {
  const press = vi.fn();
  // Both ways of naming a role are passed, since Card has to drop the one and overwrite the other.
  render(
    <Card
      role="link"
      accessibilityRole="link"
      accessibilityLabel="Ride"
      borderColor="red"
      hideBorder
      onPress={press}
    />,
  );
  const card = screen.getByRole('button', { name: 'Ride' });
  fireEvent.click(card);
  expect(press).toHaveBeenCalledOnce();
  // A red border was asked for as well, so this shows that hideBorder wins.
  expect(getComputedStyle(card).borderTopWidth).toBe('0px');
});

test('a layout that changes nothing redraws nothing', () => {
  // The spy wraps the hook, so its calls count the draws.
  const draw = vi.fn(() => useLayout());
  const { result } = renderHook(draw);
  // The handler reads only nativeEvent.layout, so a bare object will do as the event.
  const layOut = (layout: LayoutRectangle) =>
    act(() => result.current[1]({ nativeEvent: { layout } } as LayoutChangeEvent));
  expect(isNullRect(result.current[0])).toBe(true);
  layOut({ x: 1, y: 2, width: 30, height: 40 });
  expect(result.current[0]).toEqual({ x: 1, y: 2, width: 30, height: 40 });
  const draws = draw.mock.calls.length;
  const before = result.current[0];
  layOut({ x: 1, y: 2, width: 30, height: 40 });
  // Compares identity: equal numbers in a new object must give back the old rectangle.
  expect(result.current[0]).toBe(before);
  // React may call a component once more before it finds that the state is unchanged, so one extra
  // draw is allowed.
  expect(draw.mock.calls.length - draws).toBeLessThanOrEqual(1);
});
