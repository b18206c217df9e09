// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { LoggingToMessageBus } from '@app/core/logging/LoggingToMessageBus';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { type ComponentType, useEffect, useState } from 'react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { BannerGroup } from './banners/BannerGroup';
import { bannerServiceCoreInstance } from './banners/BannerStore';
import { OneItemBanner } from './banners/OneItemBanner';
import { BottomSheetService } from './bottom-sheet/BottomSheetService';
import { onDemand, preloadAll } from './feedback/onDemand';
import { LayerHosts } from './LayerHosts';
import { LayerTitle } from './layers/LayerTitle';
import { ModalService } from './modal/ModalService';
import { OverlayProvider, useOverlayContext } from './overlay/OverlayProvider';
import type { OverlaySlot } from './overlay/OverlaySlot';
import { PickerService } from './picker/PickerService';
import { SidePanelService } from './side-panel/SidePanelService';

/**
 * Set anew by `beforeEach` and by the effect of `Ride`, so a test may read these only while it
 * runs, not while its table of cases is built.
 */
let container: Container;
let overlay: OverlaySlot;
let logged: string[];

/**
 * Plays the screen beneath the layers. Its lap count shows both that it still takes presses and
 * that it kept its state, since a remount would start again at Lap 0.
 */
function Ride() {
  const context = useOverlayContext();
  // The `void` matters: an effect that returned the context would hand React something that it
  // takes for a cleanup function.
  useEffect(() => void (overlay = context), [context]);
  const [laps, setLaps] = useState(0);
  return <button onClick={() => setLaps(laps + 1)}>Lap {laps}</button>;
}

const Note = ({ text }: { readonly text: string }) => <p>{text}</p>;
/**
 * `getByText` throws when no element or more than one has the text, so each press also checks that
 * its button is there exactly once.
 */
const press = (text: string) => fireEvent.click(screen.getByText(text));

beforeEach(() => {
  // React reports errors that a boundary catches to the console, and several tests throw on
  // purpose.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const bus = new MessageBus();
  logged = [];
  // Subscribed before the first render, so that no failure of a layer is missed. Tests compare the
  // whole list, and an unexpected extra message fails them too.
  bus.subscribe(MessageTypes.WriteLog, ({ message }) => logged.push(message));
  container = new Container();
  container.bind(MessageBus).toConstant(bus);
  container.bind(TaggedLogger).toConstant(new TaggedLogger('test', new LoggingToMessageBus(bus)));
  // The same tree serves every test: banners, then the screen, then the layers. Tests that pick
  // the last of several matches rely on the layers coming after the screen.
  render(
    <ContainerProvider container={container}>
      {() => (
        <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
          <OverlayProvider>
            <BannerGroup />
            <Ride />
            <LayerHosts />
          </OverlayProvider>
        </SafeAreaInsetsContext>
      )}
    </ContainerProvider>,
  );
});

afterEach(() => {
  // Unmounts first, while the console is still silenced, and only then restores it.
  cleanup();
  vi.restoreAllMocks();
});

// Opens the same failing component through each kind of layer. The `overlay` row reads its
// variable inside the arrow function, because `Ride` fills it only after the table has been built.
it.each<[string, (component: ComponentType) => void]>([
  ['panel', (component) => container.get(SidePanelService).openPrimary(component)],
  ['sheet', (component) => container.get(BottomSheetService).open(component)],
  ['modal', (component) => container.get(ModalService).open({ component })],
  ['picker', (component) => container.get(PickerService).open({ component })],
  ['overlay', (component) => overlay.openCustom(component, {})],
])('a %s that throws shows its failure, and the screen beneath goes on', async (_layer, open) => {
  // Moves the count to 1 before the layer fails. Pressing Lap 1 at the end must then give Lap 2;
  // had the failure remounted the screen, there would be no Lap 1 to press.
  press('Lap 0');
  act(() =>
    open(() => {
      throw new Error('x is not a function');
    }),
  );
  expect(screen.getByRole('alert').textContent).toContain('This could not be shown');
  // The rider gets the general text; the message of the error goes to the log alone.
  expect(document.body.textContent).not.toContain('not a function');
  // A list of one element also proves that the failure is logged once, not again by an outer
  // boundary.
  expect(logged).toEqual([expect.stringContaining('x is not a function')]);

  press('Close');
  // The layer need not vanish at once after Close. `waitFor` would give up after a second by
  // default, so it gets more time here.
  await waitFor(() => expect(screen.queryByText('This could not be shown')).toBeNull(), { timeout: 4000 });
  press('Lap 1');
  expect(screen.getByText('Lap 2')).toBeTruthy();
});

it('leaves out a banner that throws, and the screen beneath goes on', () => {
  const component = () => {
    throw new Error('x is not a function');
  };
  // The banner service does not come from the container of the test, so a new container does not
  // reset it. The hiding is registered before the banner is shown, and so happens even if an
  // expectation fails.
  onTestFinished(() => bannerServiceCoreInstance().hide({ intent: 'sync' }));
  act(() => bannerServiceCoreInstance().show({ intent: 'sync', component }));
  expect(logged).toEqual([expect.stringContaining('x is not a function')]);
  press('Lap 0');
  expect(screen.getByText('Lap 1')).toBeTruthy();
});

