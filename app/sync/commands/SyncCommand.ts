/*
 * Brings one local table and its counterpart at the web service into line. `execute` fetches the
 * stubs, has a manifest made from them and the local rows, and then pulls, deletes and pushes in
 * that order, with a single `RowWriter` doing the local writes. Pulling overlaps fetching with
 * storing: a generator requests the next batch while the current one is saved. Failures of single
 * rows and batches gather in one list, which also tells the generator when to stop asking and
 * makes `execute` throw at the end.
 */
import { isNetworkError } from '@app/api/transport/failureKinds';
import type { Container } from '@app/core/container/Container';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import type { RowStub } from '@app/domain/sync/ISyncService';
import { ServiceData } from '@app/domain/sync/ServiceData';
import { isAxiosError } from 'axios';
import { SyncThroughputStrategy } from '../pacing';
import { Command } from './Command';
import { type Definition, deriveEntityTypeName, type RowSource } from './Definition';
import type { LocalTable, StoredRow } from './LocalTable';
import { createManifest, type Manifest } from './manifest';
import { RowWriter } from './RowWriter';

/**
 * The ids are those asked for, not those answered; progress is counted by them.
 */
interface Batch {
  readonly ids: readonly EntityKey[];
  /** Null when the request has failed. */
  readonly models: readonly object[] | null;
}

/**
 * Synchronises one table in both directions: compares the web service's stubs with the local rows, pulls, deletes and
 * pushes. A row or a batch that fails holds up no other; the command then fails at its end.
 */
export class SyncCommand extends Command {
  readonly name: string;

  private builtEndpoint: RowSource<object> | null = null;
  /**
   * Infinity means that the web service has no preference, so the throughput strategy alone sets
   * the size.
   */
  private apiPreferredBatchSize = Infinity;
  private readonly failures: unknown[] = [];

  constructor(
    container: Container,
    protected readonly definition: Definition,
  ) {
    super(container);
    this.name = deriveEntityTypeName(definition.table);
  }

  override get debugName(): string {
    return `${this.name}SyncCommand`;
  }

  async execute(signal: AbortSignal): Promise<void> {
    this.log('Executing.');
    // The writer notes what is saved and deleted locally from here on, so it must exist before the
    // stubs are requested. Made later, it would miss a change that happened during the request.
    const writer = this.createWriter();
    this.publish(MessageTypes.SyncStarted);
    try {
      const manifest = await this.createManifest(signal);
      if (manifest) await this.sync(manifest, writer, signal);
    } finally {
      writer.dispose();
      this.publish(MessageTypes.SyncCompleted);
    }
    // Checked before the collected failures, so that a cancelled run rejects with the abort reason
    // and not with a list of errors.
    signal.throwIfAborted();
    if (this.failures.length > 0) throw new Error(`Errors occured: ${this.failures.map(messageOf).join(', ')}`);
    this.log('Complete.');
  }

  protected override get logTag(): string {
    return 'SyncCommand';
  }

  protected override log(...values: unknown[]): void {
    super.log('Sync:', ...values);
  }

  protected get table(): LocalTable<StoredRow> {
    return this.context.table(this.definition.table);
  }

  protected createWriter(): RowWriter {
    return new RowWriter(this.definition, this.context);
  }

  /**
   * A subclass may return null to leave the table alone; `execute` then skips the sync but still
   * publishes both messages.
   */
  protected async createManifest(signal: AbortSignal): Promise<Manifest | null> {
    const stubs = await this.fetchStubs(signal);
    await this.wait();
    return createManifest(stubs, await this.getLocalEntities(stubs), this.definition);
  }

  protected async fetchStubs(signal: AbortSignal): Promise<RowStub[]> {
    const { models, preferredBatchSize } = await this.endpoint.getStubs(signal);
    this.apiPreferredBatchSize = preferredBatchSize ?? Infinity;
    return this.definition.shape.toStubs(models);
  }

