// @vitest-environment document
import { ModalService } from '@app/components/modal/ModalService';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { PickerContainer } from '@app/components/picker/PickerContainer';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import type { PostWorkoutDetectionCheck } from '@app/core/training/ftpDetection';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it, vi } from 'vitest';
import { KestrelWorkflowModal } from './KestrelWorkflowModal';
import { PostWorkoutDetectionBlock } from './PostWorkoutDetectionBlock';

vi.setConfig({ testTimeout: 60_000 });

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Renders the block together with the picker and the workflow modal, so that a press can be
 * followed through to what it opens. The delay is stored before rendering, so the block finds it
 * from the start.
 */
async function show(check: PostWorkoutDetectionCheck | null, delay: string | null = null) {
  // Only Date is replaced. Timers stay real, because the waiting helpers and the countdown's
  // interval depend on them, while the day counts are reckoned from a known moment.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2025-03-10T15:00:00Z') });
  const { container } = await openDeviceAlone();
  const settings = container.get(IMemberSettingServiceType);
  await settings.addOrUpdate(MemberSettingKey.KestrelDelay, delay, { sync: false });
  const onNext = vi.fn();
  const view = render(
    <ContainerProvider container={container}>
      {() => (
        <OverlayProvider>
          <PostWorkoutDetectionBlock check={check} projectedLevels={[]} onNext={onNext} />
          <PickerContainer />
          <KestrelWorkflowModal />
        </OverlayProvider>
      )}
    </ContainerProvider>,
  );
  return {
    container,
    onNext,
    // Read anew at each call, so it can be polled while the view changes.
    text: () => view.container.textContent,
    delay: () => settings.value(MemberSettingKey.KestrelDelay),
  };
}

/**
 * Waits for the text to appear before clicking, as a press may come ahead of the rendering that it
 * needs.
 */
const press = async (text: string) => fireEvent.click(await screen.findByText(text));
const found = (reason: number) => ({ detection: { reason, detection: { ftp: 260, projectedLevels: [] } } });
/**
 * In UTC the target is the midnight that begins 20 March. From 15:00 on 10 March that is 9 days
 * and 9 hours, hence "09 days" in the table.
 */
const waiting = { reason: 3, additionalData: { nextKestrelAvailability: '2025-03-20T12:00:00Z' } };

// The patterns are anchored, so they also check what is absent and in which order things stand:
// /^Next$/ means the button alone. The postponed offer ends 9 hours from now, which counts as
// tomorrow, while the returning one ended 15 hours ago and shows the offer under "Finish". With 3
// of 10 workouts done, 7 are left.
it.each<[string, PostWorkoutDetectionCheck | null, string | null, RegExp]>([
  ['no answer', null, null, /^Next$/],
  ['an offer', found(0), null, /^Kestrel Available!.*Remind Me Later$/],
  ['a postponed offer', found(0), '2025-03-11T00:00:00Z', /^Finish.*remind you tomorrow\.$/],
  ['a returning offer', found(0), '2025-03-10T00:00:00Z', /^FinishKestrel Available!/],
  ['a forced detection', found(2), null, /^Next$/],
  ['the specialty phase', { ...found(4), details: waiting }, null, /^Tidewise guides.*Next$/],
  ['a wait', { details: waiting }, null, /^NextNew Kestrel Detection available in.*09 days/],
  [
    'few rides',
    { details: { reason: 2, additionalData: { currentCount: 3, requiredCount: 10 } } },
    null,
    /^Next7 workouts away/,
  ],
  ['no weight', { details: { reason: 5 } }, null, /^NextKestrel Detection needs your weight/],
])('shows %s', async (_, check, delay, expected) => {
  expect((await show(check, delay)).text()).toMatch(expected);
});

// One week is stored as a date, 6 days and 9 hours ahead, and shown as 7 days. The preset choice,
// after the next workout, stores no date, so null is expected although the offer is gone.
it.each([
  ['In 1 Week', '2025-03-17T00:00:00.000Z', /^Finish.*remind you in 7 days\.$/],
  [null, null, /^Finish.*after your next workout\.$/],
])('postpones: %s', async (choice, stored, expected) => {
  const { text, delay } = await show(found(0));
  await press('Remind Me Later');
  if (choice) {
    fireEvent.click(await screen.findByDisplayValue('After my next workout'));
    await press(choice);
  }
  await press('Next');
  await waitFor(() => expect(delay()).toBe(stored));
  await waitFor(() => expect(text()).toMatch(expected));
});

// Two ways to leave the workflow without its own close control; both must still take the rider
// onwards.
it.each<[string, (modals: ModalService) => void]>([
  ['Back', (modals) => modals.onBack()],
  ['another modal', (modals) => modals.basic({ title: 'Something else' })],
])('leads on once when %s ends the workflow', async (_, leave) => {
  // A forced detection, so "Next" opens the workflow instead of calling onNext.
  const { container, onNext } = await show(found(2));
  const modals = container.get(ModalService);
  await press('Next');
  expect([modals.isOpen, onNext.mock.calls.length]).toEqual([true, 0]);
  act(() => leave(modals));
  // The workflow has already ended, so this further quit must not call onNext a second time.
  container.get(KestrelWorkflowOrchestrator).quit();
  expect(onNext).toHaveBeenCalledOnce();
});
