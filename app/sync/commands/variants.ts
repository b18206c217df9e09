// The synchronisations of a table that do not begin with its whole list of stubs, or compare it differently.

import type { Container } from '@app/core/container/Container';
import type { RowStub } from '@app/domain/sync/ISyncService';
import type { PrimeData } from '@app/domain/sync/syncEndpoints';
import moment from 'moment';
import type { Definition } from './Definition';
import { createManifest, type Manifest, NO_CHANGES } from './manifest';
import { SyncCommand } from './SyncCommand';

const idsOf = (rows: readonly Pick<RowStub, 'id'>[]) => rows.map(({ id }) => id);

/** Pulls the rows that the run's settings name, and deletes nothing. */
export class ConstrainedSyncCommand extends SyncCommand {
  protected override async createManifest(): Promise<Manifest> {
    const { stubs = [] } = this.settings;
    return createManifest(stubs, await this.getLocalEntities(stubs, idsOf(stubs)), this.definition);
  }
}

/** Sends the one row that the run's settings name, even if it counts as synchronised. */
export class IndividualSyncCommand extends SyncCommand {
  protected override async createManifest(): Promise<Manifest | null> {
    const { entityId } = this.settings;
    const rows = entityId === undefined ? [] : await this.getLocalEntities([], [entityId]);
    return { inbound: NO_CHANGES, outbound: { items: idsOf(rows), deletions: [] } };
  }
}

/** Takes its stubs from the prime response. Only inside the response's window does a missing stub delete a row. */
export class PrimeSyncCommand extends SyncCommand {
  constructor(
    container: Container,
    definition: Definition,
    private readonly prime: NonNullable<Definition['prime']>,
    private readonly data: PrimeData,
  ) {
    super(container, definition);
  }

  protected override async createManifest(): Promise<Manifest> {
    const stubs = this.definition.shape.toStubs(this.data[this.prime.stubs]);
    await this.prime.initialize?.(this.context);
    const ids = idsOf([...stubs, ...(await this.rowsInRange())]);
    return createManifest(stubs, await this.getLocalEntities(stubs, ids), this.definition);
  }

  private async rowsInRange() {
    const { rangeColumn } = this.prime;
    if (!rangeColumn) return [];
    const [low, high] = this.data.range.map((end) => moment.utc(end));
    return this.table.read({ [rangeColumn]: { between: { low, high } } }, ['id']);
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
