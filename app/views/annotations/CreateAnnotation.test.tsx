// @vitest-environment document
import { ModalContainer } from '@app/components/modal/ModalContainer';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { parseDay } from '@app/core/dates/StoredDay';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it, vi } from 'vitest';
import { CreateAnnotation } from './CreateAnnotation';

afterEach(cleanup);

it('time off says that it lasts one day until it has an end date, and a note never does', async () => {
  const { container } = await openDeviceAlone();
  render(
    <ContainerProvider container={container}>
      {() => (
        <OverlayProvider>
          <CreateAnnotation date={parseDay('2026-03-10')} onCreateSuccess={vi.fn()} />
          <ModalContainer />
        </OverlayProvider>
      )}
    </ContainerProvider>,
  );
  // queryByText returns null where getByText would throw, so a missing hint can be read as false.
  const saysOneDay = () => !!screen.queryByText('Without an end date, it lasts one day.');
  // The kinds are clicked one after another in the same form, and the hint is read right after
  // each click. Injury comes last, which leaves the hint visible for the steps below.
  const kinds = ['Notes', 'Time Off', 'Illness', 'Injury'].map((kind) => {
    fireEvent.click(screen.getByRole('radio', { name: kind }));
    return saysOneDay();
  });
  expect(kinds).toEqual([false, true, true, true]);
  fireEvent.click(screen.getByLabelText(/^End Date/, { selector: 'button' }));
  // The end date is set to the start date itself. The hint must still go, because it depends on
  // whether an end date is present, not on how long the annotation lasts.
  fireEvent.click(screen.getByLabelText('March 10, 2026'));
  expect(saysOneDay()).toBe(false);
});
