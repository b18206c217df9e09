import { Token } from '@app/core/container/Token';

/** Brings this device and the web service into step. Observers of a row see what comes of it; nothing here rejects. */
export interface ISyncService {
  /** The member and all member settings. Calls that come close together end in one run. */
  syncMember(timezoneUpdated?: boolean): Promise<boolean>;
  /** Sends one setting that was changed here. False when it has to wait. */
  syncMemberSetting(key: string, highPriority?: boolean): Promise<boolean>;
}

export const ISyncServiceType = Token.for<ISyncService>('ISyncService');
