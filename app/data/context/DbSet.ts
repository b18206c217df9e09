import { logFailureOf } from '@app/core/logging/failures';
import { type IObservableArray, runInAction } from 'mobx';
import type { EntitiesSavedEvent, EntityKey } from '../changes/EntityChangeManager';
import type { IDbConnection } from '../connection/IDbConnection';
import { fieldOf, type Predicate } from '../query/Condition';
import type { QueryBuilder } from '../query/QueryBuilder';
import type { Statement } from '../query/Statement';
import { AsyncRepository } from '../repositories/AsyncRepository';
import { MockRepository } from '../repositories/MockRepository';
import { type DatabaseTable, type EntityRow, rowOf } from '../tables/DatabaseTable';
import { getMockData, isMockTable } from '../tables/mockDataTable';
import type { BaseDataContext } from './BaseDataContext';
import { copyOf, DomainEntity } from './DomainEntity';
import { EntityCache } from './EntityCache';
import { FullQuery, type NavigationSelector, type OrderSelector } from './FullQuery';
import { type NavigationConfig, Navigations } from './Navigations';
import type { Grouping, KeyFunction } from './QueryMap';
import { Translations } from './Translations';

export type EntityClass<Entity extends DomainEntity> = new (row: any, dbSet: any) => Entity;
/** A row's values without the entity around them. */
export type RecordOf<Entity> = Omit<Entity, Exclude<keyof DomainEntity, 'id'>>;

/**
 * Queries and writes one table. Within a screen's scope a row always maps to the same entity, which is updated by every
 * write to its table. Outside a scope, each query creates fresh entities and nothing is cached.
 */
export class DbSet<Entity extends DomainEntity = DomainEntity> {
  private readonly cache = new EntityCache<Entity>();
  readonly navigations = new Navigations(this);
  readonly translations: Translations | null;
  /** The foreign keys that have already been looked up in this set, by property. */
  private readonly lookedFor = new Map<string, Set<unknown>>();
  private entityChangeListenersDisposer: (() => void) | null = null;
  private ownRepository: AsyncRepository<any> | null = null;

  constructor(
    readonly table: DatabaseTable<any>,
    readonly entityConstructor: EntityClass<Entity>,
    readonly navigationConfig: NavigationConfig,
    readonly context: BaseDataContext,
    readonly translationTable?: DatabaseTable<any>,
  ) {
    this.translations = translationTable ? new Translations(this, translationTable) : null;
    for (const row of getMockData(table)) this.cache.put(new entityConstructor({ ...row }, this));
  }

  get repository(): AsyncRepository<any> {
    const { _connection, _entityChangeManager } = this.context;
    const Repository = isMockTable(this.table) ? MockRepository : AsyncRepository;
    return (this.ownRepository ??= new Repository(
      this.table,
      _connection,
      _entityChangeManager,
      () => this.context.memberId,
    ));
  }

  set repository(repository: AsyncRepository<any>) {
    this.ownRepository = repository;
  }

  get queryBuilder(): QueryBuilder<any> {
    return this.repository.queryBuilder;
  }

  get connection(): IDbConnection {
    return this.context._connection;
  }

  // Queries

  query(): FullQuery<Entity> {
    return new FullQuery(this);
  }

  where(predicate: Predicate<Entity>): FullQuery<Entity> {
    return this.query().where(predicate);
  }

  include(...selectors: NavigationSelector<Entity>[]): FullQuery<Entity> {
    return this.query().include(...selectors);
  }

  orderBy(...selectors: OrderSelector<Entity>[]): FullQuery<Entity> {
    return this.query().orderBy(...selectors);
  }

  select<Value>(projection: (entity: Entity) => Value): FullQuery<Entity, Value> {
    return this.query().select(projection);
  }

  skip(count: number): FullQuery<Entity> {
    return this.query().skip(count);
  }

  take(count: number): FullQuery<Entity> {
    return this.query().take(count);
  }

  toArrayAsync(): Promise<Entity[]> {
    return this.query().toArrayAsync();
  }

  toObservableArray(): Promise<IObservableArray<Entity>> {
    return this.query().toObservableArray();
  }

  getObservable(id: EntityKey): Promise<Entity | null> {
    return this.query().getObservable(id);
  }

  toMap<Key>(keyOf: KeyFunction<Entity, Key>): Promise<Grouping<Entity, Key>> {
    return this.query().toMap(keyOf);
  }

  firstOrDefaultAsync(predicate?: Predicate<Entity>): Promise<Entity | null> {
    return (predicate ? this.where(predicate) : this.query()).firstOrDefaultAsync();
  }

