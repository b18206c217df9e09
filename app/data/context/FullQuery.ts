/*
 * Collects the parts of a query through chained calls and turns them into a single SELECT when a
 * result is asked for. The chained methods change the query and return the same object, so
 * whatever was set stays in force for later runs. Results come by way of `load`, which has
 * `JoinedTables` lay out the tables, lets `statement` add conditions, order and window, and hands
 * the rows to the set to become entities. The projection is applied afterwards, in memory.
 */
import { type IObservableArray, observable } from 'mobx';
import type { EntityKey } from '../changes/EntityChangeManager';
import {
  type Condition,
  conditionOf,
  type Field,
  fieldOf,
  fields,
  type FieldsOf,
  type Predicate,
} from '../query/Condition';
import { ConditionWriter } from '../query/ConditionWriter';
import type { ExpressionNode } from '../query/ExpressionNode';
import type { Statement } from '../query/Statement';
import { isMockTable } from '../tables/mockDataTable';
import type { DbSet } from './DbSet';
import type { DomainEntity } from './DomainEntity';
import { JoinedTables, ROOT_ALIAS } from './JoinedTables';
import { type Grouping, type KeyFunction, QueryMap } from './QueryMap';

/**
 * Lists are unwrapped to their elements, so a path can lead on through a to-many navigation.
 */
type NavigationsOf<Entity> = { readonly [Name in keyof Entity]-?: NavigationsOf<ElementOf<NonNullable<Entity[Name]>>> };
type ElementOf<Value> = Value extends readonly (infer Element)[] ? Element : Value;

/** `(phase) => phase.plan.planCategory`: both are loaded. */
export type NavigationSelector<Entity> = (entity: NavigationsOf<Entity>) => unknown;
/** `(activity) => [activity.created, 'DESC']` */
export type OrderSelector<Entity> = (entity: FieldsOf<Entity>) => readonly [Field<any>, ('ASC' | 'DESC')?];

/** Builds a query on a set's table, and runs it as one statement. */
export class FullQuery<Entity extends DomainEntity, Result = Entity> {
  private condition: Condition | null = null;
  private readonly includes: string[][] = [];
  private readonly order: OrderSelector<Entity>[] = [];
  private projection: ((entity: Entity) => Result) | null = null;
  private skipped = 0;
  private limit: number | null = null;

  constructor(private readonly set: DbSet<Entity>) {}

  /** Repeated calls are combined with AND. */
  where(predicate: Predicate<Entity>): this {
    const condition = conditionOf(predicate);
    this.condition = this.condition ? this.condition.and(condition) : condition;
    return this;
  }

  include(...selectors: NavigationSelector<Entity>[]): this {
    this.includes.push(...selectors.map(pathOf));
    return this;
  }

  orderBy(...selectors: OrderSelector<Entity>[]): this {
    this.order.push(...selectors);
    return this;
  }

  /**
   * The query itself is retyped, not copied: the reference it was called on gives projected values
   * from now on too. A second call replaces the first projection.
   */
  select<Value>(projection: (entity: Entity) => Value): FullQuery<Entity, Value> {
    const query = this as unknown as FullQuery<Entity, Value>;
    query.projection = projection;
    return query;
  }

  skip(count: number): this {
    this.skipped = count;
    return this;
  }

  take(count: number): this {
    this.limit = count;
    return this;
  }

  async toArrayAsync(): Promise<Result[]> {
    const entities = await this.load();
    return this.projection ? entities.map(this.projection) : (entities as unknown as Result[]);
  }

  async firstOrDefaultAsync(): Promise<Result | null>;
  async firstOrDefaultAsync<Default>(defaultValue: Default): Promise<Result | Default>;
  async firstOrDefaultAsync(defaultValue: unknown = null): Promise<unknown> {
    // The limit of 1 stays on this query. The number of results decides about the default, not the
    // value, so a projected null is returned as null.
    const results = await this.take(1).toArrayAsync();
    return results.length > 0 ? results[0] : defaultValue;
  }

