// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { utcNow } from '@app/core/dates/DateTime';
import { DbContext } from '@app/data/context/DbContext';
import { activityTable } from '@app/data/tables/activityTables';
import { StoredPictures } from '@app/domain/pictures/StoredPictures';
import { whenIdle } from '@platform/scheduling/whenIdle';
import { act, cleanup, render } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it, vi } from 'vitest';
import { RecordImage } from './RecordImage';

afterEach(cleanup);

it('reads a picture once, and again only when it was drawn anew', async () => {
  const { container, store } = await openDeviceAlone();
  await store(activityTable, { id: 'run', memberId: 1, imagesLastGenerated: utcNow() });
  // The component gets the entity itself, so that the update further down reaches it as a change
  // of the same record.
  const run = (await container.get(DbContext).activities.get('run'))!;
  // Replaces the reading of the file, so that the calls can be counted.
  const read = vi.spyOn(container.get(StoredPictures), 'read').mockResolvedValue({ kind: 'png', base64: '' });
  // Pictures are read in turn with other idle work, so each of these waits lets one more reading through.
  const rest = async () => {
    // Each turn queues an idle callback of its own and waits for it, inside act so that state set
    // meanwhile is rendered.
    for (let turn = 0; turn < 5; turn++) await act(() => new Promise<void>((done) => whenIdle(async () => done())));
  };

  render(
    <ContainerProvider container={container}>
      {() => <RecordImage record={run} width={9} height={9} />}
    </ContainerProvider>,
  );
  await rest();
  // The turns went on after the first reading was rendered, so a second one set off by that render
  // would be counted here.
  expect(read).toHaveBeenCalledTimes(1);

  // A minute is added so that the number of the date surely differs, even if both calls fall in
  // the same millisecond.
  act(() => run.entityUpdate({ imagesLastGenerated: utcNow().add(1, 'minute') }));
  await rest();
  expect(read).toHaveBeenCalledTimes(2);
});
