/*
 * Builds the real container over an in-memory storage and checks that its services can be
 * resolved, then tries a few behaviours that depend on the wiring. The container is created once
 * and shared, so a test must leave no modal open for the next.
 */
import { INoticeServiceType } from '@app/api/INoticeService';
import { ModalService } from '@app/components/modal/ModalService';
import { Container } from '@app/core/container/Container';
import { createScreenScope } from '@app/core/container/scopedContainer';
import type { Identifier } from '@app/core/container/Token';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { DbContext } from '@app/data/context/DbContext';
import { openMemoryStorage } from '@platform/storage/openMemoryStorage';
// @vitest-environment document
import { readFileSync } from 'node:fs';
import { beforeAll, expect, test } from 'vitest';
import { migrationRunnerOf } from '../launch/migrationRunnerOf';
import { bindStorage } from './bindStorage';
import { configureContainer } from './configureContainer';

const bound = new Set<Identifier<unknown>>();

/**
 * Records each identifier as it is bound, which gives the first test its list without a second one
 * to maintain.
 */
class ObservedContainer extends Container {
  override bind<T>(identifier: Identifier<T>) {
    bound.add(identifier);
    return super.bind(identifier);
  }
}

let container: Container;

beforeAll(async () => {
  // The observer is passed in empty, so that the bindings made by `configureContainer` are
  // recorded.
  container = configureContainer(new ObservedContainer());
  const storage = await openMemoryStorage();
  bindStorage(container, storage, await storage.openDatabase('/databases/test.sqlite'));
});

/** Every class that declares or inherits a marker. A base class is built through its subclasses. */
async function selfBindingClasses(): Promise<Identifier<unknown>[]> {
  const loaders = import.meta.glob<object>(['/app/**/*.{ts,tsx}', '!**/*.test.*']);
  // Reads the source first and imports only files that export a class, which spares loading the
  // rest.
  const withClasses = Object.entries(loaders).filter(([path]) =>
    /^export .*class /m.test(readFileSync(`.${path}`, 'utf8')),
  );
  const modules = await Promise.all(withClasses.map(([, load]) => load()));
  const marked = modules
    .flatMap(Object.values)
    .filter((exported) => exported?.singleton === true || exported?.belongsToRider === true);
  // The markers are inherited, so a base class passes the filter too. If `B` extends a marked `A`,
  // `A` is the prototype of `B` and is dropped, while `B` stays.
  const bases = new Set(marked.map(Object.getPrototypeOf));
  return marked.filter((type) => !bases.has(type));
}

test(
  'every service finds its collaborators, and none keeps what belongs to a rider',
  { timeout: 120_000 },
  async () => {
    container.beginSignIn();
    const failures: string[] = [];
    for (const identifier of [...bound, ...(await selfBindingClasses())]) {
      try {
        container.getAll(identifier);
      } catch (failure) {
        // Failures are collected and compared at the end, so one run names each service that
        // cannot be built.
        failures.push(`${identifier.name}: ${String(failure)}`);
      }
    }
    expect(failures).toEqual([]);
    expect(() => migrationRunnerOf(container)).not.toThrow();
  },
);

test('a screen has one data context for itself, everybody else a new one', () => {
  const screen = createScreenScope(container);
  expect(screen.get(DbContext)).toBe(screen.get(DbContext));
  expect(container.get(DbContext)).not.toBe(container.get(DbContext));
});

test('a logger has the name that was passed to `inject`', () => {
  expect(container.get(ITaggedLoggerType, 'HttpClient').tag).toBe('HttpClient');
  expect(container.get(ITaggedLoggerType).tag).toBe('TaggedLogger-not-named');
});

test('a patient notice waits for the open modal, and closes only itself when it is taken back', () => {
  const modals = container.get(ModalService);
  const ask = (title: string) => modals.basic({ title, message: '', primaryLabel: 'OK' });
  // Returns the function that takes the notice back.
  const raise = () =>
    container.get(INoticeServiceType).show({ title: 'Notice', message: '', primaryLabel: 'OK', isPatient: true });
  const shown = () => modals.isOpen && modals.props;

  ask('Question');
  // Both notices wait behind the question. Taking back the first must neither close the question
  // nor remove the second.
  const [outdated, valid] = [raise(), raise()];
  outdated();
  expect(shown()).toMatchObject({ title: 'Question' });
  modals.close();
  expect(shown()).toMatchObject({ title: 'Notice' });
  valid();
  expect(shown()).toBe(false);

  // With no modal open, this notice is up at once, and the next question takes its place. Taking
  // the notice back afterwards must leave that question alone.
  const replaced = raise();
  ask('Another question');
  replaced();
  expect(shown()).toMatchObject({ title: 'Another question' });
  modals.close();
});
