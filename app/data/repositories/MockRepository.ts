/*
 * Answers `all`, `get` and `find` from rows loaded once at construction, without regard to filters
 * or members. The overridden writes reject with the name of the operation, and the inherited
 * `update` is refused through `executeUpdate`.
 */
import type { EntityKey } from '../changes/EntityChangeManager';
import { getMockData } from '../tables/mockDataTable';
import { AsyncRepository } from './AsyncRepository';

/** Gives the rows of a mock table. It never touches the database, and refuses every write. */
export class MockRepository extends AsyncRepository<any> {
  private readonly rows: readonly any[] = getMockData(this.tableShape);

  override async all(): Promise<any[]> {
    // A copy of the list, so that a caller may sort it; the row objects are shared.
    return [...this.rows];
  }

  override async get(ids: readonly EntityKey[]): Promise<any[]> {
    // Rows come in the order of the mock data, not of `ids`, and an id given twice yields one row.
    return this.rows.filter(({ id }) => ids.includes(id));
  }

  override async find(key: EntityKey): Promise<any> {
    return this.rows.find(({ id }) => id === key) ?? null;
  }

  override async findOrCreate(): Promise<never> {
    throw new Error('Find or Create not supported for mock data');
  }

  override save(): Promise<never> {
    return refuse('save');
  }

  override saveBatch(): Promise<never> {
    return refuse('save');
  }

  override upsert(): Promise<never> {
    return refuse('upsert');
  }

  override upsertBatch(): Promise<never> {
    return refuse('upsert');
  }

  override executeUpdate(): Promise<never> {
    return refuse('executeUpdate');
  }

  override delete(): Promise<never> {
    return refuse('delete');
  }

  override deleteById(): Promise<never> {
    return refuse('delete');
  }

  override deleteByIdBatch(): Promise<never> {
    return refuse('delete');
  }
}

/**
 * Being async, it rejects instead of throwing at the call.
 */
async function refuse(operation: string): Promise<never> {
  throw new Error(`${operation} not supported for mock data yet`);
}
