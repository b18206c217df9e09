/*
 * Tests the cache that a domain service keeps in front of a repository, with a small note table in
 * a test database. The service and the repository share one change manager, so a write made
 * directly on the repository reaches the cache as a write by others would. The cases cover
 * loading, a change of rider, writes that overlap with reads, failures and the progress of
 * synchronisation. The last group reads entities through `lazyEntity`, which depends on MobX
 * reactions.
 */
import { type DateTime, fromMilliseconds } from '@app/core/dates/DateTime';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import type { ICredentialService } from '@app/core/session/ICredentialService';
import { openTestDatabase } from '@testing/databases';
import { onScreen } from '@testing/onScreen';
import { computed, makeObservable, observable, observableRef, runInAction, when } from 'mobx';
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { MobileEntityChangeManager } from '../changes/MobileEntityChangeManager';
import { AsyncRepository } from '../repositories/AsyncRepository';
import type { RowOf } from '../tables/DatabaseTable';
import { defineTable } from '../tables/defineTable';
import { DomainService } from './DomainService';
import { lazyEntity } from './lazyEntity';

const noteTable = defineTable('Note', { id: 'number', memberId: 'number', text: 'string', updated: 'DateTime' });
type Row = RowOf<typeof noteTable>;

class Note {
  id: number;
  memberId: number;
  text: string;
  updated: DateTime;

  constructor(row: Row) {
    // The parentheses are needed, as a statement that begins with a brace would be read as a
    // block. The fields are assigned before `makeObservable` turns them into observables.
    ({ id: this.id, memberId: this.memberId, text: this.text, updated: this.updated } = row);
    makeObservable(this, { text: observable, updated: observableRef, length: computed });
  }

  get length(): number {
    return this.text.length;
  }
}

class NoteService extends DomainService<Note, Row> {
  /**
   * The synchronisation test publishes messages with this name and expects others to be ignored.
   */
  protected override readonly syncCommandName = 'Notes';

  protected override createDomainEntity(row: Row): Note {
    return new Note(row);
  }

  /**
   * Keeps the notes of other members out of the cache; the test with the row of member 2 relies on
   * it.
   */
  override canAddOrUpdateEntity(entity: Note): boolean {
    return entity.memberId === this.memberId;
  }
}

/**
 * Times are offsets in milliseconds from a full second, which matters for the comparison of stamps
 * below.
 */
const at = (milliseconds: number) => fromMilliseconds(Date.parse('2024-05-01T10:00:00Z') + milliseconds);
const row = (id: number, text = '', updated = at(0), memberId = 1): Row => ({ id, memberId, text, updated });

let repository: AsyncRepository<Row>;
let service: NoteService;
let credentials: { memberId: number };
const bus = new MessageBus();

beforeEach(async () => {
  const changes = new MobileEntityChangeManager();
  credentials = { memberId: 1 };
  repository = new AsyncRepository(noteTable, await openTestDatabase(noteTable), changes);
  service = new NoteService(repository, bus, credentials as ICredentialService, changes);
  await repository.saveBatch([row(1, 'one'), row(2, 'two')]);
  // Saving has announced both rows to the service, so the cache is emptied to let each test start
  // with rows that only the database holds.
  service.unloadService();
});

it('shares one object for each row, however it is asked for', async () => {
  const [first, again] = await Promise.all([service.get(1), service.get(1)]);
  expect(again).toBe(first);
  const all = vi.spyOn(repository, 'all');
  await service.load();
  await service.load();
  // One call for two loads: the first leaves out row 1, which is already cached, and the second
  // reads nothing.
  expect(all.mock.calls).toMatchObject([[{ exclude: { id: [1] } }]]);
  expect([service.entityList[0], service.loaded, service.loading]).toEqual([first, true, false]);
  // The result follows the order asked for, and the missing id 3 is left out.
  expect((await service.batchGetByIds([2, 3, 1])).map(({ id }) => id)).toEqual([2, 1]);
  expect(await service.get(3)).toBeNull();
});

it('stays unloaded when a load fails', async () => {
  vi.spyOn(repository, 'all').mockRejectedValueOnce(new Error('no'));
  const logged = vi.spyOn(console, 'warn').mockReturnValue();
  // The failure does not reject the load; it shows in one warning and in `loaded` staying false.
  await service.load();
  expect([service.loaded, service.loading, logged.mock.calls.length]).toEqual([false, false, 1]);
  logged.mockRestore();
});

it('drops what one rider was loading when another signs in', async () => {
  // All three are still under way when the rider changes, and none may put anything into the
  // emptied cache afterwards.
  const unfinished = [service.load(), service.get(1), service.addOrUpdateEntity(new Note(row(3)))];
  credentials.memberId = 2;
  service.unloadService();
  await Promise.all(unfinished);
  expect([service.entities.size, service.loaded]).toEqual([0, false]);

  const late = service.load();
  service.unloadService();
  await service.load({ id: 2 });
  // The overtaken load would bring rows 1 and 2. Only row 2 of the newer load may be there, even
  // after the older one has ended.
  await late;
  expect([service.entityList.map(({ id }) => id), service.loaded, service.loading]).toEqual([[2], true, false]);
});

it.each<[string, () => Promise<unknown>]>([
  ['loads', () => service.load()],
  ['are asked for', () => service.batchGetByIds([1, 2])],
])('holds rows as they were written last, also when they are written while they %s', async (_, read) => {
  const warned = vi.spyOn(console, 'warn').mockReturnValue();
  // The read starts first and may still see the old rows. The deleted row 1 must not come back,
  // nor the old text of row 2.
  await Promise.all([read(), repository.deleteById(1), repository.update({ id: 2, text: 'new' })]);
  expect(service.entityList).toMatchObject([{ id: 2, text: 'new' }]);
  warned.mockRestore();
});

