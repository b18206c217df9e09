// @vitest-environment document
import { UpdateSelection } from '@app/domain/scheduling/UpdateSelection';
import { backPress } from '@platform/back-press/BackPress';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ConfirmationScreenRecurringOption } from '../overlay/ConfirmationScreenRecurringOption';
import { Checkbox } from './Checkbox';
import { MultiLineInput } from './MultiLineInput';
import { ProgressBar } from './ProgressBar';
import { RadioGroup } from './RadioGroup';
import { SingleOptionButton } from './SingleOptionButton';
import TextField from './TextField';
import { Tooltip, TooltipText } from './Tooltip';
import { TooltipTriggerIcon } from './TooltipTriggerIcon';

// The tests share one document and `screen` searches all of it, so a field left mounted would be
// found by the next test.
afterEach(cleanup);

test('a press on the label means the input, unless the field is locked', () => {
  render(
    <>
      <TextField label="Weight" />
      <TextField label="Email" editable={false} />
    </>,
  );
  fireEvent.click(screen.getByText('Weight'));
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Weight' }));
  // Focus staying on the first field shows that the locked one did not take it.
  fireEvent.click(screen.getByText('Email'));
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Weight' }));
});

test('the return key leaves a field, and starts a new line in one of several lines', async () => {
  render(
    <>
      <TextField label="Weight" />
      <MultiLineInput label="Notes" />
    </>,
  );
  const [weight, notes] = screen.getAllByRole('textbox') as [HTMLElement, HTMLElement];
  weight.focus();
  fireEvent.keyDown(weight, { key: 'Enter' });
  // The blur may come after the key event has been handled, so it is awaited.
  await waitFor(() => expect(document.activeElement).toBe(document.body));
  notes.focus();
  // `fireEvent` returns false if a handler prevented the default action. True means the browser is
  // free to insert the new line.
  expect(fireEvent.keyDown(notes, { key: 'Enter' })).toBe(true);
  expect(document.activeElement).toBe(notes);
});

