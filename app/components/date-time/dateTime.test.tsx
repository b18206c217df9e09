// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { setDisplayTimeZone } from '@app/core/dates/displayTimeZone';
import { dayIdOf } from '@app/core/dates/StoredDay';
import { BackHandlerService } from '@app/navigation/BackHandlerService';
import { BackPress } from '@platform/back-press/BackPress';
import { cleanup, fireEvent, render } from '@testing-library/react';
import moment from 'moment';
import { type ReactElement, useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { ModalContainer } from '../modal/ModalContainer';
import { ModalService } from '../modal/ModalService';
import { PickerContainer } from '../picker/PickerContainer';
import { PickerService } from '../picker/PickerService';
import { UIStore } from '../screen-info/UIStore';
import { DatePicker, type DatePickerProps } from './DatePicker';
import { DurationInput } from './DurationInput';
import { getDisplayTime, toDuration, toTwelveHours } from './getDisplayTime';
import { TimePicker } from './TimePicker';

// The clock and the display time zone are shared by the tests here, so a value set by one would
// carry over into the next.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  setDisplayTimeZone(null);
});

/**
 * Mounts a piece next to the containers for pickers and modals, so that what it opens is in the
 * page as well. Each call builds its own services, and the picker and modal services share one
 * back handler.
 */
function show(piece: ReactElement) {
  const button = new BackPress();
  const backHandlers = new BackHandlerService(button);
  const container = new Container();
  container.bind(UIStore).toSelf().asSingleton();
  container.bind(ModalService).toConstant(new ModalService(backHandlers));
  container.bind(PickerService).toConstant(new PickerService(backHandlers));
  const screen = render(
    <ContainerProvider container={container}>
      {() => (
        <>
          {piece}
          <PickerContainer />
          <ModalContainer />
        </>
      )}
    </ContainerProvider>,
  );
  return {
    ...screen,
    // The selector leaves out other elements with the same label. A name that fits no control, or
    // more than one, throws.
    press: (name: string | RegExp) =>
      fireEvent.click(screen.getByLabelText(name, { selector: 'button, [role="radio"]' })),
  };
}

// The cases lie at the edges of the twelve-hour clock: hour 0 is written as 12 AM, hour 12 as 12
// PM, and hour 23 as 11 PM.
it.each([
  [{ minutes: 5 }, '12:05 AM'],
  [{ hours: 9, minutes: 30 }, '9:30 AM'],
  [{ hours: 12 }, '12:00 PM'],
  [{ hours: 23, minutes: 59 }, '11:59 PM'],
])('writes %j as %s, and reads it back', (time, text) => {
  const duration = moment.duration(time);
  expect(getDisplayTime(duration)).toBe(text);
  // Compares the whole length in minutes, so a lost half of the day would show: 11:59 PM must come
  // back as 23 * 60 + 59 = 1439, not 719.
  expect(toDuration(toTwelveHours(duration)).asMinutes()).toBe(duration.asMinutes());
});

it('writes a missing time as midnight', () => expect(getDisplayTime(null)).toBe('12:00 AM'));

// All three ways out expect the same report, "Cancel" included, because the wheels report on
// unmounting and not on a button.
it.each(['Cancel', 'Confirm', 'close'])('reports the turned time once when the wheels are left by "%s"', (way) => {
  const onDurationChange = vi.fn();
  const { press, getByLabelText } = show(
    <TimePicker
      title="Start"
      duration={moment.duration({ hours: 12, minutes: 30 })}
      onDurationChange={onDurationChange}
    />,
  );
  // The button's label is the title followed by the time.
  press('Start 12:30 PM');
  fireEvent.keyDown(getByLabelText('Minute'), { key: 'ArrowDown' });
  // PM is the second row of its wheel, so one step up gives AM.
  fireEvent.keyDown(getByLabelText('AM or PM'), { key: 'ArrowUp' });
  press(way);
  // A list with a single entry checks the number of calls along with the value. Both turns must be
  // in it: the minute goes from 30 to 31 and PM becomes AM, while the hour stays 12.
  expect(onDurationChange.mock.calls.map(([time]) => getDisplayTime(time))).toEqual(['12:31 AM']);
});