  get(id: EntityKey): Promise<Entity | null> {
    return this.where(fieldOf<EntityKey>('id').equals(id)).firstOrDefaultAsync();
  }

  // Writes

  async save(entity: object, source?: string, publish = true): Promise<boolean> {
    const isWritten = await this.repository.save(entity, source, publish);
    if (entity instanceof DomainEntity) entity.persistChanges();
    return isWritten;
  }

  saveBatch(entities: readonly object[], source?: string): Promise<void> {
    return this.repository.saveBatch(entities, source);
  }

  upsert(entity: object, source?: string, publish = true): Promise<boolean> {
    return this.repository.upsert(entity, source, publish);
  }

  upsertBatch(entities: readonly object[], source?: string, publish = true): Promise<void> {
    return this.repository.upsertBatch(entities, source, publish);
  }

  update(entity: Partial<Entity> & { id: EntityKey }, source?: string, isPartialEntity = false): Promise<boolean> {
    return this.repository.update(entity, source, isPartialEntity);
  }

  delete(entity: { id: EntityKey }, source?: string): Promise<boolean> {
    return this.repository.delete(entity, source);
  }

  deleteById(id: EntityKey, source?: string): Promise<boolean> {
    return this.repository.deleteById(id, source);
  }

  deleteByIdBatch(ids: readonly EntityKey[], source?: string): Promise<readonly EntityKey[]> {
    return this.repository.deleteByIdBatch(ids, source);
  }

  publishEntitiesSaved(entities: readonly object[], source?: string): void {
    this.repository.publishEntitiesSaved(entities, source);
  }

  async findOrCreate(
    constraints: Partial<Entity>,
    defaults: Partial<Entity> = {},
    source?: string,
  ): Promise<RecordOf<Entity>> {
    return this.repository.findOrCreate(...this.transformFindOrCreateArgs(constraints, defaults), source);
  }

  protected transformFindOrCreateArgs(constraints: object, defaults: object): [constraints: object, defaults: object] {
    const columns = this.table.columnsArray.filter((column) => 'defaultValue' in column);
    const own = Object.fromEntries(columns.map(({ propertyName, defaultValue }) => [propertyName, defaultValue]));
    return [constraints, { ...own, ...defaults }];
  }

  /** The condition that every query of the set has to use. */
  forcedWhereCondition(condition: Statement, _alias: string): Statement {
    return condition;
  }

  // The cache

  getFromCache(id: EntityKey): Entity | undefined {
    return this.cache.get(id);
  }

  getAllFromCache<Key>(keyOf: KeyFunction<Entity, Key>, value: Key): readonly Entity[] {
    return this.cache.getAll(keyOf, value);
  }

  get entitiesSortedByUpdated(): readonly Entity[] {
    return 'updated' in this.table.columns ? this.cache.sortedByUpdated : [];
  }

  /** Groups the cached entities, and every one that comes later, until the scope ends. */
  addQueryMap<Key>(keyOf: KeyFunction<Entity, Key>, filter?: (entity: Entity) => boolean): Grouping<Entity, Key> {
    return this.cache.groupBy(keyOf, filter);
  }

  // Turning rows into entities

  get generation(): number {
    return this.cache.generation;
  }

  /**
   * Turns result rows into entities. Joined rows are nested in their parent row, and navigations are paths of names. If
   * the cache was emptied since the query began, the entities are returned but not cached.
   */
  async processEntitiesFromResultSet(
    rows: readonly EntityRow[],
    includes: readonly (readonly string[])[] = [],
    generation = this.generation,
  ): Promise<Entity[]> {
    const isOutdated = generation !== this.generation;
    const isKept = this.isFollowing && !isOutdated;
    const entities = runInAction(() => rows.map((row) => this.processEntityFromRaw(row, isKept)));
    if (isOutdated) return entities;
    await Promise.all([
      this.translations?.load(entities),
      ...includes.map((path) => this.navigations.loadLists(entities, path)),
    ]);
    this.checkForRequeries();
    return entities;
  }

  processEntityFromRaw(raw: EntityRow, isKept = this.isFollowing): Entity {
    const joined = Object.keys(this.navigationConfig).filter((name) => name in raw);
    const entity = this.entityFor(joined.length > 0 ? this.columnsOf(raw) : raw, isKept);
    for (const name of joined) {
      const row = raw[name] as EntityRow | null;
      const related = row && this.context.set(this.navigationConfig[name]!.table)!.processEntityFromRaw(row, isKept);
      if (related && !isKept) Object.assign(entity, { [name]: related });
    }
    return entity;
  }

