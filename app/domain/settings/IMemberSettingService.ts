import { Token } from '@app/core/container/Token';
import type { DateTime } from '@app/core/dates/DateTime';
import type { UpdateOptions } from '@app/data/services/defaultUpdateOptions';

/** The settings of the member who is signed in. Observable. */
export interface IMemberSettingService {
  readonly loaded: boolean;
  /** The default while the member has not set it. */
  value<Value = any>(key: string): Value;
  updated(key: string): DateTime | null;
  addOrUpdate(key: string, value: unknown, options?: Partial<UpdateOptions>): Promise<void>;
  deleteByIdBatch(keys: readonly string[]): Promise<void>;
  load(): Promise<void>;
  reload(): Promise<void>;
}

export const IMemberSettingServiceType = Token.for<IMemberSettingService>('MemberSettingService');