test('a field for numbers takes the digits of all keyboards, and disturbs no input method that is composing', () => {
  const change = vi.fn();
  render(<TextField label="Weight" inputMode="decimal" onChangeText={change} />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  // Arabic, Persian and full-width digits arrive as ASCII, and their decimal signs as a point. A
  // plain comma is passed on as typed; `NumberInput` replaces it when the field is left.
  for (const [typed, number] of Object.entries({
    '٧١٫٥': '71.5',
    '۷۲٫۵': '72.5',
    '７３．５': '73.5',
    '74,5': '74,5',
  })) {
    fireEvent.input(field, { target: { value: typed } });
    expect(change).toHaveBeenLastCalledWith(number);
  }
  // Forgets the calls of the loop, so the checks below count only the composed input.
  change.mockClear();
  fireEvent.input(field, { target: { value: '７５' }, isComposing: true });
  // During composition the text in the field must stay untouched and no change may be reported.
  expect([field.value, change.mock.calls]).toEqual(['７５', []]);
  fireEvent.compositionEnd(field);
  // The end of the composition converts the text and reports it exactly once.
  expect([field.value, change.mock.calls]).toEqual(['75', [['75']]]);
});

test('a check box flips by itself and follows its caller', () => {
  const change = vi.fn();
  const { rerender } = render(<Checkbox label="Outside" onChange={change} />);
  const box = screen.getByRole('checkbox', { name: 'Outside' });
  // No `isChecked` is given here, so the box has to flip on its own.
  fireEvent.click(box);
  expect(change).toHaveBeenCalledExactlyOnceWith(true);
  expect(box.getAttribute('aria-checked')).toBe('true');
  rerender(<Checkbox label="Outside" onChange={change} isChecked />);
  // The box was already checked by its own press. Passing true and then false shows that a later
  // value from the caller replaces that state.
  rerender(<Checkbox label="Outside" onChange={change} isChecked={false} />);
  expect(box.getAttribute('aria-checked')).toBe('false');
});

test('a caller that handles the press decides what the box shows', () => {
  const change = vi.fn();
  const press = vi.fn();
  // With an `onPress`, the box neither flips nor calls `onChange`; the handler alone is told.
  render(<Checkbox label="Red" onChange={change} onPress={press} />);
  fireEvent.click(screen.getByRole('checkbox'));
  expect(press).toHaveBeenCalledOnce();
  expect(change).not.toHaveBeenCalled();
  expect(screen.getByRole('checkbox').getAttribute('aria-checked')).toBe('false');
});

test('a disabled check box stays as it is', () => {
  const change = vi.fn();
  render(<Checkbox label="Outside" disabled onChange={change} />);
  fireEvent.click(screen.getByRole('checkbox'));
  expect(change).not.toHaveBeenCalled();
});

test('an option says whether it is the chosen one', () => {
  render(
    <>
      <SingleOptionButton text="Race" isSelected />
      <SingleOptionButton text="Fun" />
    </>,
  );
  // The query matches on the announced state, so it fails if an option looks chosen without saying
  // so.
  expect(screen.getByRole('radio', { name: 'Race', checked: true })).toBeTruthy();
  expect(screen.getByRole('radio', { name: 'Fun', checked: false })).toBeTruthy();
});

test('the arrow keys move between the options of a group, and choose none', () => {
  const choose = vi.fn();
  render(
    <RadioGroup>
      {['Easy', 'Hard', 'All Out'].map((text) => (
        <SingleOptionButton key={text} text={text} onPress={choose} />
      ))}
    </RadioGroup>,
  );
  const option = (name: string) => screen.getByRole('radio', { name });
  // Arrow keys start from the focused option, so one must have the focus first.
  option('Easy').focus();
  // Down and right both lead forward and up leads back: Easy, Hard, All Out, Hard.
  for (const [key, reached] of [
    ['ArrowDown', 'Hard'],
    ['ArrowRight', 'All Out'],
    ['ArrowUp', 'Hard'],
  ] as const) {
    fireEvent.keyDown(document.activeElement!, { key });
    expect(document.activeElement).toBe(option(reached));
  }
  // This group does not set `choosesByArrow`, so moving the focus must not press anything.
  expect(choose).not.toHaveBeenCalled();
});

test('in a question with a button that confirms, the arrow keys choose', () => {
  const choose = vi.fn();
  render(<ConfirmationScreenRecurringOption activeSelection={UpdateSelection.ThisOnly} setSelection={choose} />);
  // The key press starts from the option that is currently chosen, ThisOnly.
  screen.getByRole('radio', { checked: true }).focus();
  fireEvent.keyDown(document.activeElement!, { key: 'ArrowDown' });
  // A single key press both moves on and chooses, and it must report the new choice once only.
  expect(choose).toHaveBeenCalledExactlyOnceWith(UpdateSelection.ThisAndFuture);
});

test('a progress bar shows its fraction, and refuses one that cannot be', () => {
  render(<ProgressBar percentComplete={0.25} />);
  expect(screen.getByRole('progressbar').getAttribute('aria-valuenow')).toBe('25');
  expect(screen.getByTestId('progressBarFill').style.width).toBe('25%');
  // React logs errors thrown while rendering; the mock keeps the expected ones out of the test
  // output.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  // One value below the range, one above it, and NaN, which is neither.
  for (const wrong of [-0.1, 1.2, Number.NaN]) {
    expect(() => render(<ProgressBar percentComplete={wrong} />)).toThrow(
      '`percentComplete` must be a decimal between 0 and 1!',
    );
  }
});

test('a tooltip opens from its trigger and closes beside it', async () => {
  render(
    <Tooltip trigger={<TooltipTriggerIcon />}>
      <TooltipText text="Power for an hour" />
    </Tooltip>,
  );
  expect(screen.queryByText('Power for an hour')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Help' }));
  // Opening waits for the trigger to be measured, so the text is awaited rather than expected at
  // once.
  await screen.findByText('Power for an hour');
  fireEvent.click(screen.getByTestId('tooltipBackdrop'));
  expect(screen.queryByText('Power for an hour')).toBeNull();

  // The second opening shows that closing left the trigger usable, and it sets up the other way to
  // close.
  fireEvent.click(screen.getByRole('button', { name: 'Help' }));
  await screen.findByText('Power for an hour');
  // The back press comes from outside React's events, so `act` is needed to apply the state change
  // before the next check. `void` drops the result, so that `act` gets no return value.
  act(() => void backPress.press());
  expect(screen.queryByText('Power for an hour')).toBeNull();
  // With the tooltip closed, nothing is left to take the back press, so it reports false.
  expect(backPress.press()).toBe(false);
});
