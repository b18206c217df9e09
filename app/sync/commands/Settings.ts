import { Token } from '@app/core/container/Token';
import type { DbMember } from '@app/data/tables/memberTables';
import type { RowStub } from '@app/domain/sync/ISyncService';

/** What the caller tells an action. */
export interface ActionSettings {
  /** The one ride or setting that the action is about. */
  readonly entityId?: string;
  readonly ftpChanged?: boolean;
  readonly timezoneUpdated?: boolean;
  /** How often this work has failed already. */
  readonly numRetries?: number;
  readonly stubs?: readonly RowStub[];
}

export interface Settings extends ActionSettings {
  /** The member for whom the run began, even if somebody else signs in meanwhile. */
  readonly member: DbMember;
}

/** Bound in the container of each run. */
export const SettingsType = Token.for<Settings>('SyncSettings');
