import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import { logFailure, logWarning } from '@app/core/logging/failures';
import type { Message } from '@app/core/messages/Message';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { type ICredentialService, ICredentialServiceType } from '@app/core/session/ICredentialService';
import { computed, isComputedProp, makeObservable, observable, runInAction, when } from 'mobx';
import { type EntitiesSavedEvent, EntityChangeManager, type EntityKey } from '../changes/EntityChangeManager';
import type { SqlRow } from '../connection/IDbConnection';
import { copyOf } from '../context/DomainEntity';
import type { Filter, QueryOptions } from '../query/Filter';
import type { AsyncRepository } from '../repositories/AsyncRepository';
import { type EntityRow, rowOf } from '../tables/DatabaseTable';
import { isUpdatable } from './defaultUpdateOptions';

type SyncMessageType = MessageTypes.SyncStarted | MessageTypes.SyncProgress | MessageTypes.SyncCompleted;

interface Identified {
  id: EntityKey;
}

/** Entities may set some of their properties in a way of their own. */
interface WithPropertySetters {
  getPropertySetter?(name: string): ((value: never) => void) | null | undefined;
}

/**
 * The entities of one table as the application shares them: one object for each row, loaded through the repository and
 * kept in step with every write to the table. Observable.
 */
export abstract class DomainService<Entity extends Identified, Row extends object = EntityRow> {
  loaded = false;
  loading = false;
  syncing = false;
  /** In percent. */
  syncProgress = 0;
  readonly entities = observable.map<EntityKey, Entity>({}, { deep: false });

  protected readonly _identifier = crypto.randomUUID();
  /** Counts how often the service was unloaded, so that results requested for a previous rider can be dropped. */
  private session = 0;
  /** The keys of rows that were looked up in vain, or deleted. */
  private readonly absent = new Set<EntityKey>();
  /** For each read under way, the keys of the rows that were written since it began. */
  private readonly writtenSince = new Set<Set<EntityKey>>();
  /**
   * True for a table whose `updated` this device sets too. The times of two clocks cannot be compared, so the cache
   * then takes over every stored row.
   */
  protected readonly isStampedHere: boolean = false;
  /** The synchronisation whose progress the service shows. */
  protected readonly syncCommandName: string | null = null;

  constructor(
    readonly repository: AsyncRepository<Row>,
    protected readonly messageBus: MessageBus = inject(MessageBus),
    protected readonly credentialService: ICredentialService = inject(ICredentialServiceType),
    protected readonly entityChangeManager: EntityChangeManager = inject(EntityChangeManager),
  ) {
    makeObservable(this, {
      loaded: observable,
      loading: observable,
      syncing: observable,
      syncProgress: observable,
      memberId: computed,
      entityList: computed,
    });
    const table = repository.entityName;
    entityChangeManager.addEntitiesSavedListener(table, (event) =>
      this.handleEntitiesSaved(event).catch((failure: unknown) =>
        logFailure(`Saved rows of ${table} were not taken over`, failure),
      ),
    );
    repository.onDeleted((ids) => this.unsetEntities(ids));
    this.followSynchronisation();
  }

  /** The entity object for a row. */
  protected abstract createDomainEntity(record: Row): Entity;

  get memberId(): number | null {
    return this.credentialService.memberId;
  }

  /** The entities in the order in which they were cached. */
  get entityList(): Entity[] {
    return [...this.entities.values()];
  }

  // Reading

  /** Whether the cache tells about the row. If not, the row may exist without being cached. */
  hasRead(id: EntityKey): boolean {
    return this.loaded || this.entities.has(id) || this.absent.has(id);
  }

  fetch(options?: QueryOptions<Row>): Promise<Row[]> {
    return this.repository.all(options);
  }

  async fetchEntities(options?: QueryOptions<Row>): Promise<Entity[]> {
    return this.shareAll(this.upToDate(() => this.fetch(options)));
  }

  /** Returns fresh entities, which are neither cached nor shared. */
  async fetchDomain(options?: QueryOptions<Row>): Promise<Entity[]> {
    return (await this.fetch(options)).map((record) => this.createDomainEntity(record));
  }

  async get(id: EntityKey): Promise<Entity | null> {
    const known = this.entities.get(id);
    if (known) return known;
    const find = async () => [await this.repository.find(id)].filter((record) => record !== null);
    const [entity] = await this.shareAll(this.upToDate(find));
    if (!entity) this.absent.add(id);
    return entity ?? null;
  }