it('reports midnight when a time is asked for first, and null when it is left out again', () => {
  const onDurationChange = vi.fn();
  // The mock hands no duration back to the picker, so the second click must report null although
  // the `duration` prop has not changed.
  const { getByRole, queryByLabelText } = show(
    <TimePicker title="Start" checkboxLabel="Set a time" onDurationChange={onDurationChange} />,
  );
  const box = getByRole('checkbox');
  fireEvent.click(box);
  expect(getDisplayTime(onDurationChange.mock.lastCall![0])).toBe('12:00 AM');
  fireEvent.click(box);
  expect(onDurationChange).toHaveBeenLastCalledWith(null);
  // Matches the start of the label only, since a time would follow the title.
  expect(queryByLabelText(/^Start/)).toBeNull();
});

// 3725 seconds are 1 * 3600 + 2 * 60 + 5. 2000 minutes are more than a day, and are held at its
// last second, 23:59:59.
it.each([
  ['minuteInput', '90', [1, 30, 0]],
  ['secondInput', '3725', [1, 2, 5]],
  ['minuteInput', '2000', [23, 59, 59]],
])('carries what is too much for the field %s over to the others once it is left: %s', (field, typed, expected) => {
  // Keeps the value in state, so that what the input reports comes back to it as a prop.
  function Form() {
    const [value, setValue] = useState(moment.duration(0));
    return <DurationInput value={value} onValueChange={setValue} />;
  }
  const { getByTestId } = show(<Form />);
  fireEvent.change(getByTestId(field), { target: { value: typed } });
  // While the field has the focus it keeps the text as typed; "90" is carried over only on blur.
  expect(getByTestId(field)).toHaveProperty('value', typed);
  fireEvent.blur(getByTestId(field));
  const shown = ['hourInput', 'minuteInput', 'secondInput'].map((id) => getByTestId(id) as HTMLInputElement);
  // Compares numbers, so that leading zeros in a field make no difference.
  expect(shown.map(({ value }) => Number(value))).toEqual(expected);
});

/**
 * Opens the calendar, presses one day and returns the days reported, which is an empty list if the
 * press had no effect. The mock comes after the spread, so it replaces a callback in `props`. The
 * page stays mounted afterwards.
 */
const pickDay = (props: DatePickerProps, day: string) => {
  const onSelectedDateChange = vi.fn();
  const { press } = show(<DatePicker {...props} onSelectedDateChange={onSelectedDateChange} />);
  press(/^Date/);
  press(day);
  return onSelectedDateChange.mock.calls.map(([day]) => dayIdOf(day));
};

// The times of day in the bounds must not count. March 10 can be picked although `minDate` is at
// 15:00, and March 20 although `maxDate` is at 01:00.
it('hands on the pressed day, and none that lies outside the bounds', () => {
  const bounds = {
    minDate: moment('2026-03-10T15:00'),
    maxDate: moment('2026-03-20T01:00'),
    defaultStartingVisibleDate: moment('2026-03-10'),
  };
  expect(pickDay(bounds, 'March 9, 2026')).toEqual([]);
  // The queries search the whole document, so a picker left over from the last call would be a
  // second match for `/^Date/`.
  cleanup();
  expect(pickDay(bounds, 'March 10, 2026')).toEqual(['2026-03-10']);
  cleanup();
  expect(pickDay(bounds, 'March 20, 2026')).toEqual(['2026-03-20']);
  cleanup();
  expect(pickDay(bounds, 'March 21, 2026')).toEqual([]);
});

// In both cases the rider's date differs from the UTC date. Kiritimati is 14 hours ahead, so 23:30
// on March 31 is 13:30 on April 1; Pago Pago is 11 hours behind, so 08:30 on April 1 is 21:30 on
// March 31.
it.each([
  ['Pacific/Kiritimati', '2026-03-31T23:30:00Z', 'day-2026-04-01'],
  ['Pacific/Pago_Pago', '2026-04-01T08:30:00Z', 'day-2026-03-31'],
])("opens on the rider's today in %s at %s, and marks it", (zone, now, today) => {
  // The clock and the zone are set before rendering, so that the picker's first render already
  // sees them.
  vi.setSystemTime(now);
  setDisplayTimeZone(zone);
  const { press, getByTestId } = show(<DatePicker />);
  press(/^Date/);
  expect(getByTestId(today).getAttribute('aria-current')).toBe('date');
});
