/*
 * Tests the calendar's bulk changes against a service that holds real rows. The first test goes
 * through the app's own scheduling endpoint on a signed-in test device, the others send plain
 * requests. Each test plants its activities with PUT, makes its changes in sequence and then
 * checks what the service answers or has stored. The steps of a test build on one another, so the
 * expected days hold only in the order given.
 */
import { CalendarSchedulingEndpoint } from '@app/domain/scheduling/schedulingEndpoints';
import { failAt } from '@testing/calendars';
import { noorsToken, robin, serviceForEachTest } from '@testing/service';
import { openTestDevice } from '@testing/testDevice';
import moment from 'moment-timezone';
import { expect, it } from 'vitest';

const { call, current, read, restart } = serviceForEachTest();

/** Midnight in a zone where it is still the day before in Greenwich. */
const day = (date: number) => moment.tz([2025, 5, date], 'Asia/Tokyo');
/**
 * June as well: moment counts months from zero, so the 5 above and the 06 here are the same month.
 */
const stored = (date: number) => `2025-06-${String(date).padStart(2, '0')}T00:00:00.000Z`;

it('moves, copies and clears weeks of the calendar, but nothing that was done', async () => {
  const planned: [id: string, date: number, isManualComplete: boolean][] = [
    ['done', 2, true],
    ['first', 3, false],
    ['second', 10, false],
  ];
  for (const [id, date, isManualComplete] of planned) {
    const row = { id, created: stored(1), date: stored(date), duration: '01:00:00', isManualComplete };
    await call('PUT', 'v3/plannedactivities', row);
  }
  const device = await openTestDevice(current.service.apiAddress);
  const { container, login } = device;
  await login.login(robin.member.Username, robin.password);
  const calendar = container.get(CalendarSchedulingEndpoint);
  // The plain list is used for its ids alone, and a second request fetches the rows with their
  // dates. Sorting the days of the month makes the comparison independent of the order of the
  // answer.
  const dates = async () => {
    const stubs: { id: string }[] = await read('v3/plannedactivities');
    const rows = (await read(`v3/plannedactivities?ids=${stubs.map(({ id }) => id).join(',')}`)) as { date: string }[];
    return rows.map(({ date }) => Number(date.slice(8, 10))).toSorted((a, b) => a - b);
  };

  // The open activities go from the 3rd to the 10th and from the 10th to the 17th. The done one
  // lies in the range too, but stays on the 2nd.
  expect((await calendar.pushWeeks(day(2), 7)).Activities.map(({ Id }) => Id)).toEqual(['first', 'second']);
  expect(await dates()).toEqual([2, 10, 17]);
  failAt(current.service, device, 1, 'loses one answer');
  // Only the activity on the 17th lies on or after the start date. It goes back to the 10th and
  // shares that day with the other.
  await calendar.pullWeeks(day(17), 7);
  expect(await dates()).toEqual([2, 10, 10]);
  // The span runs from the 9th up to, but not on, the 16th, so both activities on the 10th move by
  // seven days.
  await calendar.moveWeeks(day(9), day(16), 7);
  expect(await dates()).toEqual([2, 17, 17]);
  // The week from the 2nd holds just the done activity. Its copy lands 21 days later and is open
  // again.
  const { Activities } = await calendar.copyWeeks(day(2), day(23), 7);
  expect(Activities).toMatchObject([{ Date: stored(23), IsManualComplete: false }]);
  // The last day is included, so both on the 17th go. The done one stays, and the copy on the 23rd
  // lies outside.
  await calendar.clear(day(2), day(17));
  expect(await dates()).toEqual([2, 23]);
});

it('makes a change once that a device sends again, also across a restart', async () => {
  const planned = { id: 'run', created: stored(1), date: stored(3), duration: '01:00:00' };
  await call('PUT', 'v3/plannedactivities', planned);
  const push = (token: string | undefined, change: string) =>
    call('PUT', 'v1/calendarscheduling/push', { startDate: stored(1), days: 7 }, token, { 'Velantor-Change': change });
  const { body } = await push(undefined, 'one');
  expect(body.Activities).toMatchObject([{ Id: 'run', Date: stored(10) }]);
  await restart();
  // Another device may send a whole log meanwhile.
  for (let count = 0; count < 25; count++) {
    const setting = { id: 'note', value: count };
    await call('PUT', 'v1/membersettings', setting, undefined, { 'Velantor-Change': `other-${count}` });
  }
  // A repeated id brings back the first answer, although the service has restarted and taken 25
  // other changes since.
  expect((await push(undefined, 'one')).body).toEqual(body);
  // The id is the member's own, and another change has another.
  expect((await push(noorsToken, 'one')).body.Activities).toEqual([]);
  // From the 3rd, two pushes make the 17th. Had the repeated one moved the activity again, it
  // would now be on the 24th.
  expect((await push(undefined, 'two')).body.Activities).toMatchObject([{ Date: stored(17) }]);
});

// Old and new date are the same, so the copies fall into the span that is copied next and the
// number doubles: 1, 2, 4 and so on. The eleventh call still copies 1024, but the twelfth finds
// 2048, above the limit of 1100, and gets 400. The bound of 13 ends the loop if no refusal comes.
it('ends copies of copies before they hold everybody up', async () => {
  await call('PUT', 'v3/plannedactivities', { id: 'run', created: stored(1), date: stored(3), duration: '01:00:00' });
  const copy = async () =>
    (await call('PUT', 'v1/calendarscheduling/copy', { oldDate: stored(1), newDate: stored(1), days: 7 })).status;
  const statuses: number[] = [];
  while (statuses.length < 13 && statuses.at(-1) !== 400) statuses.push(await copy());
  expect(statuses.at(-1)).toBe(400);
});
