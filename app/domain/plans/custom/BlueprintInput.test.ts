/*
 * Checks how changes of a plan's blocks are found, replaced and mapped by the day on which they
 * begin.
 */
import { parseDay } from '@app/core/dates/StoredDay';
import { CustomPlanVolume } from '@app/core/enumerations';
import { expect, it } from 'vitest';
import { buildChangeMap, findChange, updateChange } from './BlueprintInput';

const { Low, Mid, High } = CustomPlanVolume;
const starting = (day: string, change: CustomPlanVolume) => ({ start: parseDay(day), end: parseDay(day), change });

it('finds the change of a block by its day, and keeps the later of two', () => {
  const [first, second] = [starting('2027-01-04', Low), starting('2027-02-01', Mid)];
  // The time of 09:00 does not matter: it is the same day, so High replaces Low.
  const changes = updateChange([first, second], starting('2027-01-04T09:00', High));
  expect(changes.map(({ change }) => change).toSorted()).toEqual([Mid, High]);
  expect(findChange(changes, parseDay('2027-01-04'))?.change).toBe(High);
  expect(findChange(changes, parseDay('2027-01-05'))).toBeNull();

  const again = starting('2027-01-04', High);
  // A `Map` keeps a key's first position but its last value, so `again` stands before `second`.
  expect([...buildChangeMap([first, second, again])]).toEqual([
    [first.start.unix(), again],
    [second.start.unix(), second],
  ]);
});
