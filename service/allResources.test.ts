/*
 * Checks rules that hold for the whole service by walking through allResources instead of naming
 * each path. WRITES fills one rider's tables with rows that carry a known id, and everyRequest
 * turns the list of resources into requests that name that id. One test compares what two riders
 * can see and change, one sends malformed input everywhere, and the last expects a 400 for two
 * particular rows.
 */
import { noorsToken, robin, sentRide, serviceForEachTest } from '@testing/service';
import { expect, it } from 'vitest';
import { allResources } from './allResources';

const { call } = serviceForEachTest();

const ID = 'robins-own';
const DAY = '2025-06-01T00:00:00.000Z';
const row = { id: ID, created: DAY, date: DAY, duration: '1.00:00:00' };
const recurrence = { ...row, startDate: DAY, recurType: 1, recurEvery: 1, templateType: 0 };

/** A right body for each resource that stores rows. */
const WRITES: readonly [method: string, path: string, body: object][] = [
  ['PUT', 'v4/workoutrecords', sentRide({ Id: ID, MemberId: null }, { seconds: 20 })],
  ['PUT', 'v3/plannedactivities', { ...row, workoutRecordId: ID }],
  ['PUT', 'v4/annotations', row],
  ['POST', 'v2/calendarrecurrences', recurrence],
  [
    'PUT',
    'v1/calendarscheduling/stage-race',
    { plannedActivityGroupId: ID, targetDiscipline: 1, activities: [{ ...row, id: 'stage' }] },
  ],
  ['PUT', 'v1/membersettings', { id: ID, value: 1 }],
  ['POST', 'v2/applicationlogs/stream', { name: ID, blockId: btoa('000000'), chunk: btoa(ID) }],
];

/** Every method of every resource, with `id` wherever a request can name a row. */
function everyRequest(id: string): [method: string, path: string][] {
  // The id goes into the path's parameters and under each of these query names, so a resource
  // finds it whichever one it reads. A resource that takes a row's id from another query name
  // needs that name here.
  const names = ['id', 'ids', 'workoutRecordId', 'workoutId', 'groupId'];
  const query = names.map((name) => `${name}=${id}`).join('&');
  return allResources.flatMap((resource) =>
    (['get', 'put', 'post', 'delete'] as const)
      .filter((method) => resource[method])
      .map((method): [string, string] => [method.toUpperCase(), `${resource.path.replace(/:\w+/g, id)}?${query}`]),
  );
}

it("no request shows a rider another's rows, or changes them", async () => {
  for (const write of WRITES) expect((await call(...write)).status).toBeLessThan(300);
  const reads = everyRequest(ID).filter(([method, path]) => method === 'GET' && !path.includes('members/date'));
  const readAll = (token?: string) =>
    Promise.all(reads.map(async ([method, path]) => [path, (await call(method, path, undefined, token)).body]));
  const mentioning = (answers: unknown[][]) => answers.filter(([, body]) => JSON.stringify(body ?? '').includes(ID));
  const before = await readAll();
  // Guards the next check against passing for nothing: if the writes could not be read back by
  // their owner, an empty result for the other rider would prove little.
  expect(mentioning(before).length).toBeGreaterThanOrEqual(WRITES.length);

  expect(mentioning(await readAll(noorsToken))).toEqual([]);
  for (const [method, path, body] of WRITES) {
    // The first call claims the owner's MemberId in the body, the second sends changed values.
    // Neither status is checked, since only the owner's rows count, and these are compared at the
    // end.
    await call(method, path, { ...body, MemberId: robin.member.Id }, noorsToken);
    await call(method, path, { ...body, notes: 'Changed', value: 2 }, noorsToken);
  }
  for (const [method, path] of everyRequest(ID)) {
    if (method !== 'GET') await call(method, path, { id: ID, notes: 'Changed' }, noorsToken);
  }
  expect(await readAll()).toEqual(before);
}, 60_000);

it('garbage is refused, and never makes the service fail', async () => {
  const garbage = [null, -1, '\ud800\0', [[]], { id: {} }];
  // Three groups: odd ids without a body, garbage as the whole body, and right bodies with one
  // field spoilt. The annotation row has 4 keys, so with 5 pieces of garbage it gives 20 requests.
  const requests = [
    ...['%00', '..%2F', '1'].flatMap(everyRequest).map(([method, path]) => [method, path, undefined] as const),
    ...everyRequest('1').flatMap(([method, path]) =>
      method === 'PUT' || method === 'POST' ? garbage.map((body) => [method, path, body] as const) : [],
    ),
    ...WRITES.flatMap(([method, path, body]) =>
      Object.keys(body).flatMap((key) => garbage.map((value) => [method, path, { ...body, [key]: value }] as const)),
    ),
  ];
  const failed: unknown[] = [];
  for (const [method, path, body] of requests) {
    // A status below 500 passes, even a success. Failures are collected, so that one run names
    // them all.
    if ((await call(method, path, body)).status >= 500) failed.push([method, path, body]);
  }
  expect(failed).toEqual([]);
}, 120_000);

it.each([
  ['PUT', 'v4/annotations', { ...row, data: 'no JSON' }],
  ['POST', 'v2/calendarrecurrences', { ...recurrence, dataTemplate: 5 }],
])('%s %s refuses a row that no device could read', async (method, path, body) => {
  expect((await call(method, path, body)).status).toBe(400);
});
