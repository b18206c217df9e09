/*
 * Follows one ride through the two sources of its level changes. With neither a projection nor
 * history the answer is null, then the stored projection answers, and a history row for the ride's
 * zone finally takes over.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { ProgressionId } from '@app/core/enumerations';
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { cyclingRungmarksHistoryTable } from '@app/data/tables/levelTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it } from 'vitest';
import { PostWorkoutRungmarkChangeService } from './PostWorkoutRungmarkChangeService';

const { Endurance, Tempo } = ProgressionId;

it('answers from a projection that never drops, until the history knows the ride', async () => {
  const { container, store } = await openDeviceAlone();
  await store(workoutTable, { id: 5, progressionId: Tempo });
  await store(workoutRecordTable, { id: 'ride', memberId: 1, workoutId: 5 });
  const changes = container.get(PostWorkoutRungmarkChangeService);
  expect(await changes.getPrimaryChange('ride')).toBeNull();

  const drop = { progressionId: Tempo, fromRungmark: 4, toRungmark: 3.5 };
  const secondary = [{ progressionId: Endurance, fromRungmark: 2, toRungmark: 2.2 }];
  // The projected 3.5 is below the initial Tempo level of 4, so it is stored as 4. The secondary
  // changes are stored as given.
  await changes.setProjectedProgressionChanges('ride', [drop, secondary], [{ id: Tempo, rungmark: 4 }]);
  expect(await changes.getPrimaryChange('ride')).toEqual({ ...drop, toRungmark: 4 });
  expect(await changes.getSecondaryChanges('ride')).toEqual(secondary);

  const event = { progressionId: Tempo, rungmark: 3.5, workoutRecordId: 'ride', keepScore: true, date: utcNow() };
  await store(cyclingRungmarksHistoryTable, { id: 1, memberId: 1, ...event });
  expect(await changes.getPrimaryChange('ride')).toMatchObject({ toRungmark: 3.5 });
  // The history has no row for another zone, and its null stands: the Endurance projection is
  // still stored but no longer consulted.
  expect(await changes.getSecondaryChanges('ride')).toBeNull();
});
