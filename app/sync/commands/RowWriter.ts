import { mapify, paginate } from '@app/core/tools/collections';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import type { CommandContext } from './Command';
import type { Definition } from './Definition';
import type { LocalTable, StoredRow } from './LocalTable';
import { isHeld, isOutdatedChoice } from './manifest';

/** So many rows are converted and have their files written at once. A cancellation waits for them. */
const MAPPED_AT_ONCE = 8;

interface Pulled {
  readonly id: EntityKey;
  readonly model: object;
  readonly row: object;
}

export interface Stored {
  readonly ids: readonly EntityKey[];
  readonly failures: readonly unknown[];
}

/**
 * Every write of a synchronisation to its table. The rider goes on working while requests are under way, so each
 * write looks at its row again, inside its transaction, and leaves alone what has changed in the meantime.
 */
export class RowWriter {
  private readonly table: LocalTable<StoredRow>;
  private readonly meanwhile: ReturnType<LocalTable<StoredRow>['watch']>;

  /** Make it before the first request, and dispose of it after the last write. */
  constructor(
    private readonly definition: Definition,
    private readonly context: CommandContext,
  ) {
    this.table = context.table(definition.table);
    this.meanwhile = this.table.watch();
  }

  dispose(): void {
    this.meanwhile.stop();
  }

  /** A model that is invalid, or cannot be saved, is left out and does not keep the others from being stored. */
  async store(models: readonly object[], signal: AbortSignal): Promise<Stored> {
    const ids = models.flatMap((model) => this.definition.shape.idOf(model) ?? []);
    const occupants = mapify(await this.table.readOccupants(ids), ({ id }) => id);
    const failures: unknown[] = [];
    const pulled: Pulled[] = [];

    for (const group of paginate(models, MAPPED_AT_ONCE)) {
      signal.throwIfAborted();
      for (const result of await Promise.allSettled(group.map((model) => this.toRow(model, occupants)))) {
        if (result.status === 'rejected') failures.push(result.reason);
        else if (result.value) pulled.push(result.value);
      }
    }
    return { ids: await this.save(pulled, failures), failures };
  }

  /** Stores what the web service answered to a push. A row that was edited meanwhile stays unsent. */
  async settle(sent: StoredRow, values: object): Promise<void> {
    await this.context.connection.transaction(async (transaction) => {
      const table = this.table.within(transaction);
      const [current] = await table.read({ id: sent.id });
      if (JSON.stringify(current) !== JSON.stringify(sent)) return;
      await table.update(sent.id, { ...values, id: undefined, memberId: undefined, isSynchronized: true });
      await this.definition.outbound?.onSent?.(sent.id, transaction, this.context);
    });
  }

  /** Deletes rows that the web service did not list. One that was saved since the list was asked for is not among them. */
  deleteUnlisted(ids: readonly EntityKey[]): Promise<void> {
    return this.delete(ids, (row) => !isHeld(row, this.definition) && !this.meanwhile.saved.has(row.id));
  }

  async delete(ids: readonly EntityKey[], isToGo: (row: StoredRow) => boolean = () => true): Promise<void> {
    if (ids.length === 0) return;
    const deleted = await this.context.connection.transaction(async (transaction) => {
      const table = this.table.within(transaction);
      const chosen = (await table.read({ id: ids })).filter(isToGo).map(({ id }) => id);
      const unshared = (await this.definition.onDeleting?.(chosen, transaction, this.context)) ?? chosen;
      await table.delete(unshared);
      return unshared;
    });
    this.table.announceDeleted(deleted);
    await this.definition.onDeleted?.(deleted, this.context);
  }

  async announce(ids: readonly EntityKey[]): Promise<void> {
    if (ids.length === 0) return;
    await this.table.announceSaved({ id: ids });
    await this.definition.onAnnounced?.(ids, this.context);
  }

  /** Null when the stored row is to stay as it is. */
  private async toRow(model: object, occupants: ReadonlyMap<EntityKey, StoredRow>): Promise<Pulled | null> {
    const { definition, context } = this;
    const { shape } = definition;
    const id = shape.idOf(model);
    if (id === undefined) throw new Error('The web service sent a row without a valid id');
    const occupant = occupants.get(id);
    if (occupant && !this.table.isOwn(occupant)) throw new Error(`Row ${id} belongs to another member`);
    shape.check(model, { isNew: !occupant });
    // Whether a choice is outdated can be told only once its stamp has been read, when it is saved.
    if (!definition.isChoice && !this.mayReplace(id, occupant, {})) return null;
    if (occupant && definition.isUnchanged?.(occupant, model)) return null;
    const row = definition.map ? await definition.map(model, context, occupant) : shape.copy(model, definition.renamed);
    return { id, model, row: { ...row, isSynchronized: true } };
  }

  private mayReplace(id: EntityKey, occupant: StoredRow | undefined, row: object): boolean {
    if (!occupant) return !this.meanwhile.deleted.has(id);
    return !isHeld(occupant, this.definition) || isOutdatedChoice(occupant, row, this.definition);
  }

  /** A batch that fails is halved, until only the rows that cannot be written are left out. */
  private async save(pulled: readonly Pulled[], failures: unknown[]): Promise<EntityKey[]> {
    if (pulled.length === 0) return [];
    try {
      return await this.saveTogether(pulled);
    } catch (failure) {
      const half = Math.floor(pulled.length / 2);
      if (half > 0) {
        return [
          ...(await this.save(pulled.slice(0, half), failures)),
          ...(await this.save(pulled.slice(half), failures)),
        ];
      }
      failures.push(failure);
      return [];
    }
  }

  private saveTogether(pulled: readonly Pulled[]): Promise<EntityKey[]> {
    return this.context.connection.transaction(async (transaction) => {
      const table = this.table.within(transaction);
      const occupants = mapify(await table.readOccupants(pulled.map(({ id }) => id)), ({ id }) => id);
      const current = pulled.filter(({ id, row }) => {
        const occupant = occupants.get(id);
        return this.mayReplace(id, occupant, row) && !(this.meanwhile.saved.has(id) && isNewer(occupant, row));
      });
      // A mass update leaves out columns that a new row must have, so a stored row is updated and not inserted again.
      const write = ({ id, row }: Pulled) => (occupants.has(id) ? table.update(id, row) : table.save([row]));
      await Promise.all(current.map(write));
      await this.definition.onSaved?.(
        current.map(({ model }) => model),
        transaction,
        this.context,
      );
      return current.map(({ id }) => id);
    });
  }
}

function isNewer(occupant: StoredRow | undefined, row: object): boolean {
  return 'updated' in row && Number(occupant?.updated) > Number(row.updated);
}
