// @vitest-environment document
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import Button from './Button';
import ThemedButton from './ThemedButton';

// Several tests render a button with the same name, "a". Without unmounting in between, the lookup
// by name would find more than one and throw.
afterEach(cleanup);

/**
 * Throws unless exactly one button has the name, so the lookup is itself a check.
 */
const button = (name: string) => screen.getByRole('button', { name });

test('a button is announced by its text, or by the label that it is given', () => {
  render(
    <>
      <Button text="Save" />
      <ThemedButton text="x" accessibilityLabel="Close" />
      <Button icon="settings" accessibilityLabel="Settings" />
    </>,
  );
  for (const name of ['Save', 'Close', 'Settings']) expect(button(name)).toBeTruthy();
});

// All three buttons share one mock. The first two clicks must leave it untouched, so the single
// call at the end can only come from "On", whose `disabled` has no effect on a `Button`.
test('only isDisabled stops the presses of a Button; a ThemedButton is stopped by disabled', () => {
  const press = vi.fn();
  render(
    <>
      <Button text="Off" isDisabled onPress={press} />
      <ThemedButton text="Off too" disabled onPress={press} />
      <Button text="On" disabled onPress={press} />
    </>,
  );
  fireEvent.click(button('Off'));
  fireEvent.click(button('Off too'));
  expect(press).not.toHaveBeenCalled();
  expect(getComputedStyle(button('Off')).opacity).toBe('0.4');
  fireEvent.click(button('On'));
  expect(press).toHaveBeenCalledOnce();
});

test.each([
  [<Button text="a" isSquare size="medium" />, { width: '44px', minHeight: '44px' }],
  [<Button text="a" />, { minHeight: '44px', width: 'fit-content' }],
  [<ThemedButton text="a" isSquare level="small" />, { width: '24px', minHeight: '24px' }],
  [<ThemedButton text="a" stretch="wide" />, { minWidth: '200px' }],
])('measures %#', (element, expected) => {
  render(element);
  // Reads the inline style under each expected key and compares the values in the same order, so
  // for the small square button it compares 24px and 24px.
  expect(Object.keys(expected).map((name) => button('a').style[name as 'width'])).toEqual(Object.values(expected));
});

test('the icon stands on the side that was asked for', () => {
  render(
    <>
      <Button text="Next" icon="play" iconSide="right" />
      <ThemedButton text="Back" icon="play" />
    </>,
  );
  // The icon is drawn as a character of text, so its place in `textContent` shows its side:
  // something must follow "Next" and something must precede "Back".
  expect(button('Next').textContent).toMatch(/^Next./u);
  expect(button('Back').textContent).toMatch(/.Back$/u);
});
