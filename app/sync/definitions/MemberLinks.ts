import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import type { IDbTransaction } from '@app/data/connection/IDbConnection';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import type { RowStub } from '@app/domain/sync/ISyncService';
import type { CommandContext } from '../commands/Command';
import type { StoredRow } from '../commands/LocalTable';

/**
 * Workouts and teams are stored once for all members of a device. A link row says that a member has one, and the
 * shared row stays for as long as anybody links it.
 */
export class MemberLinks<Key extends string, Link extends StoredRow & Record<Key, number>> {
  constructor(
    private readonly linkTable: DatabaseTable<Link>,
    private readonly key: Key,
  ) {}

  /** Links the stored rows that the web service lists for the member, and gives all that are the member's now. */
  async claim<Row extends StoredRow>(
    rows: readonly Row[],
    stubs: readonly RowStub[],
    context: CommandContext,
  ): Promise<Row[]> {
    const linked = await this.linkedIds(context.connection, context);
    const listed = new Set(stubs.map(({ id }) => id));
    const unlinked = rows.map(({ id }) => id).filter((id) => listed.has(id) && !linked.has(id));
    await this.add(unlinked, context);
    return rows.filter(({ id }) => listed.has(id) || linked.has(id));
  }

  async add(ids: readonly EntityKey[], context: CommandContext): Promise<void> {
    if (ids.length === 0) return;
    await context.connection.transaction((transaction) => this.link(ids, transaction, context));
    await this.announce(ids, context);
  }

  async link(ids: readonly EntityKey[], transaction: IDbTransaction, context: CommandContext): Promise<void> {
    const linked = await this.linkedIds(transaction, context, { [this.key]: ids });
    const missing = [...new Set(ids)].filter((id) => !linked.has(id));
    await this.links(transaction, context).save(missing.map((id) => ({ [this.key]: id })));
  }

  announce(ids: readonly EntityKey[], { table }: CommandContext): Promise<void> {
    return table(this.linkTable).announceSaved({ [this.key]: ids });
  }

  /** Removes the member's links, and gives the ids that nobody else links. */
  async unlink(ids: readonly EntityKey[], transaction: IDbTransaction, context: CommandContext): Promise<EntityKey[]> {
    const links = this.links(transaction, context);
    const all = await links.readEverybodys({ [this.key]: ids });
    const own = all.filter((link) => links.isOwn(link)).map(({ id }) => id);
    await links.delete(own);
    links.announceDeleted(own);
    const shared = new Set<EntityKey>(all.filter((link) => !links.isOwn(link)).map((link) => link[this.key]));
    return ids.filter((id) => !shared.has(id));
  }

  private async linkedIds(database: IDbTransaction, context: CommandContext, filter = {}): Promise<Set<EntityKey>> {
    return new Set((await this.links(database, context).read(filter)).map((link) => link[this.key]));
  }

  private links(database: IDbTransaction, { table }: CommandContext) {
    return table(this.linkTable).within(database);
  }
}
