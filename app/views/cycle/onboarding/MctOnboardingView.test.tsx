// @vitest-environment document
import { PickerContainer } from '@app/components/picker/PickerContainer';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { NavigationService } from '@app/navigation/NavigationService';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it, vi } from 'vitest';
import { MctOnboardingView } from './MctOnboardingView';

afterEach(cleanup);

/** The step that is sliding away and the step bar come first in the page. */
const press = async (name: string, role = 'button') =>
  fireEvent.click((await screen.findAllByRole(role, { name }, { timeout: 20_000 })).at(-1)!);

it('leads through its steps, and back to where the rider came from', { timeout: 60_000 }, async () => {
  // The spy is set on the same container that the view gets its navigation from, so it sees the
  // view's own call.
  const { container } = await openDeviceAlone();
  const goBack = vi.spyOn(container.get(NavigationService), 'goBack');
  render(
    <ContainerProvider container={container}>
      {() => (
        <>
          <MctOnboardingView />
          <PickerContainer />
        </>
      )}
    </ContainerProvider>,
  );
  // Each name is the title of a picker. The press opens it, the second option is chosen, and Next
  // can then be pressed because the step has its answer.
  for (const question of ['Period Type', 'Tracking Type', 'Birth Control']) {
    await press(question);
    await press('Placeholder 2', 'radio');
    await press('Next');
  }
  // The symptoms step has no picker, so Next works at once and leads to the overview.
  await press('Next');
  await press('Complete');
  // The second press stands for a double tap: it must not go back a second time, past the screen
  // the rider came from.
  await press('Complete');
  expect(goBack).toHaveBeenCalledOnce();
});
