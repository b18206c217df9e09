/*
 * Tests how saves and deletions reach the listeners of one table: the order of the calls, repeated
 * registration, removal, and the publications that nobody hears.
 */
import { expect, it, vi } from 'vitest';
import { MobileEntityChangeManager } from './MobileEntityChangeManager';

it('calls the listeners of a table in order, each as often as it was added', () => {
  const changes = new MobileEntityChangeManager();
  const heard: string[] = [];
  const [first, second] = ['first', 'second'].map((name) => () => heard.push(name));
  const remove = changes.addEntitiesDeletedListener('Ride', first!);
  changes.addEntitiesDeletedListener('Ride', second!);
  changes.addEntitiesDeletedListener('Ride', first!);
  changes.publishEntitiesDeleted('Ride', [1]);
  remove();
  changes.publishEntitiesDeleted('Ride', [1]);
  // Each call of the same remover takes away one registration of that listener. This call takes
  // the last one left of `first`, and the call after it finds none and changes nothing.
  remove();
  remove();
  changes.publishEntitiesDeleted('Ride', [1]);
  expect(heard).toEqual(['first', 'second', 'first', 'second', 'first', 'second']);
});

it('says whether records are partial, and sends no event without records', () => {
  const changes = new MobileEntityChangeManager();
  const listener = vi.fn();
  changes.addEntitiesSavedListener('Ride', listener);
  const entities = [{ id: 1 }];
  changes.publishEntitiesSaved('Ride', [], 'source');
  changes.publishEntitiesSaved('Lap', entities);
  changes.publishEntitiesSaved('Ride', entities, 'source', true);
  expect(listener.mock.calls).toEqual([[{ type: 'mobile', entities, isPartialEntity: true }]]);
});