  /** Cached entities come first in the result. */
  async batchGetByIds(ids: readonly EntityKey[]): Promise<Entity[]> {
    const known = ids.flatMap((id) => this.entities.get(id) ?? []);
    const missing = ids.filter((id) => !this.entities.has(id));
    if (missing.length === 0) return known;
    const found = await this.shareAll(this.upToDate(() => this.repository.get(missing)));
    for (const id of missing) if (!this.entities.has(id)) this.absent.add(id);
    return [...known, ...found];
  }

  insertEntitiesFromDB(rows: Iterable<SqlRow>): Entity[] {
    const { valueConverter } = this.repository;
    return this.setEntities(Array.from(rows, (row) => this.createDomainEntity(valueConverter.toEntity(row))));
  }

  // Loading

  async load(filter?: Filter<Row>, reset = true): Promise<void> {
    if (!this.loaded) await this.reload(filter, reset);
  }

  /** Reads the rows that are not cached yet. A call during a load waits for that one instead. */
  async reload(filter?: Filter<Row>, reset = true): Promise<void> {
    if (this.loading) return when(() => !this.loading);
    this.startLoading();
    if (reset) this.setLoaded(false);
    const { session } = this;
    const start = performance.now();
    try {
      const exclude = { id: [...this.entities.keys()] } as QueryOptions<Row>['exclude'];
      const records = await this.upToDate(() => this.fetch({ exclude, filter }));
      if (session === this.session) this.takeLoaded(records, reset);
    } catch (failure) {
      logFailure(`${this.repository.entityName} could not be loaded`, failure);
    }
    console.debug('load complete', this.repository.entityName, performance.now() - start);
    if (session !== this.session) return;
    this.stopLoading();
    if (this.loaded) this.onLoaded();
  }

  protected onLoaded(): void {}

  unloadService(): void {
    this.session++;
    this.absent.clear();
    runInAction(() => {
      this.entities.clear();
      this.loaded = false;
      // The next rider's load does not wait for one whose rows are no longer wanted.
      this.loading = false;
    });
  }

  // Writing

  async findOrAddEntity(constraints: Partial<Row>): Promise<Entity> {
    const finding = this.repository.findOrCreate(constraints, {}, this._identifier);
    return (await this.shareAll(finding.then((record) => [record])))[0]!;
  }

  /** Gives the shared object, which need not be the one that was passed. */
  async addOrUpdateEntity(entity: Entity): Promise<Entity> {
    const { session } = this;
    await this.repository.save(entity, this._identifier);
    return session === this.session ? this.setEntity(entity) : entity;
  }

  async save(...entities: Entity[]): Promise<Entity[]> {
    const { session } = this;
    await this.repository.saveBatch(entities, this._identifier);
    return session === this.session ? this.setEntities(entities) : entities;
  }

  async deleteEntity(entity: Entity): Promise<void> {
    await this.repository.delete(entity, this._identifier);
    this.unsetEntity(entity.id);
  }

  async deleteByIdBatch(ids: readonly EntityKey[]): Promise<void> {
    await this.repository.deleteByIdBatch(ids, this._identifier);
    this.unsetEntities(ids);
  }

  // The cache

  /** Caches the entity, or copies its values into the one that is cached already. Returns the cached one. */
  setEntity(entity: Entity): Entity {
    const known = this.entities.get(entity.id);
    if (known && known !== entity) this.updateFromSync(known, entity);
    if (!known) runInAction(() => this.entities.set(entity.id, entity));
    return known ?? entity;
  }

  setEntities(entities: readonly Entity[]): Entity[] {
    return runInAction(() => entities.map((entity) => this.setEntity(entity)));
  }

  unsetEntity(id: EntityKey): Entity | null {
    const entity = this.entities.get(id) ?? null;
    this.absent.add(id);
    runInAction(() => this.entities.delete(id));
    return entity;
  }

  canAddOrUpdateEntity(_entity: object): boolean {
    return true;
  }

  /** Copies the properties that both have, unless the target is newer. */
  updateFromSync(target: Entity, source: object): void {
    if (isUpdatable(target) && isUpdatable(source) && this.isNewer(target.updated, source.updated)) {
      const stamps = [target.updated.toISOString(), source.updated.toISOString()];
      const { entityName } = this.repository;
      console.debug(`DomainService - ${entityName} - in memory copy is newer than source`, target.id, ...stamps);
      return;
    }
    runInAction(() => {
      for (const [name, value] of Object.entries(rowOf(source))) {
        if (!Object.hasOwn(target, name) || isComputedProp(target, name)) continue;
        // The row stores an undefined value as NULL.
        const copy = copyOf(value ?? null);
        const set = (target as WithPropertySetters).getPropertySetter?.(name);
        if (set) set.call(target, copy as never);
        else Object.assign(target, { [name]: copy });
      }
    });
  }