  /**
   * Without `ids` the read has no filter. An empty list is still a filter, because an empty array
   * is truthy.
   */
  protected async getLocalEntities(stubs: readonly RowStub[], ids?: readonly EntityKey[]): Promise<StoredRow[]> {
    await this.checkServiceData();
    const { getLocalEntities, isEligible, outbound } = this.definition;
    if (getLocalEntities) return getLocalEntities(this.context, stubs, ids);
    // The rules of a definition may look at any column; the comparison itself needs two.
    return this.table.read(ids && { id: ids }, isEligible || outbound ? undefined : ['id', 'updated']);
  }

  protected publish(type: MessageTypes.SyncStarted | MessageTypes.SyncCompleted): void {
    void this.context.messageBus.publish({ type, metadata: this.metadata });
  }

  protected publishProgress(complete: number, inProgress: number, total: number): void {
    const message = `Pulling ${this.name}`;
    const info = { complete, total, inProgress, message, percentage: complete / total };
    this.log(this.name, complete, total, `(${inProgress})`, `[${info.percentage}]`, '---', message);
    void this.context.messageBus.publish({ type: MessageTypes.SyncProgress, metadata: this.metadata, info });
  }

  private get metadata() {
    return { name: this.name, isCalendarRelated: this.definition.isCalendarRelated ?? false };
  }

  private get endpoint(): RowSource<object> {
    return (this.builtEndpoint ??= this.definition.endpoint(this.context.httpClient, this.context));
  }

  /** Nothing is compared with a list that lacks rows because the web service has lost them. */
  private async checkServiceData(): Promise<void> {
    const data = this.container.get(ServiceData);
    await data.follow(this.member.id);
    const owed = await data.owedTables(this.member.id);
    if (owed.some((table) => table !== 'Member'))
      throw new Error('The web service has lost data, which goes back first');
  }

  private async sync({ inbound, outbound }: Manifest, writer: RowWriter, signal: AbortSignal): Promise<void> {
    const lists = [inbound.items, inbound.deletions, outbound.items, outbound.deletions];
    // Set before the first pull, so that whoever watches the command learns of real work at its
    // start and not at its end.
    this.setIsProductive(!this.definition.isNeverProductive && lists.some((ids) => ids.length > 0));
    signal.throwIfAborted();
    if (inbound.items.length > 0) await this.pull(inbound.items, writer, signal);
    await writer.deleteUnlisted(inbound.deletions);
    // Both lists can go the same way because `pushRow` reads each row afresh and decides then
    // whether to send it or its deletion.
    await this.push([...outbound.items, ...outbound.deletions], writer, signal);
  }

  /**
   * For 25 ids in batches of 10, the progress is 0, 10 and 20 with 10, 10 and 5 under way, then 25
   * with none. A batch whose request failed is not counted, so the last figure then stays below
   * the total.
   */
  private async pull(ids: readonly EntityKey[], writer: RowWriter, signal: AbortSignal): Promise<void> {
    const { batchesPerSavedPublish = Infinity } = this.definition;
    const unannounced: EntityKey[] = [];
    let pulled = 0;
    let batchesSaved = 0;
    try {
      for await (const batch of this.batches(ids, signal)) {
        this.publishProgress(pulled, batch.ids.length, ids.length);
        if (!batch.models) continue;
        await this.wait();
        const stored = await writer.store(this.askedFor(batch.ids, batch.models), signal);
        this.failures.push(...stored.failures);
        unannounced.push(...stored.ids);
        pulled += batch.ids.length;
        // With a value of 2, the rows are announced after batches 2, 4 and so on. With the
        // default, the remainder is never 0 and all wait for the `finally` block. `splice(0)`
        // hands over the ids and empties the list, so none is announced twice.
        if (++batchesSaved % batchesPerSavedPublish === 0) await writer.announce(unannounced.splice(0));
      }
    } finally {
      // No later run pulls these rows again, so the caches must be told of them after a cancellation too.
      await writer.announce(unannounced);
    }
    this.publishProgress(pulled, 0, ids.length);
  }

