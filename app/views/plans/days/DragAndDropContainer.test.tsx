// @vitest-environment document
import { CSVContext } from '@app/components/forms/ConfigurableScrollView';
import { PickerContainer } from '@app/components/picker/PickerContainer';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { OpenType, WeekDay } from '@app/core/enumerations';
import { Roles } from '@app/domain/member/Roles';
import { ActivityDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import {
  createSchedulingActivity,
  createSchedulingBlock,
  createSchedulingBlockWeekdays,
  type SchedulingActivity,
  schedulingBlockReducer,
} from '@app/domain/plans/custom/SchedulingBlock';
import { cleanup, fireEvent, render, screen, within } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import { useReducer } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { DragAndDropContainer } from './DragAndDropContainer';

const { Endurance, HardIntervals, Moderate } = ActivityDifficultyRating;

// screen searches the whole document, so a week left over from one test would be found in the
// next.
afterEach(cleanup);

/** A week with one ride, on Tuesday. */
async function showWeek(fields: Partial<SchedulingActivity> = {}, roles: Roles[] = []) {
  const { container } = await openDeviceAlone({ roles });
  const length = moment.duration(50, 'minutes');
  const ride = createSchedulingActivity({ duration: { min: length, max: length }, ...fields });
  const weekdays = createSchedulingBlockWeekdays((day) => (day === WeekDay.Tuesday ? [ride] : []));
  // The tests read the latest block and the scroll calls from this object, as Week writes each
  // block that it renders into it.
  const seen = { block: createSchedulingBlock({ weekdays }), scrolling: vi.fn() };
  function Week() {
    const [block, dispatch] = useReducer(schedulingBlockReducer, seen.block);
    seen.block = block;
    // isInBlueprint keeps the prescribed duration selectable, which the way back to it depends on.
    return <DragAndDropContainer isInBlueprint weekdays={block.weekdays} onChange={dispatch} />;
  }
  render(
    <ContainerProvider container={container}>
      {() => (
        <CSVContext.Provider value={seen.scrolling}>
          <Week />
          <PickerContainer />
        </CSVContext.Provider>
      )}
    </ContainerProvider>,
  );
  return seen;
}

/**
 * getByRole throws unless exactly one element matches, so this also checks that the day holds one
 * ride.
 */
const cardOn = (day: string) => within(screen.getByRole('group', { name: day })).getByRole('group', { name: /^Ride/ });
/**
 * Waits for the element, since a picker's options appear only after its button was pressed.
 */
const press = async (role: string, name: string | RegExp) => fireEvent.click(await screen.findByRole(role, { name }));

// The ride starts on Tuesday. Space or Enter picks it up and drops it, and the arrows move it by a
// day, stopping at Monday. In the last row the first ArrowDown comes before the pick-up and does
// nothing, and Escape cancels the move.
it.each([
  [[' ', 'ArrowDown', 'ArrowDown', ' '], 'Thursday'],
  [['Enter', 'ArrowUp', 'ArrowUp', 'Enter'], 'Monday'],
  [[' ', 'ArrowDown', 'ArrowUp', ' '], 'Tuesday'],
  [['ArrowDown', ' ', 'ArrowDown', 'Escape'], 'Tuesday'],
])('the keys %j leave the ride on %s, with the focus, and say so', async (keys, day) => {
  const seen = await showWeek();
  const card = cardOn('Tuesday');
  card.focus();
  for (const key of keys) fireEvent.keyDown(card, { key });
  // Looked up again, because the ride may now sit under another day.
  expect(document.activeElement).toBe(cardOn(day));
  expect(seen.block.hasChangedActivities).toBe(day !== 'Tuesday');
  // Scrolling is switched off once and on once in each case, Escape included.
  expect(seen.scrolling.mock.calls).toEqual([[{ scrollEnabled: false }], [{ scrollEnabled: true }]]);
  const landing = day === 'Tuesday' ? 'Put back: Tuesday' : `Moved: ${day}`;
  await screen.findAllByText(landing, {}, { timeout: 20_000 });
});

it('offers long durations for an endurance ride, and the way back to the prescribed one', async () => {
  const seen = await showWeek({ difficulty: Endurance });
  // The button's name joins the chosen label, or else the prescribed one, with the word Duration.
  await press('button', '50 min Duration');
  await press('radio', '5 hrs');
  expect(seen.block.weekdays.tuesday[0]?.preferredDuration).toBe(300);
  await press('button', '5 hrs Duration');
  await press('radio', '50 min');
  // Choosing the prescribed duration stores null, and not 50.
  expect(seen.block.weekdays.tuesday[0]?.preferredDuration).toBeNull();
});

// A Moderate ride has the standard options, which end at 120 minutes, so the stored 150 matches
// none of them and 50 min is shown.
it('shows an administrator the usual card, on which a duration that is too long counts as prescribed', async () => {
  await showWeek({ difficulty: Moderate, preferredDuration: 150 }, [Roles.Admin]);
  await press('button', '50 min Duration');
  // Finding 2 hrs first proves that the list is open, without which the absence of the longer
  // option would say nothing.
  await screen.findByRole('radio', { name: '2 hrs' });
  expect(screen.queryByRole('radio', { name: '2 hrs 30 min' })).toBeNull();
});

it('lets a member with open rides turn an outside workout into a group ride', async () => {
  const seen = await showWeek({ difficulty: HardIntervals, isOutside: true }, [Roles.BPOpenRide]);
  screen.getByRole('button', { name: 'Change Duration 00:50:00' });
  await press('button', 'Change Activity Type Velantor Outside');
  await press('radio', 'Group Ride');
  screen.getByText('Hard Ride');
  // Both fields change with the one choice, in the same pairing as in reportRideType: a group ride
  // has isOutside false.
  expect(seen.block.weekdays.tuesday).toMatchObject([
    { isOutside: false, openType: OpenType.GroupRide, preferredDuration: null },
  ]);
});
