// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { MemberRoles } from '@app/domain/member/MemberRoles';
import { MemberService } from '@app/domain/member/MemberService';
import { BackHandlerService } from '@app/navigation/BackHandlerService';
import { BackPress } from '@platform/back-press/BackPress';
import type { ScreenReader } from '@platform/screen-reader/browserScreenReader';
import { render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { __setHost, BottomSheetService, type BottomSheetStateListener } from '../bottom-sheet/BottomSheetService';
import { ModalService } from '../modal/ModalService';
import { PickerService } from '../picker/PickerService';
import { SidePanelService } from '../side-panel/SidePanelService';
import { AccessibilityService } from './AccessibilityService';
import { RequireRole, type RequireRoleProps } from './RequireRole';

const Content = () => null;

async function setUp(isReaderOn = false) {
  const backHandlers = new BackHandlerService(new BackPress());
  const bus = { publish: vi.fn() };
  const modal = new ModalService(backHandlers);
  const sheet = new BottomSheetService(bus, backHandlers);
  const panels = new SidePanelService(backHandlers, true);
  const picker = new PickerService(backHandlers);
  // Replaced when the service subscribes in its constructor; from then on a test can play the
  // screen reader through it.
  let changeReader: (isEnabled: boolean) => void = () => undefined;
  const reader: ScreenReader = {
    isEnabled: async () => isReaderOn,
    onChange: (listener) => {
      changeReader = listener;
      return () => undefined;
    },
    setEnabled: () => undefined,
  };
  const service = new AccessibilityService({ isDrawerOpen: false }, modal, sheet, panels, picker, bus, reader);
  // Gives the promise of `isEnabled` its turn. Its callback was queued first and so has run by the
  // time this continues: tests start with the reader state already known.
  await Promise.resolve();
  return { service, bus, modal, sheet, panels, picker, changeReader: (isOn: boolean) => changeReader(isOn) };
}

it('takes the focus from the screen while any layer is open', async () => {
  const { service, modal, sheet, panels, picker } = await setUp();
  let report: BottomSheetStateListener = () => undefined;
  // No sheet is rendered here, so a small host takes its place. It catches the listener of the
  // service, and the test reports states through `report`.
  sheet[__setHost]({ setStateListener: (listener) => void (report = listener), setConfig: () => undefined });
  // Pairs that open and close one layer each. The close methods are passed without their service,
  // so they must work unbound. The sheet reports `closing` rather than a closed state, because the
  // focus should return at that point already.
  const layers: [() => void, () => void][] = [
    [() => modal.open({ component: Content }), modal.close],
    [() => picker.open({ component: Content }), picker.close],
    [() => panels.openSlideOver(Content), panels.closeAll],
    [() => report('opening'), () => report('closing')],
  ];
  // The check at the start of each round also proves that the layer before it gave the focus back.
  // For the last layer, the `isViewFocused` check after the loop does this.
  for (const [open, close] of layers) {
    expect(service.isViewFocused).toBe(true);
    open();
    expect(service.isViewFocused).toBe(false);
    close();
  }
  // A custom state is no layer: it shows in `isCustomStateFocused`, while the screen keeps its
  // focus.
  service.setCustomStateFocused('play-pause', true);
  expect(service).toMatchObject({ isViewFocused: true, isCustomStateFocused: true });
});

it('reports each time that a screen reader is found on', async () => {
  const { service, bus, changeReader } = await setUp(true);
  // The first message comes from the answer at startup, without any change. Turning the reader off
  // adds none, and turning it on again makes two.
  expect(bus.publish).toHaveBeenCalledOnce();
  changeReader(false);
  expect(bus.publish).toHaveBeenCalledOnce();
  changeReader(true);
  expect(bus.publish).toHaveBeenCalledTimes(2);
  expect(service.isScreenReaderEnabled).toBe(true);
});

it('tells of a custom state only when it changes', async () => {
  const { service } = await setUp();
  const [key, listener] = [Symbol('intensity'), vi.fn()];
  const leave = service.addCustomStateListener(key, listener);
  const set = service.createCustomStateSetter(key);
  // The second `true` changes nothing and is not passed on, so three calls give two reports. The
  // `true` after `leave` must not arrive either.
  for (const isFocused of [true, true, false]) set(isFocused);
  leave();
  set(true);
  expect(listener.mock.calls).toEqual([[true], [false]]);
});

// With no roles asked for, the two modes differ: "any of none" is false and gives the fallback,
// while "every one of none" is true and gives the children. `isExclude` swaps the outcome, so an
// Admin gets the fallback where Admin is excluded. A `held` of null means signed out.
it.each<[held: string[] | null, props: Omit<RequireRoleProps, 'children'>, shown: string]>([
  [['Admin'], { roles: 'Admin' }, 'shown'],
  [['Admin'], { roles: ['MCT', 'Admin'] }, 'shown'],
  [['Admin'], { roles: ['MCT', 'Admin'], requireAll: true }, 'instead'],
  [['Admin'], { roles: 'Admin', isExclude: true }, 'instead'],
  [[], { roles: [] }, 'instead'],
  [[], { roles: [], requireAll: true }, 'shown'],
  // Signed out: the service still has the roles of the last member.
  [null, { roles: 'Admin' }, 'instead'],
  [null, { roles: 'Admin', isExclude: true }, 'shown'],
])('shows a piece to a member with the roles %j asked for %j: %s', (held, props, shown) => {
  const container = new Container();
  // For a signed-out member the id is null but the roles still say Admin. The component must go by
  // the id, or the last two rows would come out the other way round.
  const member = { memberId: held ? 7 : null, roles: new MemberRoles(held ?? ['Admin']) };
  container.bind(MemberService).toConstant(member as MemberService);
  const piece = render(
    <ContainerProvider container={container}>
      {() => (
        <RequireRole {...props} fallback="instead">
          shown
        </RequireRole>
      )}
    </ContainerProvider>,
  );
  // Compares the whole text, so showing the children and the fallback together would fail as well.
  expect(piece.container.textContent).toBe(shown);
});
