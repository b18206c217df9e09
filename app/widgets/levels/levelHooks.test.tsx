// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { utcNow } from '@app/core/dates/DateTime';
import { ProgressionId } from '@app/core/enumerations';
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { cyclingRungmarksHistoryTable } from '@app/data/tables/levelTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { render, screen } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { observer } from 'mobx-react-lite';
import { expect, it } from 'vitest';
import { useSecondaryProgressionChanges } from './levelHooks';

const { Endurance, Tempo } = ProgressionId;

/**
 * Prints the target levels joined by commas, or none while the hook returns null. It is an
 * observer because the hook reads observable state.
 */
const Gains = observer(function Gains() {
  const gains = useSecondaryProgressionChanges('ride');
  return <p>{gains ? gains.map(({ toRungmark }) => toRungmark).join() : 'none'}</p>;
});

it("follows the history when the web service judges a ride anew, as after another survey's answer", async () => {
  const { container, store } = await openDeviceAlone();
  // The ride's workout trains Tempo, which makes Tempo the ride's own zone and Endurance a
  // secondary one.
  await store(workoutTable, { id: 5, progressionId: Tempo });
  await store(workoutRecordTable, { id: 'ride', memberId: 1, workoutId: 5 });
  const date = utcNow();
  const level = (id: number, progressionId: ProgressionId, rungmark: number, updated = date) =>
    store(cyclingRungmarksHistoryTable, {
      id,
      memberId: 1,
      workoutRecordId: 'ride',
      keepScore: true,
      date,
      progressionId,
      rungmark,
      updated,
    });
  // This row belongs to the ride's own zone, so its 3 must not appear among the gains; the text
  // below is 2.4 alone.
  await level(1, Tempo, 3);
  await level(2, Endurance, 2.4);

  render(<ContainerProvider container={container}>{() => <Gains />}</ContainerProvider>);
  await screen.findByText('2.4');
  // Stores the row with id 2 again, with a later update time. The first text has already been
  // awaited, so 2.1 can only appear if the mounted component follows the change.
  await level(2, Endurance, 2.1, date.clone().add(1, 'minute'));
  expect(await screen.findByText('2.1')).toBeTruthy();
});
