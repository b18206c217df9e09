import { Token } from '@app/core/container/Token';
import type { DateTime } from '@app/core/dates/DateTime';
import type { UpdateOptions } from '@app/data/services/defaultUpdateOptions';
import type { MemberSettings } from './MemberSettings';

/** The settings of the member who is signed in. Observable. */
export interface IMemberSettingService {
  readonly loaded: boolean;
  /** The default while the member has not set it. */
  value<Key extends keyof MemberSettings>(key: Key): MemberSettings[Key];
  updated(key: keyof MemberSettings): DateTime | null;
  /** Without a value, the setting goes back to its default. */
  addOrUpdate<Key extends keyof MemberSettings>(
    key: Key,
    value: MemberSettings[Key] | null | undefined,
    options?: Partial<UpdateOptions>,
  ): Promise<void>;
  deleteByIdBatch(keys: readonly (keyof MemberSettings)[]): Promise<void>;
  load(): Promise<void>;
  reload(): Promise<void>;
}

export const IMemberSettingServiceType = Token.for<IMemberSettingService>('MemberSettingService');
