// @vitest-environment document
import { OnlineService } from '@app/api/OnlineService';
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { backPress } from '@platform/back-press/BackPress';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Analytics } from '../analytics/Analytics';
import { SidePanelHost } from '../LayerHosts';
import { OverlayContainer } from '../overlay/OverlayContainer';
import { OverlayProvider } from '../overlay/OverlayProvider';
import { ISidePanelServiceType } from '../side-panel/ISidePanelService';
import { SidePanelService } from '../side-panel/SidePanelService';
import { SidePanelForm } from './SidePanelForm';
import { useForm } from './useForm';
import { useSidePanelState } from './useSidePanelState';

const initialValues = { text: 'Easy spin' };
let panels: SidePanelService;

/**
 * A panel with one field. The test passes in `save`, and so decides when and how a submission
 * ends.
 */
function Note({ save }: { readonly save: () => Promise<boolean> }) {
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  const form = useForm({ initialValues, onSubmit: () => runFormSubmitFn(save) });
  const button2 = { text: 'Save', onPress: () => void form.submit() };
  return (
    <SidePanelForm
      title="Edit Note"
      formState={form}
      sidePanelState={sidePanelState}
      footer={{ type: 'success-only', button2 }}
    >
      <input
        aria-label="Text"
        value={form.values.text}
        onChange={({ target }) => form.change({ text: target.value })}
      />
    </SidePanelForm>
  );
}

beforeEach(() => {
  // Installed before rendering, so that timers started by the components are fake ones that `pass`
  // can run.
  vi.useFakeTimers();
  const container = new Container();
  // Components ask for the interface type and the tests for the class; the alias leads both to the
  // service.
  container.bind(ISidePanelServiceType).toAlias(SidePanelService);
  container.bind(OnlineService).toConstant({ isOnline: true } as OnlineService);
  container.bind(Analytics).toConstant({ logClickEvent: async () => undefined } as unknown as Analytics);
  panels = container.get(SidePanelService);
  render(
    <ContainerProvider container={container}>
      {() => (
        <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
          <OverlayProvider>
            <SidePanelHost />
            <OverlayContainer />
          </OverlayProvider>
        </SafeAreaInsetsContext>
      )}
    </ContainerProvider>,
  );
});
// Unmounting comes first, while the fake timers are still installed, so that a timer started under
// them is also cleared under them.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const open = (save = async () => true) => act(() => panels.openPrimary(Note, { save }));
const type = (text: string) => fireEvent.change(screen.getByLabelText('Text'), { target: { value: text } });
/**
 * The async `act` lets promises set off by the click settle, so a save that resolves at once has
 * ended when `press` returns.
 */
const press = (name: string) => act(async () => void fireEvent.click(screen.getByRole('button', { name })));
const goBack = () => act(async () => void backPress.press());
/**
 * `queryByText` gives null where `getByText` would throw, so this can also confirm that no
 * question is shown.
 */
const isAsked = () => screen.queryByText('What you changed in “Edit Note” has not been saved.') !== null;
const canSave = () => screen.getByRole('button', { name: 'Save' }).getAttribute('aria-disabled') !== 'true';
const pass = () => act(() => void vi.advanceTimersByTime(1000));

it('asks before changes are left behind, however the rider leaves', async () => {
  open();
  type('Legs of lead');
  // The rounds share one panel: each "Keep Editing" must leave it open with its text intact, or
  // the next way of leaving would have nothing to ask about.
  for (const leave of [goBack, () => press('Close'), () => press('exit side panel')]) {
    await leave();
    expect([isAsked(), panels.isTabletPrimaryOpen]).toEqual([true, true]);
    await press('Keep Editing');
    pass();
    expect(screen.getByLabelText<HTMLInputElement>('Text').value).toBe('Legs of lead');
  }
  await goBack();
  await press('Discard Changes');
  expect(panels.isTabletPrimaryOpen).toBe(false);
});

it('has the browser ask before a reload takes changes, until they are saved', async () => {
  // `fireEvent` returns false when a listener has called `preventDefault`, which is how a page
  // makes the browser ask. The event has to be cancelable for that to register.
  const isHeldUp = () => !fireEvent(window, new Event('beforeunload', { cancelable: true }));
  open();
  expect(isHeldUp()).toBe(false);
  type('Legs of lead');
  expect(isHeldUp()).toBe(true);
  await press('Save');
  expect(isHeldUp()).toBe(false);
});

it('lets go of a form that says what it said before, or that was saved', async () => {
  open();
  type('Legs of lead');
  // Back at the initial text, the form no longer counts as changed, so going back closes the panel
  // without a question.
  type('Easy spin');
  await goBack();
  expect([isAsked(), panels.isTabletPrimaryOpen]).toEqual([false, false]);
  pass();

  open();
  type('Legs of lead');
  expect(canSave()).toBe(true);
  await press('Save');
  expect(canSave()).toBe(false);
  await goBack();
  expect([isAsked(), panels.isTabletPrimaryOpen]).toEqual([false, false]);
});

it('asks again for what was typed after a save, and after one that failed', async () => {
  // The first save fails and every later one succeeds, so the same panel goes through both cases.
  const save = vi
    .fn<() => Promise<boolean>>()
    .mockRejectedValueOnce(new Error('Request failed'))
    .mockResolvedValue(true);
  open(save);
  type('Legs of lead');
  await press('Save');
  await goBack();
  expect(isAsked()).toBe(true);
  await press('Keep Editing');
  pass();

  await press('Save');
  // This is the text the form was opened with, but "Legs of lead" has been saved since. The
  // comparison is with the saved text, so the old one counts as a change.
  type('Easy spin');
  expect(canSave()).toBe(true);
  await goBack();
  expect(isAsked()).toBe(true);
});

it('withdraws its question when a save that was under way succeeds', async () => {
  // Receives the `resolve` of the pending save once "Save" is pressed; until then it does nothing.
  let succeed = (_saved: boolean) => {};
  open(() => new Promise<boolean>((resolve) => (succeed = resolve)));
  type('Legs of lead');
  await press('Save');
  await goBack();
  expect(isAsked()).toBe(true);
  await act(async () => succeed(true));
  pass();
  // The question goes away without an answer, and the panel stays open, since a finished save does
  // not itself leave it.
  expect([isAsked(), panels.isTabletPrimaryOpen]).toEqual([false, true]);
});