describe('what others write', () => {
  it.each([
    [900, 'old'],
    [1050, 'new'],
  ])('is taken over unless it is a second older (%i ms)', async (stamp, text) => {
    await repository.save(row(1, 'old', at(1100)));
    await repository.save(row(1, 'new', at(stamp)));
    expect(service.entities.get(1)!.text).toBe(text);
  });

  it('empties in the cache what it empties in the row', async () => {
    const note = (await service.get(1))!;
    // An undefined property is written as null, and the cached note has to show null too.
    await repository.update({ id: 1, text: undefined });
    expect([(await repository.find(1))!.text, note.text]).toEqual([null, null]);
  });

  it('reaches cached entities also in part; those of other members never', async () => {
    const note = (await service.get(1))!;
    const warned = vi.spyOn(console, 'warn').mockReturnValue();
    const date = at(5000);
    // Row 2 is not cached, and a part of a row is not enough to make an entity of it, so the cache
    // still holds one note at the end.
    await repository.update({ id: 2, memberId: 1, text: 'part of a row' });
    await repository.update({ id: 1, text: 'changed', updated: date });
    await repository.save(row(3, 'theirs', at(0), 2));
    // Changes the very object that was passed to the update. The note must keep the original time,
    // so it may not share that object.
    date.add(1, 'year');
    expect([note.text, note.length, note.updated.valueOf()]).toEqual(['changed', 7, at(5000).valueOf()]);
    expect([service.entities.size, warned.mock.calls.length]).toEqual([1, 1]);
    await repository.deleteByIdBatch([1, 2]);
    expect(service.entityList).toEqual([]);
    warned.mockRestore();
  });
});

it('writes, and keeps the cache as it was when that fails', async () => {
  const note = await service.addOrUpdateEntity(new Note(row(5, 'five')));
  expect([service.entities.get(5), (await repository.find(5))!.text]).toEqual([note, 'five']);
  vi.spyOn(repository, 'delete').mockRejectedValueOnce(new Error('no'));
  await expect(service.deleteEntity(note)).rejects.toThrow('no');
  expect(service.entities.has(5)).toBe(true);
  // There is no row 99, yet row 5 has to leave the cache all the same.
  await service.deleteByIdBatch([5, 99]);
  expect(service.entities.has(5)).toBe(false);
});

it('shows the progress of its own synchronisation only', () => {
  const metadata = { name: 'Notes', isCalendarRelated: false };
  const progress = (percentage: number, name = 'Notes') =>
    void bus.publish({
      type: MessageTypes.SyncProgress,
      metadata: { ...metadata, name },
      info: { complete: 0, total: 0, inProgress: 0, percentage },
    });
  const state = () => [service.syncing, service.syncProgress];
  void bus.publish({ type: MessageTypes.SyncStarted, metadata });
  progress(0.421);
  progress(0.9, 'Rides');
  // 0.421 is 42.1 percent and is shown rounded up as 43; the 0.9 of another synchronisation leaves
  // no trace. Below, 1.2 is capped at 100.
  expect(state()).toEqual([true, 43]);
  progress(1.2);
  expect(state()).toEqual([true, 100]);
  void bus.publish({ type: MessageTypes.SyncCompleted, metadata });
  expect(state()).toEqual([false, 0]);
});

describe('a lazy entity', () => {
  it('arrives in a reaction, which asks for it once', async () => {
    const get = vi.spyOn(service, 'get');
    const read = () => [lazyEntity(service, 1), lazyEntity(service, 1), lazyEntity(service, null)];
    expect(onScreen(read)).toEqual([null, null, null]);
    await when(() => lazyEntity(service, 1) !== null);
    // Two readers of row 1 cause a single `get`, and a null id causes none.
    expect([lazyEntity(service, 1), get.mock.calls.length]).toEqual([service.entities.get(1), 1]);
  });

  it('that has not been read yet is no answer outside of a reaction, and one that does not exist is', async () => {
    expect(() => lazyEntity(service, 1)).toThrow('outside of a reaction');
    expect(() => runInAction(() => lazyEntity(service, 1))).toThrow('outside of a reaction');
    // Once `get` has found that row 99 does not exist, null is a known answer and no longer an
    // error outside of a reaction.
    expect([await service.get(99), lazyEntity(service, 99)]).toEqual([null, null]);
  });

  it('that could not be read is asked for again after a pause, however often a screen renders', async () => {
    // Only `setTimeout` is faked, so promises and the database go on working as usual.
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const warned = vi.spyOn(console, 'warn').mockReturnValue();
    onTestFinished(() => warned.mockRestore());
    const get = vi.spyOn(service, 'get').mockRejectedValueOnce(new Error('no'));
    const arrived = when(() => lazyEntity(service, 2) !== null);
    await vi.advanceTimersByTimeAsync(9000);
    onScreen(() => lazyEntity(service, 2));
    // After 9 seconds another render has not led to a second request. The next 1000 ms complete a
    // pause of 10 seconds, and the entity is asked for again.
    expect([warned.mock.calls.length, get.mock.calls.length]).toEqual([1, 1]);
    await vi.advanceTimersByTimeAsync(1000);
    await arrived;
    expect(get).toHaveBeenCalledTimes(2);
  });
});