  /** Whether the cached entity, by its `updated`, outranks an incoming copy. */
  protected isNewer(cached: DateTime, incoming: DateTime): boolean {
    return !this.isStampedHere && cached.isAfter(incoming, 'second');
  }

  /** Whether a row that was read may be handed out. */
  protected isVisible(_record: object): boolean {
    return true;
  }

  protected startLoading(): void {
    runInAction(() => (this.loading = true));
  }

  protected stopLoading(): void {
    runInAction(() => (this.loading = false));
  }

  setLoaded(value: boolean): void {
    runInAction(() => (this.loaded = value));
  }

  protected setSyncing(value: boolean): void {
    runInAction(() => (this.syncing = value));
  }

  protected setSyncProgress(value: number): void {
    runInAction(() => (this.syncProgress = value));
  }

  /** The cached object for each record, or a new one where another call has not cached it meanwhile. */
  private async shareAll(reading: Promise<readonly Row[]>): Promise<Entity[]> {
    const { session } = this;
    const records = (await reading).filter((record) => this.isVisible(record));
    if (session !== this.session) return records.map((record) => this.createDomainEntity(record));
    return runInAction(() =>
      records.map(
        (record) => this.entities.get((record as Identified).id) ?? this.setEntity(this.createDomainEntity(record)),
      ),
    );
  }

  private takeLoaded(records: readonly Row[], isWhole: boolean): void {
    runInAction(() => {
      this.setEntities(records.map((record) => this.createDomainEntity(record)));
      if (isWhole) this.setLoaded(true);
    });
  }

  private unsetEntities(ids: readonly EntityKey[]): void {
    this.noteWritten(ids);
    runInAction(() => ids.forEach((id) => this.unsetEntity(id)));
  }

  /**
   * A change event may arrive before the result of an earlier read. If it names one of the rows, the read is repeated.
   */
  private async upToDate(read: () => Promise<readonly Row[]>): Promise<readonly Row[]> {
    const written = new Set<EntityKey>();
    this.writtenSince.add(written);
    const records = await read().finally(() => this.writtenSince.delete(written));
    return records.some((record) => written.has((record as Identified).id)) ? this.upToDate(read) : records;
  }

  private noteWritten(ids: readonly EntityKey[]): void {
    for (const written of this.writtenSince) ids.forEach((id) => written.add(id));
  }

  // Following the table and its synchronisation

  private async handleEntitiesSaved(event: EntitiesSavedEvent): Promise<void> {
    this.noteWritten(event.type === 'mobile' ? event.entities.map((entity) => (entity as Identified).id) : event.ids);
    const saved =
      event.type === 'mobile'
        ? event.entities
        : await this.repository.all({ filter: { id: event.ids } as Filter<any> });
    runInAction(() => saved.forEach((record) => this.takeSaved(record as Row & Identified)));
  }

  private takeSaved(record: Row & Identified): void {
    const known = this.entities.get(record.id);
    // A partial record may lack `memberId`, so the cached entity supplies it.
    const owned = known && !('memberId' in record) ? known : record;
    if (!this.canAddOrUpdateEntity(owned)) return;
    if (known) {
      if ((known as object) !== record) this.updateFromSync(known, record);
    } else if (this.repository.isPartialEntity(record)) {
      const { entityName } = this.repository;
      logWarning('Unable to create entity because we detected it is a partial', entityName, record.id);
    } else {
      this.setEntity(this.createDomainEntity(rowOf(record) as Row));
    }
  }

  private followSynchronisation(): void {
    const on = <Type extends SyncMessageType>(type: Type, handle: (message: Message<Type>) => void) =>
      this.messageBus.subscribe(type, (message) => {
        if (message.metadata.name === this.syncCommandName) handle(message);
      });
    on(MessageTypes.SyncStarted, () => this.setSyncing(true));
    on(MessageTypes.SyncProgress, ({ info }) => this.setSyncProgress(Math.min(100, Math.ceil(100 * info.percentage))));
    on(MessageTypes.SyncCompleted, () => {
      this.setSyncing(false);
      this.setSyncProgress(0);
    });
  }
}
