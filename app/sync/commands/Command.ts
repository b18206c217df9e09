/*
 * Provides the base on which the jobs of a run are built: their settings, collaborators, logging
 * and time measurement. A command gets everything from its container, and bundles it in a context
 * that is made at first use and then kept. Definitions and tables receive that same context, so
 * the work they do through its measured members is added to the totals of the command that started
 * it.
 */
import { HttpClient } from '@app/api/HttpClient';
import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { type IDbConnection, IDbConnectionType } from '@app/data/connection/IDbConnection';
import { DbContext } from '@app/data/context/DbContext';
import { FileSystem } from '@app/data/files/FileSystem';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import type { DbMember } from '@app/data/tables/memberTables';
import { action, makeObservable, observable } from 'mobx';
import { Scheduler } from '../pacing';
import { LocalTable, type StoredRow } from './LocalTable';
import { MetricsAccumulator } from './MetricsAccumulator';
import { type Settings, SettingsType } from './Settings';

/** What a command works with. The time spent in the client, the files, the database and the scheduler is measured. */
export interface CommandContext {
  readonly container: Container;
  readonly member: DbMember;
  readonly connection: IDbConnection;
  readonly dbContext: DbContext;
  readonly httpClient: HttpClient;
  readonly fileSystem: FileSystem;
  readonly messageBus: MessageBus;
  readonly systemInfoProvider: SystemInfoProvider;
  /** The member's share of a table. */
  table<Row extends StoredRow>(table: DatabaseTable<Row>): LocalTable<Row>;
  log(...values: unknown[]): void;
  /** Gives way to the screen. */
  wait(): Promise<void>;
}

/** One job of an action. It lives for one run, and is built by that run's container. */
export abstract class Command {
  isProductive = false;
  /** Milliseconds spent in throughput pauses. */
  waitTime = 0;
  /**
   * Overlapping calls count once in the duration: one from 0 to 50 ms and another from 30 to 80 ms
   * give 2 actions but 80 ms.
   */
  readonly httpMetrics = new MetricsAccumulator();
  readonly fileSystemMetrics = new MetricsAccumulator();
  readonly databaseMetrics = new MetricsAccumulator();
  readonly schedulerMetrics = new MetricsAccumulator();

  protected readonly settings: Settings;
  private builtContext: CommandContext | null = null;

  /**
   * A class that is listed in a catalogue is built without arguments and gets its container from
   * `inject`; code that calls `new` passes one.
   */
  constructor(protected readonly container = inject(Container)) {
    this.settings = container.get(SettingsType);
    makeObservable(this, { isProductive: observable, setIsProductive: action });
  }

  get debugName(): string {
    return this.constructor.name;
  }

  /** Passes the signal to every request, and stops soon after it is aborted. */
  abstract execute(signal: AbortSignal): Promise<void>;

  setIsProductive(isProductive: boolean): void {
    this.isProductive = isProductive;
  }

  protected get context(): CommandContext {
    // Subclasses may use this in their field initialisers, which run once this constructor has set
    // the container and the settings. Keeping one context also saves wrapping the collaborators
    // again at each access.
    return (this.builtContext ??= this.createContext());
  }

  protected get member(): DbMember {
    return this.settings.member;
  }

  /**
   * A subclass can override this to log under another tag; the messages of `log` still begin with
   * `debugName`.
   */
  protected get logTag(): string {
    return this.debugName;
  }

  protected get logger(): TaggedLogger {
    return this.container.get(TaggedLogger, this.logTag);
  }

  protected log(...values: unknown[]): void {
    this.logger.logWithoutIndexing(`'${this.debugName}'`, ...values);
  }

  protected wait(): Promise<void> {
    return this.context.wait();
  }

  private createContext(): CommandContext {
    const { container, member } = this;
    // The wrapped connection is also the one given to each `LocalTable` below, so their reads and
    // writes are counted. Calls on `dbContext` are not, since it is passed on unwrapped.
    const connection = this.databaseMetrics.wrapForMetrics(container.get(IDbConnectionType));
    const scheduler = this.schedulerMetrics.wrapForMetrics(container.get(Scheduler));
    return {
      container,
      member,
      connection,
      dbContext: container.get(DbContext),
      httpClient: this.httpMetrics.wrapForMetrics(container.get(HttpClient)),
      fileSystem: this.fileSystemMetrics.wrapForMetrics(container.get(FileSystem)),
      messageBus: container.get(MessageBus),
      systemInfoProvider: container.get(SystemInfoProvider),
      table: (table) => new LocalTable(table, member, connection, container.get(EntityChangeManager)),
      log: (...values) => this.log(...values),
      wait: () => scheduler.wait(),
    };
  }
}
