import { isDateTime, isDuration } from '@app/core/dates/DateTime';
import { _isComputingDerivation, createAtom, type IAtom } from 'mobx';
import type { EntityKey } from '../changes/EntityChangeManager';
import type { EntityRow } from '../tables/DatabaseTable';
import type { DbSet } from './DbSet';

/**
 * One row of a table in memory. Its columns are properties of the entity and share one observable: an observer of any
 * column is notified when any column changes.
 */
export class DomainEntity {
  declare id: EntityKey;

  readonly #dbSet: DbSet;
  /** The values as they were last loaded or persisted. */
  #row: EntityRow;
  /** The values that were assigned since and are not persisted yet. They take precedence over the row. */
  #written: EntityRow | null = null;
  /** Related entities that were assigned directly, because no cache holds them. */
  #related: Record<string, unknown> | null = null;
  /** The atom is created when the entity is first observed. */
  #atom: IAtom | null = null;

  /** The entity takes ownership of the row, so the caller must not change it afterwards. */
  constructor(row: object, dbSet: DbSet) {
    this.#row = row as EntityRow;
    this.#dbSet = dbSet;
    for (const name in row) Object.defineProperty(this, name, DomainEntity.#columnAccessor(name));
    for (const name in dbSet.navigationConfig)
      Object.defineProperty(this, name, DomainEntity.#navigationAccessor(name));
  }

  get _source(): EntityRow {
    return this.#row;
  }

  get _dbSet(): DbSet {
    return this.#dbSet;
  }

  /** Applies newer values of the same row. Assigned values that are not persisted yet are kept. */
  entityUpdate(row: object): void {
    for (const name in row) {
      if (!(name in this.#row)) Object.defineProperty(this, name, DomainEntity.#columnAccessor(name));
    }
    Object.assign(this.#row, row);
    this.#forgetPersisted();
    this.#atom?.reportChanged();
  }

  /** Marks the current values as saved. */
  persistChanges(): void {
    if (!this.#written) return;
    Object.assign(this.#row, this.#written);
    this.#written = null;
  }

  /** The row as it would be saved: current values, texts untranslated. */
  toJS(): EntityRow {
    const own = this.#written ?? this.#row;
    const values = Object.keys(this).map((name) => [name, name in own ? copyOf(own[name]) : this[name as keyof this]]);
    return Object.fromEntries(values);
  }

  #watch(): void {
    if (_isComputingDerivation()) (this.#atom ??= createAtom('DomainEntity')).reportObserved();
  }

  #read(name: string): unknown {
    this.#watch();
    return copyOf(this.#dbSet.translations?.textOf(this, name) ?? (this.#written ?? this.#row)[name]);
  }

  #write(name: string, value: unknown): void {
    this.#written ??= Object.create(this.#row) as EntityRow;
    this.#written[name] = copyOf(value);
    this.#atom?.reportChanged();
  }

  #forgetPersisted(): void {
    if (!this.#written) return;
    for (const name of Object.keys(this.#written)) {
      if (isSame(this.#written[name], this.#row[name])) delete this.#written[name];
    }
  }

  // Accessors are shared by all entities, so that ten thousand rows cost no closures of their own.

  static readonly #columnAccessors = new Map<string, PropertyDescriptor>();
  static readonly #navigationAccessors = new Map<string, PropertyDescriptor>();

  static #columnAccessor(name: string): PropertyDescriptor {
    return remembered(DomainEntity.#columnAccessors, name, () => ({
      enumerable: true,
      configurable: true,
      get(this: DomainEntity) {
        return this.#read(name);
      },
      set(this: DomainEntity, value: unknown) {
        this.#write(name, value);
      },
    }));
  }

  static #navigationAccessor(name: string): PropertyDescriptor {
    return remembered(DomainEntity.#navigationAccessors, name, () => ({
      get(this: DomainEntity) {
        this.#watch();
        return this.#related?.[name] ?? this.#dbSet.navigations.relatedTo(this, name);
      },
      set(this: DomainEntity, related: unknown) {
        (this.#related ??= {})[name] = related;
        this.#atom?.reportChanged();
      },
    }));
  }
}

/**
 * `class Plan extends entityOf<RowOf<typeof planTable>>() { declare planCategory?: PlanCategory | null; }`: the entity
 * base with the row's properties in its type. A navigation is only declared: the set supplies it.
 */
export function entityOf<Row extends object>(): new (row: Partial<Row>, dbSet: DbSet) => DomainEntity & Row {
  return DomainEntity as never;
}

function remembered<T>(known: Map<string, T>, name: string, make: () => T): T {
  let value = known.get(name);
  if (!value) known.set(name, (value = make()));
  return value;
}

/** Compares as the database would: dates, durations and lists are compared by value. */
function isSame(one: unknown, other: unknown): boolean {
  return one === other || JSON.stringify(one) === JSON.stringify(other);
}

/** Dates and durations are mutable, so they are cloned on their way into and out of an entity. */
export function copyOf<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null) return value;
  return isDateTime(value) || isDuration(value) ? (value.clone() as Value) : value;
}

/** The zone in which the rider sees the entity's dates: the member's, or the device's while nobody is signed in. */
export function getTimezoneFromEntity(entity: DomainEntity): string {
  const { _memberService, _systemInfoProvider } = entity._dbSet.context;
  return _memberService.current?.tzdbIdentifier || _systemInfoProvider.timezone;
}
