/*
 * Runs the migrations that give settings rows of their own in MemberSetting. Each test names a
 * migration and passes a callback that fills the tables which the migration will find. The
 * assertions then look at the new rows and, in three of the tests, at what stays behind in the
 * source table.
 */
import { databaseAfter, insert, member, rowsOf } from '@testing/databases';
import { expect, test } from 'vitest';

/**
 * The sort makes the result independent of the order in which a migration inserts.
 */
const settingsOf = (connection: Parameters<typeof rowsOf>[0]) =>
  rowsOf(connection, 'SELECT id, memberId, value, updated, isSynchronized FROM MemberSetting ORDER BY memberId, id');

/**
 * A bigint, because a number this large cannot hold the final digits 123 exactly.
 */
const updated = 638_000_000_000_000_123n;

test('audio and video settings move into rows of their own, the falsy ones too', async () => {
  // The values false and '' are falsy but have to move. The null counts as not set and gets no
  // row.
  const moving = { noiseGateThreshold: 5, noiseGateEnabled: false, audioInputId: '', videoInputId: null };
  const settings = { ...moving, theme: 'dark' };
  const connection = await databaseAfter('MigrateAvSettings', (database) =>
    insert(
      database,
      'Member',
      { ...member, id: 1, updated, memberSettings: JSON.stringify(settings) },
      { ...member, id: 2, memberSettings: null },
      { ...member, id: 3, memberSettings: '' },
    ),
  );
  // The stamp comes from the member's row. The migration does not name isSynchronized, so the
  // column default of 0 applies.
  const moved = { memberId: 1, updated, isSynchronized: 0 };
  expect(await settingsOf(connection)).toEqual([
    { ...moved, id: 'audioInputId', value: '""' },
    { ...moved, id: 'noiseGateEnabled', value: 'false' },
    { ...moved, id: 'noiseGateThreshold', value: '5' },
  ]);
  // json_remove takes out each listed key, so videoInputId disappears too, although it got no row.
  // NULL and '' both end as an empty object.
  expect((await rowsOf(connection, 'SELECT memberSettings FROM Member')).map((row) => row.memberSettings)).toEqual([
    '{"theme":"dark"}',
    '{}',
    '{}',
  ]);
});

test('a move that comes late leaves what the rider has set since', async () => {
  const connection = await databaseAfter('MigrateAvSettings', async (database) => {
    await insert(database, 'Member', { ...member, id: 1, memberSettings: '{"audioInputId":"a","videoInputId":"c"}' });
    // This row occupies the key (audioInputId, 1), so the "a" from the JSON is discarded, while
    // "c" finds no row and moves.
    await insert(database, 'MemberSetting', { id: 'audioInputId', memberId: 1, value: '"b"' });
  });
  expect((await settingsOf(connection)).map(({ id, value }) => [id, value])).toEqual([
    ['audioInputId', '"b"'],
    ['videoInputId', '"c"'],
  ]);
});

test('the layouts of the workout player move with their key', async () => {
  const layout = { rows: [1, 2], since: '2020-05-01T00:00:00.000Z' };
  const connection = await databaseAfter('MigrateWorkoutPlayerUISettings', (database) =>
    insert(
      database,
      'Member',
      {
        ...member,
        id: 1,
        memberSettings: JSON.stringify({ workoutPlayerUI: { default: layout, group: 0 }, theme: 1 }),
      },
      { ...member, id: 2, memberSettings: '{"workoutPlayerUI":null}' },
    ),
  );
  expect((await settingsOf(connection)).map(({ id, memberId, value }) => [id, memberId, value])).toEqual([
    ['workoutPlayerUI.default', 1, JSON.stringify(layout)],
    ['workoutPlayerUI.group', 1, '0'],
  ]);
  // Member 2 gains no setting from its null, yet the key is removed there as well.
  expect(await rowsOf(connection, 'SELECT memberSettings FROM Member')).toEqual([
    { memberSettings: '{"theme":1}' },
    { memberSettings: '{}' },
  ]);
});

test('the welcome that a member has seen becomes a setting of that member', async () => {
  const connection = await databaseAfter('MoveShowWelcomeToMemberSettings', (database) =>
    insert(
      database,
      'GlobalSetting',
      { id: 'previously-shown-welcome-12', value: 'x' },
      { id: 'previously-shown-welcome-345', value: 'x' },
      { id: 'endpoint', value: 'y' },
    ),
  );
  const settings = await settingsOf(connection);
  // The prefix has 25 characters, so the id is read from the 26th on:
  // 'previously-shown-welcome-12' gives 12, which the INTEGER column stores as a number.
  expect(settings).toMatchObject([
    { id: 'previouslyShownWelcome', memberId: 12, value: 'true', isSynchronized: 1 },
    { id: 'previouslyShownWelcome', memberId: 345, value: 'true', isSynchronized: 1 },
  ]);
  const ticksNow = (BigInt(Date.now()) + 62_135_596_800_000n) * 10_000n;
  // SQLite's clock is read in whole seconds, so the stamp can lag by almost a second; a minute
  // leaves room for a slow run.
  expect(ticksNow - BigInt(settings[0]!.updated!)).toBeLessThan(60n * 10_000_000n);
  expect(await rowsOf(connection, 'SELECT id FROM GlobalSetting')).toEqual([{ id: 'endpoint' }]);
});
