// The synchronisations of a table that do not begin with its whole list of stubs, or compare it differently.

import type { Container } from '@app/core/container/Container';
import type { RowStub } from '@app/domain/sync/ISyncService';
import type { PrimeData } from '@app/domain/sync/syncEndpoints';
import moment from 'moment';
import type { Definition } from './Definition';
import type { StoredRow } from './LocalTable';
import { createManifest, isHeld, type Manifest, NO_CHANGES } from './manifest';
import type { RowWriter } from './RowWriter';
import { SyncCommand } from './SyncCommand';

const idsOf = (rows: readonly Pick<RowStub, 'id'>[]) => rows.map(({ id }) => id);

/** Pulls the rows that the run's settings name, and deletes nothing. */
export class ConstrainedSyncCommand extends SyncCommand {
  protected override async createManifest(): Promise<Manifest> {
    const { stubs = [] } = this.settings;
    return createManifest(stubs, await this.getLocalEntities(stubs, idsOf(stubs)), this.definition);
  }
}

/** Pulls the one row that the run's settings name, if it has no changes of its own and the web service's is newer. */
export class RefreshingSyncCommand extends SyncCommand {
  protected override async createManifest(signal: AbortSignal): Promise<Manifest> {
    const rows = await this.getNamedRow();
    const isRefreshable = rows.some((row) => !isHeld(row, this.definition));
    const stubs = isRefreshable ? await this.fetchStubs(signal) : [];
    const named = stubs.filter(({ id }) => id === this.settings.entityId);
    const { items } = createManifest(named, rows, this.definition).inbound;
    return { inbound: { items, deletions: [] }, outbound: NO_CHANGES };
  }

  protected async getNamedRow(): Promise<StoredRow[]> {
    const { entityId } = this.settings;
    return entityId === undefined ? [] : this.getLocalEntities([], [entityId]);
  }
}

/**
 * Sends the one row that the run's settings name, even if it counts as synchronised. If the web service's copy is
 * newer, that is pulled instead, because sending an old copy would undo the changes of other devices.
 */
export class IndividualSyncCommand extends RefreshingSyncCommand {
  protected override async createManifest(signal: AbortSignal): Promise<Manifest> {
    const refresh = await super.createManifest(signal);
    if (refresh.inbound.items.length > 0) return refresh;
    return { inbound: NO_CHANGES, outbound: { items: idsOf(await this.getNamedRow()), deletions: [] } };
  }
}

/**
 * Takes its stubs from the prime response. Only inside the response's window does a missing stub delete a row. Build it
 * before that request is sent: it notes what is written to its table from then on, until it is disposed of.
 */
export class PrimeSyncCommand extends SyncCommand {
  private readonly writer = super.createWriter();

  constructor(
    container: Container,
    definition: Definition,
    private readonly data: Promise<PrimeData>,
  ) {
    super(container, definition);
  }

  dispose(): void {
    this.writer.dispose();
  }

  protected override createWriter(): RowWriter {
    return this.writer;
  }

  protected override async createManifest(): Promise<Manifest> {
    const { shape, prime } = this.definition;
    if (!prime) throw new Error(`The prime has no list for ${this.name}`);
    const data = await this.data;
    const stubs = shape.toStubs(data[prime.stubs]);
    const rows = prime.rangeColumn ? await this.rowsIn(data.range, prime.rangeColumn) : [];
    return createManifest(stubs, await this.getLocalEntities(stubs, idsOf([...stubs, ...rows])), this.definition);
  }

  private rowsIn(range: PrimeData['range'], column: string) {
    const [low, high] = range.map((end) => moment.utc(end));
    return this.table.read({ [column]: { between: { low, high } } }, ['id']);
  }
}

/** Pulls a table's texts in the member's language. Screens are not told of its progress. */
export class TranslationSyncCommand extends SyncCommand {
  protected override get logTag(): string {
    return 'TranslationSyncCommand';
  }

  protected override async createManifest(signal: AbortSignal): Promise<Manifest> {
    const stubs = await this.fetchStubs(signal);
    return createManifest(stubs, await this.getLocalEntities(stubs), this.definition, 1);
  }

  protected override publish(): void {}

  protected override publishProgress(): void {}
}
