/*
 * Checks the fitted box in four cases, each decided by another bound: the window's width, the
 * window's height, a maximum height and a maximum width.
 */
import { expect, it } from 'vitest';
import { getViewDimensions } from './portraitSize';

it.each([
  [1080, 1920, {}, 1080, 1822.5],
  [1920, 1080, {}, 640, 1080],
  [1200, 1920, { maxHeight: 810 }, 480, 810],
  [1200, 1920, { maxWidth: 320 }, 320, 540],
])('fits a card of 16 to 27 into %d by %d within %j', (width, height, limit, fittedWidth, fittedHeight) => {
  const size = getViewDimensions(16 / 27, limit, { width, height });
  expect([size.width, size.height]).toEqual([expect.closeTo(fittedWidth), expect.closeTo(fittedHeight)]);
});
