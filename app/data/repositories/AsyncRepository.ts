/*
 * Turns calls for the rows of a table into statements, runs them on the connection and tells the
 * entity change manager about successful writes. The query builder makes each statement, `read`
 * and `write` send it, and the value converter turns result rows into entities. Calls that go by
 * id also pass on what `owner` gives, so that where `memberId` is in the table's key they meet the
 * row of one rider only. Listeners are told after the database has answered, and `executeUpdate`
 * leaves telling them to its caller.
 */
import { inject } from '@app/core/container/inject';
import { logFailure } from '@app/core/logging/failures';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { EntityChangeManager, type EntityKey } from '../changes/EntityChangeManager';
import { type IDbConnection, IDbConnectionType, type IDbResultSet } from '../connection/IDbConnection';
import { DbValueConverter } from '../converters/DbValueConverter';
import type { Filter, QueryOptions } from '../query/Filter';
import { QueryBuilder } from '../query/QueryBuilder';
import type { Statement } from '../query/Statement';
import { type DatabaseTable, type EntityRow, rowOf } from '../tables/DatabaseTable';

/**
 * Asks the credentials at each call instead of keeping the number, so that a repository that
 * outlives a change of rider follows the new one.
 */
function signedInMember(): () => number | null {
  const credentials = inject.lazy(ICredentialServiceType);
  return () => credentials().memberId;
}

function isKeyedByMember({ databaseKey }: DatabaseTable<any>): boolean {
  return databaseKey.includes('memberId');
}

/**
 * Reads and writes the rows of one table, and announces every write. Where several riders have rows with the same `id`,
 * it reaches only those of one rider: the one named in the given row, or else the signed-in one.
 */
export class AsyncRepository<Row extends object = EntityRow> {
  readonly valueConverter: DbValueConverter<Row>;
  readonly queryBuilder: QueryBuilder<Row>;
  /**
   * Reads by `find` that are still running, under the joined parameters of their statement. An
   * entry goes as soon as its read ends, so this is no cache of rows.
   */
  private readonly finds = new Map<string, Promise<Row | null>>();

  /**
   * The default of `memberId` looks at `tableShape`, which therefore has to come before it. A
   * table without `memberId` in its key gets a function that gives null and never asks for the
   * credentials.
   */
  constructor(
    readonly tableShape: DatabaseTable<Row>,
    protected readonly connection: IDbConnection = inject(IDbConnectionType),
    protected readonly entityChangeManager: EntityChangeManager = inject(EntityChangeManager),
    private readonly memberId: () => number | null = isKeyedByMember(tableShape) ? signedInMember() : () => null,
  ) {
    this.valueConverter = new DbValueConverter(tableShape);
    this.queryBuilder = new QueryBuilder(tableShape, this.valueConverter);
  }

  get entityName(): string {
    return this.tableShape.tableName;
  }

  /**
   * No owner is passed on here, nor in `extreme`: a caller that wants the rows of one member says
   * so in the filter.
   */
  async all(options: QueryOptions<Row> = {}): Promise<Row[]> {
    return this.read(this.queryBuilder.buildAllQuery(options), options.columns);
  }

  /** Concurrent calls for the same id share one read. */
  async find(id: EntityKey): Promise<Row | null> {
    const statement = this.queryBuilder.buildFindQuery(id, this.owner());
    const key = statement.params.join();
    // Whoever comes while the read is running gets the same promise, and with it the same row
    // object or the same failure.
    const running = this.finds.get(key);
    if (running) return running;
    const find = this.connection
      .repositoryReadStatement(statement.text, statement.params)
      // This happens at once, so that a listener told of a later write reads the rows again.
      .finally(() => this.finds.delete(key))
      .then((result) => result.map((row) => this.valueConverter.toEntity(row))[0] ?? null);
    // `finally` calls back in a later microtask, so the entry is in the map before it can be
    // removed, even if the read has already ended.
    this.finds.set(key, find);
    return find;
  }

  async get(ids: readonly EntityKey[]): Promise<Row[]> {
    return this.read(this.queryBuilder.buildGetQuery(ids, this.owner()));
  }

  /** The least or the greatest value of a property among the rows that match; null without any. */
  async extreme<Property extends keyof Row & string>(
    aggregate: 'MIN' | 'MAX',
    property: Property,
    filter: Filter<Row> = {},
  ): Promise<Row[Property] | null> {
    const [row] = await this.read(this.queryBuilder.buildExtremeQuery(aggregate, property, filter), [property]);
    // Both a result without rows and a null in the column come out as null.
    return row?.[property] ?? null;
  }

