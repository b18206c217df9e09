// @vitest-environment document
import { Locale } from '@app/core/enumerations';
import { activateLanguage, loadLanguage } from '@app/core/translation/activeLanguage';
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { StatsGrid } from './StatsGrid';

// The active language outlives a test, so without the reset German would leak into the next one.
// Unmounting first means that no grid is left to react to the switch.
afterEach(async () => {
  cleanup();
  activateLanguage(await loadLanguage(Locale.English));
});

// The text entry shows that " / " is spoken as "out of", the numeric one that 30.5 gets its German
// comma.
it("speaks a figure as it is written: in the rider's language", async () => {
  activateLanguage(await loadLanguage(Locale.German));
  render(
    <StatsGrid
      entries={[
        { label: 'TSS', data: '72 / 80' },
        { label: 'Speed', data: 30.5, unit: 'km/h' },
      ]}
    />,
  );
  const spoken = screen.getAllByRole('listitem').map((item) => item.getAttribute('aria-label'));
  expect(spoken).toEqual(['TSS, 72 out of 80', 'Speed, 30,5 km/h']);
  // The unit sits in a nested element, and `textContent` joins it to the figure.
  expect(screen.getByTestId('stat:Speed').textContent).toBe('30,5 km/h');
});