  /** While the caller stores one batch, the next is already on its way. */
  private async *batches(ids: readonly EntityKey[], signal: AbortSignal): AsyncGenerator<Batch> {
    // A copy, since each batch is cut off its front.
    const remaining = [...ids];
    const fetchNext = () =>
      remaining.length > 0 && !this.isCutOff ? this.getBatch(remaining.splice(0, this.nextBatchSize()), signal) : null;
    for (let coming = fetchNext(); coming;) {
      const batch = await coming;
      signal.throwIfAborted();
      // Started before the yield but after the previous answer has arrived, so one request at most
      // is under way.
      coming = fetchNext();
      yield batch;
    }
  }

  /**
   * Asked again for each batch, so a changed throughput or preference takes effect during a pull.
   * Sizes of 50 and 20 give 20. Rounding up turns 0.5 into 1; a batch of 0 would never shorten the
   * list.
   */
  private nextBatchSize(): number {
    return Math.ceil(Math.min(this.container.get(SyncThroughputStrategy).get().size, this.apiPreferredBatchSize));
  }

  /**
   * Does not reject: a failure is noted and the batch comes back without models. The request made
   * ahead may therefore be abandoned when the consumer stops, without an unhandled rejection.
   */
  private async getBatch(ids: readonly EntityKey[], signal: AbortSignal): Promise<Batch> {
    try {
      this.waitTime += await this.container.get(SyncThroughputStrategy).get().wait(signal);
      const { models, preferredBatchSize } = await this.endpoint.getBatch(ids, signal);
      // An answer without a preference keeps the last one.
      this.apiPreferredBatchSize = preferredBatchSize ?? this.apiPreferredBatchSize;
      return { ids, models };
    } catch (failure) {
      if (!signal.aborted) this.failures.push(failure);
      return { ids, models: null };
    }
  }

  /** Models without a valid id stay in, so that they are reported. */
  private askedFor(ids: readonly EntityKey[], models: readonly object[]): object[] {
    // Rows that nobody asked for are dropped here. A model without an id goes on to the writer,
    // which rejects it and so adds it to the failures.
    return models.filter((model) => {
      const id = this.definition.shape.idOf(model);
      return id === undefined || ids.includes(id);
    });
  }

  /** Every row is tried, also after a network error: a gateway's refusal of one large ride looks like one. */
  private async push(ids: readonly EntityKey[], writer: RowWriter, signal: AbortSignal): Promise<void> {
    for (const id of ids) {
      signal.throwIfAborted();
      await this.pushRow(id, writer, signal).catch((failure: unknown) => {
        if (!signal.aborted) this.failures.push(failure);
      });
    }
  }

  private async pushRow(id: EntityKey, writer: RowWriter, signal: AbortSignal): Promise<void> {
    const { outbound } = this.definition;
    // Read again, because the row may have been edited or removed since the manifest was made.
    const [row] = await this.table.read({ id });
    if (!row || !outbound) return;
    if (outbound.isDeletion?.(row)) {
      // The web service comes first: if it refuses, the local row keeps its mark and the deletion
      // is listed again in the next run.
      await outbound.delete?.(row, this.context, signal);
      await writer.delete([id]);
    } else {
      const values = await outbound.push(row, this.context, signal);
      // An answer without the same id must not mark the row as synchronised, or the change would
      // not be sent again.
      if (!('id' in values) || values.id !== id) throw new Error(`The web service did not confirm row ${id}`);
      // `row` must be passed exactly as it was read, since `settle` compares it with the stored
      // row to notice an edit made during the request.
      await writer.settle(row, values);
      await writer.announce([id]);
    }
  }

  /** Without a connection the remaining batches would fail too. */
  private get isCutOff(): boolean {
    return this.failures.some((failure) => isAxiosError(failure) && isNetworkError(failure));
  }
}

function messageOf(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure);
}
