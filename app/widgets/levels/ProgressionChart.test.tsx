// @vitest-environment document
import { ProgressionId } from '@app/core/enumerations';
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import type { ZoneLevelRow } from './levelChartRows';
import { ProgressionChart } from './ProgressionChart';

// The tests share one document, so a chart left behind by one could be found by the queries of the
// next.
afterEach(cleanup);

it('writes the exact values of each bar for staff alone', () => {
  // The row holds just the fields this test needs, hence the cast further down.
  const row = { id: ProgressionId.Threshold, current: { value: 3.14, label: 'Threshold' }, highlighted: true };
  const show = (showDebug: boolean) =>
    render(<ProgressionChart levels={[row as ZoneLevelRow]} showDebug={showDebug} />);
  // The chart is removed between the two renders, so the last query sees only the one with
  // showDebug. getByText throws when nothing matches and so needs no expect.
  show(false);
  expect(screen.queryByText(/3\.14/)).toBeNull();
  cleanup();
  show(true);
  screen.getByText(/"level":3\.14/);
});

// getByRole throws unless exactly one element matches, so this checks the wording and that it
// occurs once.
it('says how a level has changed, once, where its bar is a button too', () => {
  const row = {
    id: ProgressionId.Threshold,
    initial: { value: 3.5, label: 'Threshold' },
    current: { value: 3.2, label: 'Threshold' },
  };
  render(<ProgressionChart levels={[row as ZoneLevelRow]} showInitial showDelta onZonePress={() => undefined} />);
  screen.getByRole('button', { name: 'Threshold, From 3.5 to 3.2' });
});