it.each([undefined, () => undefined])('a notice comes into a region that is spoken, with the action %o', (onAction) => {
  // Collected before the notice is shown. A region that was mounted together with its text would
  // not be in this list, and the test would fail.
  const regions = [...document.querySelectorAll('[aria-live="polite"]')];
  onTestFinished(() => bannerServiceCoreInstance().hide({ intent: 'calendar' }));
  // The text of the region must equal the title exactly, so an action may not add any words of its
  // own to what is spoken.
  const props = { title: 'Workout Added', onAction };
  act(() => bannerServiceCoreInstance().show({ intent: 'calendar', component: OneItemBanner, props }));
  expect(regions.some((region) => region.textContent === 'Workout Added')).toBe(true);
});

it('a panel that opens behind a question leaves the focus there until the question has closed', async () => {
  act(() => container.get(ModalService).open({ component: Ride }));
  // The screen and the modal both show a `Ride` at Lap 0. The last match is the one in the modal,
  // because the layers are rendered after the screen.
  const lap = screen.getAllByText('Lap 0').at(-1)!;
  lap.focus();
  act(() => container.get(SidePanelService).openPrimary(LayerTitle, { text: 'Hill Reps' }));
  // Lets one round of timers pass, so that a panel which takes the focus with a short delay would
  // be caught. Without it the next check could pass too early.
  await new Promise((resolve) => setTimeout(resolve));
  expect(document.activeElement).toBe(lap);
  act(() => container.get(ModalService).close());
  // The panel is found by its accessible name, which is the text given to `LayerTitle`. The focus
  // that it did not get on opening must reach it now.
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('region', { name: 'Hill Reps' })));
});

it('gives new props only to the modal that they were meant for', () => {
  const modals = container.get(ModalService);
  act(() => modals.open({ component: Note, props: { text: 'Saving' } }));
  act(() => modals.updateModalProps({ component: Note, props: { text: 'Saved' } }));
  // Names a component that is not in the open modal. `Note` must keep the text Saved from the
  // update before.
  act(() => modals.updateModalProps({ component: Ride }));
  expect(screen.getByText('Saved')).toBeTruthy();
});

it('loads a panel again after its code did not arrive', async () => {
  // Only the first call fails. Try Again must therefore call `load` anew; keeping the rejected
  // promise would show the failure for good.
  const load = vi
    .fn<() => Promise<typeof Note>>()
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockResolvedValue(Note);
  act(() => container.get(SidePanelService).openPrimary(onDemand(load), { text: 'Hill Reps' }));
  await screen.findByText('It could not be loaded. Check your network, then try again.');
  press('Try Again');
  await screen.findByText('Hill Reps');
});

it('tells of a panel whose code is never answered, and shows it once it has arrived after all', async () => {
  // The fake clock spares the test a real wait of 30 seconds. It is put back when the test ends,
  // however it ends, because later tests wait in real time.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The `!` is sound because a promise runs its executor at once, so `arrive` is set before the
  // next line.
  let arrive!: (component: typeof Note) => void;
  const answer = new Promise<typeof Note>((resolve) => (arrive = resolve));
  act(() =>
    container.get(SidePanelService).openPrimary(
      onDemand(() => answer),
      { text: 'Hill Reps' },
    ),
  );
  // Advancing inside `act` makes React apply the updates that the timers cause before the text is
  // looked up.
  await act(() => vi.advanceTimersByTimeAsync(30_000));
  expect(screen.getByText('It could not be loaded. Check your network, then try again.')).toBeTruthy();
  // Both loads get the same promise. It is answered only after the failure has been shown, so Try
  // Again finds it resolved and can show the note.
  arrive(Note);
  press('Try Again');
  // Zero milliseconds are enough: the call lets waiting promise callbacks run, and nothing here
  // depends on more time passing.
  await act(() => vi.advanceTimersByTimeAsync(0));
  expect(screen.getByText('Hill Reps')).toBeTruthy();
});

it('shows a preloaded panel in its first render', async () => {
  const Preloaded = onDemand(async () => Note);
  await Preloaded.preload();
  act(() => container.get(SidePanelService).openPrimary(Preloaded, { text: 'Hill Reps' }));
  // `getByText` does not wait, unlike `findByText` above. A panel that first showed a loading
  // state would fail here.
  expect(screen.getByText('Hill Reps')).toBeTruthy();
});

it('loads panels ahead, past one that fails', async () => {
  // Calling `onDemand` is enough to enlist a loader for `preloadAll`, so the result is not kept.
  // The failing one comes first, to prove that the loader after it is still run and that
  // `preloadAll` itself does not reject.
  onDemand(() => Promise.reject(new Error('The network is gone')));
  const Preloaded = onDemand(async () => Note);
  await preloadAll();
  act(() => container.get(SidePanelService).openPrimary(Preloaded, { text: 'Hill Reps' }));
  expect(screen.getByText('Hill Reps')).toBeTruthy();
});

it('refuses missing props at compile time', () => {
  const panels = container.get(SidePanelService);
  // @ts-expect-error The note needs its text.
  panels.openPrimary(Note);
  const LateNote = onDemand(async () => Note);
  // @ts-expect-error The note needs its text.
  panels.openSlideOver(LateNote, {}, 'note');
  // @ts-expect-error The note has no title.
  panels.open('slideOut', { component: Note, props: { text: '', title: '' } });
  // @ts-expect-error The note needs its text.
  container.get(BottomSheetService).open(Note, undefined);
  // @ts-expect-error The note needs its text.
  container.get(ModalService).open({ component: Note });
  // @ts-expect-error The note needs its text.
  container.get(ModalService).updateModalProps({ component: Note, props: {} });
  // @ts-expect-error The note needs its text.
  container.get(PickerService).open({ component: Note });
  // @ts-expect-error The note needs its text.
  overlay.openCustom(Note, {});
});
