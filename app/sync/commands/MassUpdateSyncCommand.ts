/*
 * Brings stored rows up to date with changes that the web service describes in bulk, page by page,
 * instead of row by row. `execute` compares the list of updates with the records of earlier runs
 * and works through those that are due. Each page gives a result, and the highest one stands for
 * the whole update and decides what is recorded. A skipped update leaves no record, so the next
 * run tries it again; so does one that fails with an error, which also ends the run of this
 * command.
 */
import type { Container } from '@app/core/container/Container';
import { sendError } from '@app/core/logging/errorReports';
import { mapify } from '@app/core/tools/collections';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { AsyncRepository } from '@app/data/repositories/AsyncRepository';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { massUpdateTable } from '@app/data/tables/systemTables';
import { type MassUpdate, MassUpdateEndpoint } from '@app/domain/sync/syncEndpoints';
import moment from 'moment';
import { Command } from './Command';
import { type Definition, deriveEntityTypeName } from './Definition';
import { isRecord, ModelShape } from './ModelShape';
import { RowWriter } from './RowWriter';

/**
 * The order of the numbers matters: `executeMassUpdate` keeps the maximum over the pages, so a
 * worse result must have a higher number. Pages with 0, 1 and 0 make the update 1, partially
 * applied.
 */
export enum MassUpdateResult {
  FullyApplied = 0,
  PartiallyApplied = 1,
  Skipped = 2,
}

type MassUpdateRecord = RowOf<typeof massUpdateTable>;

/** A build of this version tries every unfinished update at every run. */
const DEVELOPER_VERSION = '2017.52.99.1';

const shape = new ModelShape({ text: 'id type', date: 'date', boolean: 'isGeneral' });

/** Applies the web service's bulk changes to the rows that the device holds, and remembers which it has applied. */
export class MassUpdateSyncCommand extends Command {
  private readonly endpoint = new MassUpdateEndpoint(this.context.httpClient);
  private readonly records = new AsyncRepository(
    massUpdateTable,
    this.context.connection,
    this.container.get(EntityChangeManager),
    () => this.member.id,
  );

  constructor(
    container: Container,
    /** An update of any other table is neither applied nor recorded. */
    private readonly definitions: readonly Definition[],
  ) {
    super(container);
  }

  async execute(signal: AbortSignal): Promise<void> {
    const updates = await this.endpoint.get(signal);
    // Checks the whole list before anything is applied, so one malformed entry stops the command
    // while the rows are still untouched.
    for (const update of updates) shape.check(update, { isNew: true });
    const previous = await this.previousRecords(updates);
    const { appVersion } = this.context.systemInfoProvider;
    // An unfinished update waits until the app version differs from the recorded one, because a
    // new version may know fields that this one lacks. A finished update is never due again.
    const isDue = (record: MassUpdateRecord | undefined) =>
      !record || (!record.isDone && (record.ranOnAppVersion !== appVersion || appVersion === DEVELOPER_VERSION));

    // Oldest first, so that where two updates change the same field, the later value remains.
    for (const update of updates.toSorted((a, b) => moment.utc(a.date).diff(moment.utc(b.date)))) {
      const definition = this.definitions.find(({ table }) => deriveEntityTypeName(table) === update.type);
      if (!definition || !isDue(previous.get(update.id))) continue;
      this.setIsProductive(true);
      const result = await this.executeMassUpdate(update, definition, signal);
      if (result === MassUpdateResult.Skipped) continue;
      // Without a member the record holds for everyone who uses the device, and the update is not
      // repeated for the next one.
      await this.records.save({
        id: update.id,
        memberId: update.isGeneral ? null : this.member.id,
        isDone: result === MassUpdateResult.FullyApplied,
        ranOnAppVersion: appVersion,
      });
    }
  }

  /** If an update has become general since it was applied, the member's record of it becomes the device's record. */
  private async previousRecords(updates: readonly MassUpdate[]): Promise<Map<string, MassUpdateRecord>> {
    const previous = mapify(await this.records.all({ filter: { memberId: null } }), ({ id }) => id);
    for (const record of await this.records.all({ filter: { memberId: this.member.id } })) {
      const hasGeneralRecord = previous.has(record.id);
      const isGeneral = updates.some(({ id, isGeneral }) => id === record.id && isGeneral);
      // Saved before the member's record is deleted: a stop between the two leaves both, and the
      // next run removes the member's. The other order could lose the record, and the update would
      // be applied again.
      if (isGeneral && !hasGeneralRecord) await this.records.save({ ...record, memberId: null });
      if (isGeneral || hasGeneralRecord) await this.records.delete(record);
      if (!hasGeneralRecord) previous.set(record.id, record);
    }
    return previous;
  }

  private async executeMassUpdate(
    update: MassUpdate,
    definition: Definition,
    signal: AbortSignal,
  ): Promise<MassUpdateResult> {
    const { options } = definition.endpoint(this.context.httpClient, this.context);
    const writer = new RowWriter(definition, this.context);
    const continuations = new Set<string | null>();
    let result = MassUpdateResult.FullyApplied;
    try {
      let continuation: string | null = null;
      do {
        // Guards against an endless loop. After the continuations null, 'a' and 'b', a second 'a'
        // throws before its page is requested.
        if (continuations.has(continuation)) throw new Error(`The pages of mass update ${update.id} have no end`);
        continuations.add(continuation);
        const page = await this.endpoint.getPage(options, update.id, continuation, signal);
        result = Math.max(result, await this.applyPage(page.items ?? [], definition, writer, signal));
        continuation = page.continuation ?? null;
      } while (continuation && result !== MassUpdateResult.Skipped);
    } finally {
      writer.dispose();
    }
    return result;
  }

  private async applyPage(
    items: readonly object[],
    { table, shape }: Definition,
    writer: RowWriter,
    signal: AbortSignal,
  ): Promise<MassUpdateResult> {
    const fields = isRecord(items[0]) ? Object.keys(items[0]) : [];
    // A page without items has no fields either and counts as skipped, which also ends the paging.
    if (!fields.some((field) => shape.has(field))) return MassUpdateResult.Skipped;

    // Items without a valid id drop out here, and only rows within the member's share of the table
    // are found.
    const held = await this.context.table(table).read({ id: items.flatMap((item) => shape.idOf(item) ?? []) }, ['id']);
    const localIds = new Set<unknown>(held.map(({ id }) => id));
    // Rows that the device does not hold are left out, as a mass update adds none. They do not
    // lower the result.
    const { ids, failures } = await writer.store(
      items.filter((item) => localIds.has(shape.idOf(item))),
      signal,
    );
    await writer.announce(ids);
    // Failures are reported and not thrown, so the remaining pages still run; they make the result
    // partial.
    for (const failure of failures) {
      this.logger.logWithIndexing('SyncCommand.massUpdateProcessEntities', deriveEntityTypeName(table), failure);
      sendError(failure);
    }
    // If the first row has `id`, `name` and a field that the shape lacks, the known fields are
    // applied but the update stays unfinished.
    const isComplete = failures.length === 0 && fields.every((field) => shape.has(field));
    return isComplete ? MassUpdateResult.FullyApplied : MassUpdateResult.PartiallyApplied;
  }
}
