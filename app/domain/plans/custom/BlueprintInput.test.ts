import { CustomPlanVolume } from '@app/core/enumerations';
import moment from 'moment';
import { expect, it } from 'vitest';
import { buildChangeMap, findChange, updateChange } from './BlueprintInput';

const { Low, Mid, High } = CustomPlanVolume;
const starting = (day: string, change: CustomPlanVolume) => ({ start: moment.utc(day), end: moment.utc(day), change });

it('finds the change of a block by its day, and keeps the later of two', () => {
  const [first, second] = [starting('2027-01-04', Low), starting('2027-02-01', Mid)];
  const changes = updateChange([first, second], starting('2027-01-04T09:00', High));
  expect(changes.map(({ change }) => change).toSorted()).toEqual([Mid, High]);
  expect(findChange(changes, moment.utc('2027-01-04'))?.change).toBe(High);
  expect(findChange(changes, moment.utc('2027-01-05'))).toBeNull();

  const again = starting('2027-01-04', High);
  expect([...buildChangeMap([first, second, again])]).toEqual([
    [first.start.unix(), again],
    [second.start.unix(), second],
  ]);
});
