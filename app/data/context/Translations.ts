import { Locale } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import { reaction } from 'mobx';
import type { EntityKey } from '../changes/EntityChangeManager';
import { fieldOf } from '../query/Condition';
import type { DatabaseTable, EntityRow } from '../tables/DatabaseTable';
import type { DbSet } from './DbSet';
import type { DomainEntity } from './DomainEntity';

/** The columns of a translation table that are not translated texts. */
const NO_TEXTS = ['id', 'locale', 'updated'];

/** The texts of one set's rows in the member's language. A missing translation falls back to the row's own text. */
export class Translations {
  /** Holds the translations of entities that were loaded outside a scope, where there is no cache. */
  private readonly found = new WeakMap<DomainEntity, DomainEntity>();
  private disposer: (() => void) | null = null;

  constructor(
    private readonly set: DbSet<any>,
    private readonly table: DatabaseTable<any>,
  ) {}

  textOf(entity: DomainEntity, property: string): unknown {
    if (!(property in this.table.columns) || NO_TEXTS.includes(property)) return null;
    const translation = this.set.context.keepsEntities ? this.target.getFromCache(entity.id) : this.found.get(entity);
    return (translation as EntityRow | undefined)?.[property];
  }

  async load(entities: readonly DomainEntity[]): Promise<void> {
    const { locale, keepsEntities } = this.set.context;
    if (!locale || locale === Locale.English || entities.length === 0) return;
    const ids = entities.map(({ id }) => id).filter((id) => !this.target.getFromCache(id));
    const isWanted = fieldOf<EntityKey>('id').isIn(ids).and(fieldOf<Locale>('locale').equals(locale));
    const byId = mapify(await this.target.where(isWanted).toArrayAsync(), ({ id }) => id);
    if (keepsEntities) return;
    for (const entity of entities) if (byId.has(entity.id)) this.found.set(entity, byId.get(entity.id)!);
  }

  /** Calls back when the member has chosen another language. */
  watch(onChange: () => void): void {
    this.disposer ??= reaction(
      () => this.set.context.locale,
      () => {
        this.target.clear();
        onChange();
      },
    );
  }

  dispose(): void {
    this.disposer?.();
    this.disposer = null;
  }

  private get target(): DbSet<any> {
    const target = this.set.context.set(this.table);
    if (!target) throw new Error(`unable to find dbset for ${this.table.tableName}`);
    return target;
  }
}
