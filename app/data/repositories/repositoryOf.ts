/*
 * Builds base classes with the table already filled in, so that a subclass can be constructed
 * without arguments. The defaults call `inject` when an instance is made, not when the class is
 * declared.
 */
import { inject } from '@app/core/container/inject';
import { EntityChangeManager } from '../changes/EntityChangeManager';
import { type IDbConnection, IDbConnectionType } from '../connection/IDbConnection';
import type { DatabaseTable } from '../tables/DatabaseTable';
import { AsyncRepository } from './AsyncRepository';
import { type Translation, TranslationRepository } from './TranslationRepository';

/** `class TeamRepository extends repositoryOf(teamTable) {}`: a repository that is its own identifier. */
export function repositoryOf<Row extends object>(table: DatabaseTable<Row>) {
  return class extends AsyncRepository<Row> {
    constructor(
      connection: IDbConnection = inject(IDbConnectionType),
      entityChangeManager: EntityChangeManager = inject(EntityChangeManager),
      memberId?: () => number | null,
    ) {
      // When `memberId` is left out, undefined is passed on and the default in `AsyncRepository`
      // applies.
      super(table, connection, entityChangeManager, memberId);
    }
  };
}

/**
 * Takes no `memberId` function, so here that default always decides. Rows need an `id` and a
 * `locale`, which `findLocale` filters on.
 */
export function translationRepositoryOf<Row extends Translation>(table: DatabaseTable<Row>) {
  return class extends TranslationRepository<Row> {
    constructor(
      connection: IDbConnection = inject(IDbConnectionType),
      entityChangeManager: EntityChangeManager = inject(EntityChangeManager),
    ) {
      super(table, connection, entityChangeManager);
    }
  };
}
