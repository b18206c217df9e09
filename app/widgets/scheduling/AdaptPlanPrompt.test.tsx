// @vitest-environment document
import { ModalService } from '@app/components/modal/ModalService';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import type { EventChange } from '@app/domain/scheduling/schedulingFeedback';
import { NavigationService } from '@app/navigation/NavigationService';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { planInput } from '@testing/planPreviews';
import { openTestDevice } from '@testing/testDevice';
import { afterEach, expect, it, vi } from 'vitest';
import { AdaptPlanPrompt } from './AdaptPlanPrompt';

afterEach(cleanup);

/**
 * Opens the prompt on a test device and renders the modal it asked for. The default change is a
 * deletion, which leads to updateCustomPlan as long as StageEvents is empty.
 */
async function ask(StageEvents: unknown[], change: Omit<EventChange, 'customPlanId'> = { deletedEventId: 'race' }) {
  const { container } = await openTestDevice('http://127.0.0.1:1/');
  const blueprint = {
    fetchCustomPlan: vi.fn().mockResolvedValue({ StageEvents, Input: planInput() }),
    updateCustomPlan: vi.fn(),
    addRaceToCustomPlan: vi.fn(),
  };
  // The mocks are laid over the container's own BlueprintService, and this happens before the
  // prompt is fetched and used.
  Object.assign(container.get(BlueprintService), blueprint);
  const navigate = vi.spyOn(container.get(NavigationService), 'navigateToRootRoute').mockReturnValue();
  const modals = container.get(ModalService);
  container.get(AdaptPlanPrompt).openAdjustPlanModal({ customPlanId: 'plan', ...change });
  // Opening only hands a component and its props to the modal service, so the test has to render
  // them itself.
  const Modal = modals.component!;
  render(<ContainerProvider container={container}>{() => <Modal {...modals.props} />}</ContainerProvider>);
  return { blueprint, modals, navigate };
}

it('says when the plan could not be adapted, and lets the rider try again', { timeout: 60_000 }, async () => {
  const { blueprint, modals } = await ask([]);
  // Only the first call is refused. The second returns undefined, which counts as success and
  // closes the modal.
  blueprint.updateCustomPlan.mockRejectedValueOnce(new Error('refused'));
  fireEvent.click(screen.getByText('OK'));
  await screen.findByText('Request failed');
  expect(modals.isOpen).toBe(true);
  fireEvent.click(screen.getByText('OK'));
  await waitFor(() => expect(modals.isOpen).toBe(false));
  expect(blueprint.updateCustomPlan).toHaveBeenCalledTimes(2);
});

// A single entry in StageEvents is enough to send the change to the builder, whatever the entry
// holds.
it('leaves a plan with stage events to the plan builder', { timeout: 60_000 }, async () => {
  const { blueprint, modals, navigate } = await ask([{}]);
  fireEvent.click(screen.getByText('OK'));
  await waitFor(() => expect(modals.isOpen).toBe(false));
  expect(navigate).toHaveBeenCalledWith('blueprint', expect.objectContaining({ deletedEventId: 'race' }));
  expect(blueprint.updateCustomPlan).not.toHaveBeenCalled();
});

it('adds a race that was kept out of the plan until it was changed', { timeout: 60_000 }, async () => {
  // An update would normally refresh the plan, but this race is not in the plan's input, so it has
  // to be added instead.
  const { blueprint } = await ask([], { addedEventId: 'race', isUpdate: true });
  fireEvent.click(screen.getByText('OK'));
  // The mock gives back no plan id, so the prompt ends without saving a planned activity.
  await waitFor(() => expect(blueprint.addRaceToCustomPlan).toHaveBeenCalledWith('race'));
});