  async toObservableArray(): Promise<IObservableArray<Result>> {
    return observable.array(await this.toArrayAsync(), { deep: false });
  }

  getObservable(id: EntityKey): Promise<Result | null> {
    return this.where(fieldOf<EntityKey>('id').equals(id)).firstOrDefaultAsync();
  }

  /** In a scope the grouping stays live: it takes in every entity of the set that passes the filter, whoever loads it. */
  async toMap<Key>(
    keyOf: KeyFunction<Entity, Key>,
    filter?: (entity: Entity) => boolean,
  ): Promise<Grouping<Entity, Key>> {
    // Loading comes first even in a scope, where the result is not used here: it brings the rows
    // into the set before they are grouped. The projection plays no part, since groups hold
    // entities.
    const entities = await this.load();
    if (this.set.context.keepsEntities) return this.set.addQueryMap(keyOf, filter);
    const grouping = new QueryMap(keyOf, filter);
    for (const entity of entities) grouping.file(entity);
    return grouping.map;
  }

  private async load(): Promise<Entity[]> {
    const { set, includes } = this;
    // The condition's own function serves as the key function and `true` as the key, which picks
    // the entities that meet it. The spread gives the caller an array of its own.
    if (isMockTable(set.table)) return [...set.getAllFromCache(this.condition?.expr ?? (() => true), true)];
    set.subscribeToSyncMessages();
    // Following affects rows loaded from now on, so it has to come before the read. It also throws
    // for an unknown navigation name, which `JoinedTables` relies on.
    for (const path of includes) set.navigations.follow(path);
    // Taken before the wait: if the cache is emptied during the read, the old number shows that
    // these rows were asked for earlier.
    const { generation } = set;
    const tables = new JoinedTables(set, includes);
    const { text, params } = this.statement(tables);
    const result = await set.connection.readStatement(text, params);
    return set.processEntitiesFromResultSet(result.map(tables.read), includes, generation);
  }

  private statement(tables: JoinedTables): Statement {
    const write = (node: ExpressionNode) =>
      new ConditionWriter(this.set.table, this.set.repository.valueConverter, ROOT_ALIAS).write(node);
    const own = this.condition ? write(this.condition.evalExpr) : { text: '', params: [] };
    // Called even without a condition, because the set may have one of its own to add.
    const condition = this.set.forcedWhereCondition(own, ROOT_ALIAS);
    const order = this.order.map((selector) => {
      const [field, direction] = selector(fields as FieldsOf<Entity>);
      // Just the text is kept, so an ordering term must not bring parameters: its `?` would be
      // left without a value.
      return write(field.node).text + (direction === 'DESC' ? ' DESC' : '');
    });
    // `take(0)` is a window too, hence the test for null. `skip(3)` alone gives the parameters -1
    // and 3, where -1 stands for no limit.
    const isWindow = this.limit !== null || this.skipped > 0;
    // The parameters must follow the order of the question marks in the text: joins, then WHERE,
    // then the window. Empty and false parts are dropped before joining.
    return {
      text: [
        tables.text,
        condition.text && `WHERE ${condition.text}`,
        tables.grouping,
        order.length > 0 && `ORDER BY ${order.join(', ')}`,
        isWindow && 'LIMIT ? OFFSET ?',
      ]
        .filter(Boolean)
        .join(' '),
      params: [...tables.params, ...condition.params, ...(isWindow ? [this.limit ?? -1, this.skipped] : [])],
    };
  }
}

/**
 * The recorder returns itself on each property read, so `(phase) => phase.plan.planCategory` gives
 * ['plan', 'planCategory']. What the selector returns is ignored, and reading two branches in one
 * selector would record them as one long path.
 */
function pathOf<Entity>(selector: NavigationSelector<Entity>): string[] {
  const path: string[] = [];
  const recorder: unknown = new Proxy(
    {},
    {
      get: (_, name: string) => {
        path.push(name);
        return recorder;
      },
    },
  );
  selector(recorder as NavigationsOf<Entity>);
  return path;
}
