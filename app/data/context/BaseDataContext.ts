import { inject } from '@app/core/container/inject';
import type { Locale } from '@app/core/enumerations';
import { type ISignedInMember, ISignedInMemberType } from '@app/core/session/ISignedInMember';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { reaction } from 'mobx';
import { EntityChangeManager } from '../changes/EntityChangeManager';
import { type IDbConnection, IDbConnectionType } from '../connection/IDbConnection';
import { WorkoutRecordRepository } from '../repositories/WorkoutRecordRepository';
import type { DatabaseTable } from '../tables/DatabaseTable';
import { DbSet, type EntityClass } from './DbSet';
import { DomainEntity } from './DomainEntity';
import { MemberDbSet } from './MemberDbSet';
import type { NavigationConfig } from './Navigations';

/**
 * What the query sets of one context share. A context that a screen's scope manages keeps entities until the screen
 * closes; any other keeps nothing.
 */
export class BaseDataContext {
  private readonly _sets = new Map<DatabaseTable<any>, DbSet<any>>();
  private _isManagedByScopedContainer = false;
  private isDisposed = false;
  private memberDisposer: (() => void) | null = null;

  constructor(
    readonly _connection: IDbConnection = inject(IDbConnectionType),
    readonly _memberService: ISignedInMember = inject(ISignedInMemberType),
    readonly _entityChangeManager: EntityChangeManager = inject(EntityChangeManager),
    readonly _systemInfoProvider: SystemInfoProvider = inject(SystemInfoProvider),
    readonly workoutRecordRepository: WorkoutRecordRepository | null = inject(WorkoutRecordRepository),
  ) {}

  get isSignedIn(): boolean {
    return !!this._memberService.current;
  }

  get memberId(): number | null {
    return this._memberService.current?.id ?? null;
  }

  get locale(): Locale | null {
    return this._memberService.current?.locale ?? null;
  }

  DataSet<Entity extends DomainEntity>(
    table: DatabaseTable<any>,
    entityClass: EntityClass<Entity> = DomainEntity as EntityClass<any>,
    navigationConfig: NavigationConfig = {},
    translationTable?: DatabaseTable<any>,
  ): DbSet<Entity> {
    const Set = 'memberId' in table.columns ? MemberDbSet : DbSet;
    const set = new Set(table, entityClass, navigationConfig, this, translationTable);
    if (this.workoutRecordRepository?.entityName === table.tableName) set.repository = this.workoutRecordRepository;
    this._sets.set(table, set);
    return set;
  }

  set(table: DatabaseTable<any>): DbSet<any> | undefined {
    return this._sets.get(table);
  }

  isManagedByScopedContainer(): boolean {
    return this._isManagedByScopedContainer;
  }

  setIsManagedByScopedContainer(): void {
    this._isManagedByScopedContainer = true;
  }

  /** Whether sets may cache. A query that finishes after its screen has closed must not subscribe to changes again. */
  get keepsEntities(): boolean {
    return this._isManagedByScopedContainer && !this.isDisposed;
  }

  /**
   * Empties the caches when another member signs in. Even tables without a member column may hold rows about the last
   * one.
   */
  watchMember(): void {
    this.memberDisposer ??= reaction(
      () => this.memberId,
      (_, previous) => {
        if (previous !== null) for (const set of this._sets.values()) set.clear();
      },
    );
  }

  readonly dispose = (): void => {
    this.isDisposed = true;
    this.memberDisposer?.();
    for (const set of this._sets.values()) set.dispose();
  };
}