  async findOrCreate(constraints: Partial<Row>, defaults: Partial<Row> = {}, source?: string): Promise<Row> {
    // The write comes first and the row is then read back by the same constraints. A count above 0
    // tells that the row is new, and only then is it announced.
    const { rowsAffected } = await this.write(this.queryBuilder.buildFindOrCreate(rowOf(constraints), rowOf(defaults)));
    const [row] = await this.all({ filter: constraints as Filter<Row> });
    if (!row) throw new Error('findOrCreate failed to actually create something.');
    if (rowsAffected > 0) this.publishEntitiesSaved([row], source);
    return row;
  }

  async save(entity: object, source?: string, publish = true): Promise<boolean> {
    const result = await this.write(this.queryBuilder.buildSaveQuery(entity));
    // Changes the caller's own object, and does so before the announcement, so that listeners see
    // the generated key.
    giveKey(entity, result);
    if (!this.wasMutationSuccessful(result.rowsAffected)) return false;
    if (publish) this.publishEntitiesSaved([entity], source);
    return true;
  }

  async upsert(entity: object, source?: string, publish = true): Promise<boolean> {
    return this.save(entity, source, publish);
  }

  async saveBatch(entities: readonly object[], source?: string): Promise<void> {
    this.publishEntitiesSaved(await this.writeBatch(entities, 'save'), source);
  }

  async upsertBatch(entities: readonly object[], source?: string, publish = true): Promise<void> {
    const written = await this.writeBatch(entities, 'upsert');
    if (publish) this.publishEntitiesSaved(written, source);
  }

  /** Writes the given properties of the row with the entity's `id`. */
  async update(entity: Partial<Row> & { id: EntityKey }, source?: string, isPartialEntity = false): Promise<boolean> {
    const { id, ...values } = rowOf(entity);
    const owner = this.owner(entity);
    if (!(await this.executeUpdate(values, { id, ...owner }))) return false;
    // For a table keyed by member the announcement names the rider even if the caller did not, so
    // that listeners can tell whose row has changed.
    this.publishEntitiesSaved(['memberId' in owner ? { ...entity, ...owner } : entity], source, isPartialEntity);
    return true;
  }

  async executeUpdate(values: EntityRow, conditions: EntityRow): Promise<boolean> {
    const { rowsAffected } = await this.write(this.queryBuilder.buildUpdateStatement(values, conditions));
    return this.wasMutationSuccessful(rowsAffected);
  }

  async delete(entity: { id: EntityKey }, source?: string): Promise<boolean> {
    return this.deleteRow(entity.id, this.owner(entity), source);
  }

  async deleteById(id: EntityKey, source?: string): Promise<boolean> {
    return this.deleteRow(id, this.owner(), source);
  }

  async deleteByIdBatch(ids: readonly EntityKey[], source?: string): Promise<readonly EntityKey[]> {
    const { rowsAffected } = await this.write(this.queryBuilder.buildDeleteByBatchIdQuery(ids, this.owner()));
    if (rowsAffected === ids.length) this.publishEntitiesDeleted(ids, source);
    return ids;
  }

  publishEntitiesSaved(entities: readonly object[], source?: string, isPartialEntity = false): void {
    this.entityChangeManager.publishEntitiesSaved(this.entityName, entities, source, isPartialEntity);
  }

  publishEntitiesDeleted(ids: readonly EntityKey[], source?: string): void {
    this.entityChangeManager.publishEntitiesDeleted(this.entityName, ids, source);
  }

  /**
   * Calls back with the keys of deleted rows, and returns a function that unsubscribes. Where several riders have rows
   * with the same `id`, it reports a key only if the signed-in member has no row left under it.
   */
  onDeleted(listener: (ids: readonly EntityKey[]) => void): () => void {
    return this.entityChangeManager.addEntitiesDeletedListener(this.entityName, (ids) => {
      if (!isKeyedByMember(this.tableShape)) return listener(ids);
      const isLeft = (id: EntityKey, rows: readonly Row[]) => rows.some((row) => (row as EntityRow).id === id);
      // If ids 4 and 5 are reported and the signed-in member still has a row 4, the listener gets
      // [5]. The list may also be empty. The comparison is strict, so a key given as text does not
      // match a numeric `id`. A listener that throws here ends up in the log, while in the direct
      // call above the error goes to the caller.
      return this.get(ids)
        .then((rows) => listener(ids.filter((id) => !isLeft(id, rows))))
        .catch((failure: unknown) => logFailure(`Deleted rows of ${this.entityName} were not passed on`, failure));
    });
  }

