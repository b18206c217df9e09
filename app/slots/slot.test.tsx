// @vitest-environment document
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { slot } from './slot';

afterEach(cleanup);

test('a binding takes the place of an earlier one, also once that has been loaded', async () => {
  const Place = slot('Place');
  Place.bindTo(async () => () => 'Before');
  await Place.preload();
  // The first component has already been loaded here, so swapping the loader is not enough:
  // `bindTo` must also make the slot forget what it holds.
  Place.bindTo(async () => () => 'Now');
  render(<Place />);
  await screen.findByText('Now');
  expect(screen.queryByText('Before')).toBeNull();
});
