/*
 * Plans five workouts around today through the service and checks which of them the watch endpoint
 * answers, for the rider who planned them and for another rider.
 */
import { noorsToken, serviceForEachTest } from '@testing/service';
import moment from 'moment-timezone';
import { expect, it } from 'vitest';
import { workoutCatalogue } from '../catalogue/workouts';

const { call, read } = serviceForEachTest();

it("names the outside workouts of the rider's coming week for the watch", async () => {
  const { id: inside, outsideEquivalentId: outside } = workoutCatalogue()
    .workouts.all()
    .find((workout) => workout.outsideEquivalentId)!;
  const dayIn = (days: number) => moment.tz('Europe/Berlin').add(days, 'days').format('YYYY-MM-DD[T00:00:00.000Z]');
  // The window runs from yesterday to seven days ahead, so -2 and 9 fall outside it and 7 just
  // belongs. The entry for tomorrow has a fitting day but the indoor id, so its type drops it.
  const planned = {
    old: [-2, outside],
    today: [0, outside],
    inside: [1, inside],
    last: [7, outside],
    far: [9, outside],
  };
  for (const [id, [days, workoutId]] of Object.entries(planned)) {
    const row = { id, created: dayIn(0), date: dayIn(days as number), duration: '01:00:00', workoutId };
    await call('PUT', 'v3/plannedactivities', row);
  }
  const named = async (token?: string) =>
    ((await read('v1/externalworkouts/apple', token)) as { id: string }[]).map(({ id }) => id).toSorted();
  expect([await named(), await named(noorsToken)]).toEqual([['last', 'today'], []]);
});