  isPartialEntity(entity: object): boolean {
    // Looks at own keys only: a property that holds undefined counts as present, a getter on the
    // prototype does not.
    return !this.tableShape.columnsArray.every(({ propertyName }) => Object.hasOwn(entity, propertyName));
  }

  /**
   * `save`, `executeUpdate`, `deleteRow` and `writeChunk` ask this about each single row, so an
   * override changes what all of them take for success.
   */
  wasMutationSuccessful(rowsAffected: number): boolean {
    return rowsAffected === 1;
  }

  private async deleteRow(id: EntityKey, owner: EntityRow, source?: string): Promise<boolean> {
    const { rowsAffected } = await this.write(this.queryBuilder.buildDeleteByIdQuery(id, owner));
    if (!this.wasMutationSuccessful(rowsAffected)) return false;
    this.publishEntitiesDeleted([id], source);
    return true;
  }

  private owner(row: object = {}): EntityRow {
    if (!isKeyedByMember(this.tableShape)) return {};
    // A `memberId` property in the row decides even when it holds null or undefined. The signed-in
    // member is asked only when the property is absent.
    return { memberId: 'memberId' in row ? row.memberId : this.memberId() };
  }

  private async read(statement: Statement, columns?: readonly (keyof Row & string)[]): Promise<Row[]> {
    const result = await this.connection.repositoryReadStatement(statement.text, statement.params);
    return result.map((row) => this.valueConverter.toEntity(row, columns));
  }

  private write({ text, params }: Statement): Promise<IDbResultSet> {
    return this.connection.executeStatement(text, params);
  }

  /**
   * Writes the entities in one transaction and returns those that were written. A failing chunk is halved until the bad
   * rows are isolated, so that the others are still saved.
   */
  private async writeBatch(entities: readonly object[], operation: 'save' | 'upsert'): Promise<object[]> {
    // An empty batch runs no statement and returns an empty list.
    const chunks = entities.length > 0 ? [entities] : [];
    const failures: unknown[] = [];
    const written: object[] = [];
    // With five entities of which the third is bad, the whole batch fails and is split into 1-2
    // and 3-5. The later half is popped first, fails and becomes 3 and 4-5. Then 4-5 is written, 3
    // fails alone and is recorded, and 1-2 is written. The result is therefore not in the order of
    // the input.
    for (let chunk = chunks.pop(); chunk; chunk = chunks.pop()) {
      try {
        written.push(...(await this.writeChunk(chunk)));
      } catch (failure) {
        const half = Math.floor(chunk.length / 2);
        // A single entity gives a half of 0 and cannot be split further, so its failure is final.
        if (half === 0) failures.push(failure);
        else chunks.push(chunk.slice(0, half), chunk.slice(half));
      }
    }
    // A lone failure is thrown as it is, which keeps its type and message for the caller.
    if (failures.length === 1) throw failures[0];
    if (failures.length > 1) {
      throw new Error(
        `Failed to ${operation} batch of ${entities.length} entities. ${failures.length} errors occurred.`,
      );
    }
    return written;
  }

  private async writeChunk(entities: readonly object[]): Promise<object[]> {
    const statements = entities.map((entity) => this.queryBuilder.buildSaveQuery(entity));
    // Inside a transaction the statements must run on the object handed to the callback, not
    // through `write`, which uses the repository's own connection.
    const results = this.connection.allowBatchSaving
      ? await this.connection.transaction((transaction) =>
          Promise.all(statements.map(({ text, params }) => transaction.executeStatement(text, params))),
        )
      : await Promise.all(statements.map((statement) => this.write(statement)));
    // `Promise.all` keeps the order of the statements, so a result belongs to the entity with the
    // same index. Keys are given only after the whole chunk has succeeded.
    entities.forEach((entity, index) => giveKey(entity, results[index]!));
    return entities.filter((_, index) => this.wasMutationSuccessful(results[index]!.rowsAffected));
  }
}

/** Copies the key that the database generated to an entity that had none. */
function giveKey(entity: { id?: EntityKey | null }, { insertId }: IDbResultSet): void {
  // An existing key is never replaced, and an `insertId` of 0 leaves the entity without one.
  if ((entity.id === undefined || entity.id === null) && insertId > 0) entity.id = insertId;
}
