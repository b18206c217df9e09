/*
 * Signs in one device to a test service that has a long history, synchronises twice, and compares
 * the row counts of the device's tables with what the service serves.
 */
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { serviceForEachTest } from '@testing/service';
import { rowsOf, signedInDevice, syncFully } from '@testing/synchronisation';
import { expect, it } from 'vitest';

const { current, read } = serviceForEachTest({ withHistory: true });

it("takes in all of the sample rider's history, and writes no row the second time", { timeout: 240_000 }, async () => {
  const device = await signedInDevice(current.service.apiAddress);
  expect(await syncFully(device)).toEqual([]);
  expect(device.settings.value(MemberSettingKey.IsInitialFullSyncComplete)).toBe(true);

  for (const [table, path] of [
    ['WorkoutRecord', 'v4/workoutrecords'],
    ['Activity', 'v1/activities'],
    ['PlannedActivity', 'v3/plannedactivities'],
    ['Annotation', 'v4/annotations'],
    ['CyclingRungmarksHistory', 'v1/cyclingrungmarks/history'],
    ['FitnessThreshold', 'v1/fitnessthresholds'],
  ] as const) {
    const { length } = await read(path);
    // Two empty lists would also have equal lengths, so this makes sure that there is something to
    // compare.
    expect(length, path).toBeGreaterThan(0);
    expect(await rowsOf(device, `SELECT id FROM ${table}`), table).toHaveLength(length);
  }
  const outdoors = 'SELECT id FROM Activity JOIN CyclingActivity USING (id) WHERE isExternal AND hasPathCoordinates';
  expect(await rowsOf(device, outdoors)).not.toEqual([]);
  expect(await rowsOf(device, 'SELECT id FROM RunningActivity WHERE duration > 0')).not.toEqual([]);

  // SQLite's total_changes() counts the rows inserted, updated or deleted since the connection was
  // opened. Even rewriting a row with the same values would raise it, so equal numbers mean that
  // nothing was written.
  const before = await rowsOf(device, 'SELECT total_changes()');
  expect(await syncFully(device)).toEqual([]);
  expect(await rowsOf(device, 'SELECT total_changes()')).toEqual(before);
});
