// @vitest-environment document
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { CrashBoundary } from './CrashBoundary';

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

it('gives the rider a way to start again when a screen cannot be drawn', () => {
  // React also reports a caught render error on the console. The spy keeps that out of the test
  // output until afterEach restores it.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const crash = new Error('no such service');
  const Broken = () => {
    throw crash;
  };
  const onCrash = vi.fn();
  render(
    <CrashBoundary onCrash={onCrash}>
      <Broken />
    </CrashBoundary>,
  );
  // The very same error object has to arrive, and once, even if React renders the broken component
  // again before giving up.
  expect(onCrash).toHaveBeenCalledExactlyOnceWith(crash);
  expect(screen.getByRole('heading').textContent).toBe('Velantor ran into a problem');
  expect(screen.getByRole('button', { name: 'Try Again' })).toBeTruthy();
});
