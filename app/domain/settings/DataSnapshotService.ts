import { inject } from '@app/core/container/inject';
import { IMemberSettingServiceType } from './IMemberSettingService';
import { MemberSettingKey } from './MemberSettingKey';

/** Keeps named values in memory, or on this device as member settings that are never synchronised. */
export class DataSnapshotService {
  static readonly belongsToRider = true;

  private readonly memory = new Map<string, unknown>();

  constructor(readonly memberSettingService = inject(IMemberSettingServiceType)) {}

  buildCacheKey(name: string) {
    return `${MemberSettingKey.DataSnapshotPrefix}${name}` as const;
  }

  persistInMemory(name: string, value: unknown): void {
    this.memory.set(this.buildCacheKey(name), value);
  }

  /** The caller knows the type of the value, because one feature alone uses each name. */
  retrieveFromMemory<Value = unknown>(name: string): Value | null {
    return (this.memory.get(this.buildCacheKey(name)) as Value | undefined) ?? null;
  }

  persistToDB(name: string, value: unknown): Promise<void> {
    return this.memberSettingService.addOrUpdate(this.buildCacheKey(name), value, { sync: false });
  }

  retrieveFromDB(name: string): unknown {
    return this.memberSettingService.value(this.buildCacheKey(name));
  }

  /** A stored false, zero or empty text stays. */
  async removeDataFromDB(name: string): Promise<void> {
    if (this.retrieveFromDB(name)) await this.memberSettingService.deleteByIdBatch([this.buildCacheKey(name)]);
  }
}
