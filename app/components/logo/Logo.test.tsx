// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { Logo } from './Logo';

afterEach(cleanup);

test('the logo fills its parent up to its size, and keeps its proportions', () => {
  render(<Logo type="icon" size={80} />);
  const { width, maxWidth, aspectRatio } = getComputedStyle(screen.getByTestId('logo'));
  expect({ width, maxWidth }).toEqual({ width: '100%', maxWidth: '80px' });
  expect(Number.parseFloat(aspectRatio)).toBeCloseTo(76 / 43);
});

test('without a type there is nothing to see, but still a view', () => {
  render(<Logo />);
  expect(screen.getByTestId('logo').childElementCount).toBe(0);
});
