// @vitest-environment document
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { Logo } from './Logo';

// `getByTestId` throws when it finds two matches, so the logo of one test must be gone before the
// next.
afterEach(cleanup);

// `parseFloat` reads the leading number of the computed ratio, which must be near 76 / 43, about
// 1.767.
test('the logo has its own size unless its parent is narrower, and keeps its proportions', () => {
  render(<Logo type="icon" size={80} />);
  const { width, maxWidth, aspectRatio } = getComputedStyle(screen.getByTestId('logo'));
  expect({ width, maxWidth }).toEqual({ width: '80px', maxWidth: '100%' });
  expect(Number.parseFloat(aspectRatio)).toBeCloseTo(76 / 43);
});

test('without a type there is nothing to see, but still a view', () => {
  render(<Logo />);
  expect(screen.getByTestId('logo').childElementCount).toBe(0);
});
