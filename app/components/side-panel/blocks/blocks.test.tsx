// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Analytics } from '../../analytics/Analytics';
import { ISidePanelServiceType, type SidePanelVariant } from '../ISidePanelService';
import { BasicSidePanel, type BasicSidePanelProps } from './BasicSidePanel';
import { simDeviceNameParser, testIdParser } from './labelParsers';

/**
 * `vi.mock` is moved above the imports, so the object its factory uses has to be hoisted with it.
 */
const device = vi.hoisted(() => ({ isTablet: false }));
vi.mock('@platform/device/startFlags', () => ({
  // A getter lets each test switch the device after the import, since the header reads the flag
  // while rendering. Constants computed when a module loads, such as `LAYOUT_SPACING`, keep the
  // phone's value.
  get isTablet() {
    return device.isTablet;
  },
  isAndroid: true,
  isIOS: false,
}));

let panelType: SidePanelVariant;
const panels = {
  isTabletPrimaryOpen: true,
  // Reads the variable when called, so a test must set `panelType` before it calls `show`.
  getSidePanelMeta: () => ({ panelType }),
  leave: vi.fn(),
  leaveAll: vi.fn(),
  leaveFor: vi.fn(),
};

// Mocks and flags are shared by all tests here, so each one starts again from a phone with a
// primary panel open.
beforeEach(() => {
  vi.clearAllMocks();
  panelType = 'primary';
  panels.isTabletPrimaryOpen = true;
  device.isTablet = false;
});
afterEach(cleanup);

/**
 * Builds a fresh container for each call and binds the fake service and a silent analytics, then
 * renders the panel inside it.
 */
function show(props: BasicSidePanelProps) {
  const container = new Container();
  container.bind(ISidePanelServiceType).toConstant(panels);
  container.bind(Analytics).toConstant({ logClickEvent: async () => undefined } as unknown as Analytics);
  render(<ContainerProvider container={container}>{() => <BasicSidePanel {...props} />}</ContainerProvider>);
}

const press = (testID: string) => fireEvent.click(screen.getByTestId(testID));
const save = () => ({ text: 'Save', onPress: vi.fn() });

test('on a phone the header leads back', () => {
  show({ title: 'Add Event' });
  expect(screen.getByTestId('addeventHeader').textContent).toBe('Add Event');
  press('leftArrowIcon');
  expect(panels.leave).toHaveBeenCalledExactlyOnceWith('primary');
});

// The second value is the argument list of the single expected call: empty for a primary panel,
// which leaves everything, and "slideOut" for one that closes only its own kind.
test.each([
  ['primary', []],
  ['slideOut', ['slideOut']],
] as const)('on a tablet the header of a %s panel leaves all panels, or those of %j', (variant, left) => {
  device.isTablet = true;
  panelType = variant;
  show({ title: 'Filters' });
  press('primaryButton');
  expect(panels.leaveAll.mock.calls).toEqual([left]);
});

// `beforeEach` leaves a primary panel open, so the header counts on it and offers no way out of
// its own.
test('on a tablet a panel that slides over has neither back nor close', () => {
  device.isTablet = true;
  panelType = 'slideOver';
  show({ title: 'Filters' });
  expect(screen.queryByRole('button')).toBeNull();
});

test('on a tablet a panel that slides over nothing can be closed', () => {
  device.isTablet = true;
  panelType = 'slideOver';
  // Has to come before `show`, because the header reads this flag only at its first render.
  panels.isTabletPrimaryOpen = false;
  show({ title: 'Edit Block' });
  press('primaryButton');
  expect(panels.leaveAll).toHaveBeenCalledOnce();
});

test('the footer goes back after telling its caller, in the variant that holds the panel', () => {
  panelType = 'slideOut';
  // The check runs inside the callback, at the moment the caller is told. Checking after the press
  // could not show which of the two came first.
  const onBack = vi.fn(() => expect(panels.leave).not.toHaveBeenCalled());
  show({ footer: { type: 'back-only', onBack } });
  press('backFooterButton');
  expect(onBack).toHaveBeenCalledOnce();
  expect(panels.leave).toHaveBeenCalledExactlyOnceWith('slideOut');
});

// Two things are checked: the press does not reach the caller, and a screen reader learns that the
// button is busy.
test('while a form is submitted its button is busy and takes no second press', () => {
  const button2 = save();
  show({ footer: { type: 'back-and-success', button2 }, submissionStatus: 'submitting' });
  press('saveFooterButton');
  expect(button2.onPress).not.toHaveBeenCalled();
  expect(screen.getByTestId('saveFooterButton').getAttribute('aria-busy')).toBe('true');
});

test('after success the footer says so, and a caller can override its button', () => {
  // `props` disables the button although the status is already "success", so the missing call
  // below comes from the caller's override.
  const button2 = { ...save(), props: { isDisabled: true } };
  show({ footer: { type: 'success-only', button2 }, submissionStatus: 'success' });
  expect(screen.getByTestId('savedMessage')).toBeTruthy();
  press('saveFooterButton');
  expect(button2.onPress).not.toHaveBeenCalled();
});

test('a panel that loads has no footer', () => {
  show({ loading: true, footer: { type: 'success-only', button2: save() } });
  expect(screen.queryByTestId('saveFooterButton')).toBeNull();
});

// Whitespace inside the label goes too, line breaks included, while the suffix keeps its capitals.
// The device name is cut at the first "#", leaving the space before it; a "#" with nothing after
// it does not match and stays.
test('automation ids come from labels, and simulated devices lose their numbers', () => {
  expect(testIdParser(' Add \n Event ', 'Header')).toBe('addeventHeader');
  expect(simDeviceNameParser('Trainer #12#3')).toBe('Trainer ');
  expect(simDeviceNameParser('Trainer #')).toBe('Trainer #');
});