  private entityFor(row: EntityRow, mayKeep: boolean): Entity {
    const isKept = mayKeep && this.accepts(row);
    const known = isKept ? this.cache.get(row.id as EntityKey) : undefined;
    known?.entityUpdate(row);
    const entity = known ?? new this.entityConstructor(row, this);
    if (isKept) this.cache.put(entity);
    return entity;
  }

  /** Whether the scope may hold the row. */
  protected accepts(row: EntityRow): boolean {
    return !this.table.tableName.endsWith('_Translation') || !('locale' in row) || row.locale === this.context.locale;
  }

  // Following writes to the table

  private get isFollowing(): boolean {
    return this.entityChangeListenersDisposer !== null;
  }

  /**
   * Makes the set cache its entities and follow every write to its table. It has no effect outside a screen's scope.
   */
  subscribeToSyncMessages(): void {
    if (this.isFollowing || !this.context.keepsEntities) return;
    this.context.watchMember();
    this.subscribeToLocaleChanges();
    const { _entityChangeManager: changes } = this.context;
    const { tableName } = this.table;
    const stopSaved = changes.addEntitiesSavedListener(tableName, (event) =>
      inBackground(this.handleEntitiesSaved(event)),
    );
    const stopDeleted = this.repository.onDeleted((ids) => this.handleEntitiesDeleted(ids));
    this.entityChangeListenersDisposer = () => {
      stopSaved();
      stopDeleted();
    };
  }

  private subscribeToLocaleChanges(): void {
    this.translations?.watch(() => inBackground(this.translations!.load(this.cache.all)));
  }

  async handleEntitiesSaved(event: EntitiesSavedEvent): Promise<void> {
    const unread = event.type === 'mobile' ? runInAction(() => this.merge(event.entities)) : event.ids;
    if (unread.length > 0) await this.where(fieldOf<EntityKey>('id').isIn(unread)).toArrayAsync();
    else this.checkForRequeries();
  }

  handleEntitiesDeleted(ids: readonly EntityKey[]): void {
    runInAction(() => ids.forEach((id) => this.cache.remove(id)));
  }

  private checkForRequeries(): void {
    inBackground(this.navigations.loadMissing(this.cache.all));
  }

  clear(): void {
    this.cache.clear();
    this.lookedFor.clear();
  }

  dispose(): void {
    this.clear();
    this.cache.dispose();
    this.navigations.dispose();
    this.translations?.dispose();
    this.entityChangeListenersDisposer?.();
    this.entityChangeListenersDisposer = null;
  }

  /**
   * Each key is looked up only once. Rows that are written later arrive as events, and two sets that refer to each
   * other would otherwise query a missing row for ever.
   */
  async loadPointedAt(property: string, keys: readonly unknown[]): Promise<void> {
    const lookedFor = this.lookedFor.get(property) ?? new Set();
    this.lookedFor.set(property, lookedFor);
    // Only a primary key is unique. For any other property, a cached match does not prove that all matches are cached.
    const isHeld = (key: unknown) => property === 'id' && !!this.cache.get(key as EntityKey);
    const missing = new Set(keys.filter((key) => key !== null && !lookedFor.has(key) && !isHeld(key)));
    if (missing.size === 0) return;
    for (const key of missing) lookedFor.add(key);
    await this.where(fieldOf(property).isIn(missing)).toArrayAsync();
  }

  /** Merges saved values into the cache, and returns the keys of the rows that must be read from the database. */
  private merge(saved: readonly object[]): EntityKey[] {
    const unread: EntityKey[] = [];
    for (const item of saved as readonly DomainEntity[]) {
      const row = this.columnsOf(item);
      if (!this.accepts(row)) continue;
      const known = this.cache.get(item.id);
      const isOurs = item._dbSet === (this as DbSet<any>) && (known ?? item) === item;
      if (isOurs) {
        item.persistChanges();
        this.cache.put(item as Entity);
      }
      const needed = known && !isOurs ? this.table.databaseKey : Object.keys(this.table.columns);
      if (!needed.every((property) => property in row)) unread.push(item.id);
      else if (!isOurs) this.entityFor(row, true);
    }
    return unread;
  }

  /** Writers hand over rows, entities of another scope, or objects of the domain model. */
  private columnsOf(item: object): EntityRow {
    const record = rowOf(item);
    const row: EntityRow = {};
    for (const { propertyName } of this.table.columnsArray) {
      if (propertyName in record) row[propertyName] = copyOf(record[propertyName]);
    }
    return row;
  }
}

function inBackground(work: Promise<unknown>): void {
  logFailureOf(work, 'Loading rows for an open screen failed');
}
