/*
 * Runs the ledger service against a device store, once with a watch and once without. Rows are
 * stored first, then a message makes the services load them.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { externalWorkoutLedgerItemTable } from '@app/data/tables/externalWorkoutTables';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, test } from 'vitest';
import { ExternalWorkoutLedgerService } from './ExternalWorkoutLedgerService';

test('the ledger holds the recent rows where there is a watch, and follows its news', async () => {
  const { container, store, bus } = await openDeviceAlone();
  // The subclass passes true for the watch, so the test does not depend on the platform. The other
  // service takes the platform's own answer.
  class WithWatch extends ExternalWorkoutLedgerService {
    constructor() {
      super(true);
    }
  }
  const [withWatch, without] = [container.get(WithWatch), container.get(ExternalWorkoutLedgerService)];
  await store(
    externalWorkoutLedgerItemTable,
    { id: 'old', memberId: 1, plannedActivityId: 'gone', date: utcNow().subtract(2, 'days') },
    { id: 'repeated', memberId: 1, calendarRecurrenceId: 'series', date: utcNow() },
  );
  // The load that this message starts may still be running afterwards, hence the polling below.
  await bus.publish({ type: MessageTypes.NativeExternalWorkoutsUpdated, data: null });
  const occurrence = { id: 'third', isOutside: true, recurrenceId: 'series' };
  await expect.poll(() => withWatch.isOnWatch(occurrence)).toBe(true);
  expect(withWatch.isOnWatch({ ...occurrence, isOutside: false })).toBe(false);
  // The row from two days ago is gone, and the remaining one belongs to a series without naming a
  // planned activity.
  expect([[...withWatch.idMap.keys()], withWatch.plannedActivityIdMap.size, without.items]).toEqual([
    ['repeated'],
    0,
    [],
  ]);
});
