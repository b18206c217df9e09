import { Token } from '@app/core/container/Token';

/** Holds something of the signed-in member in memory. Every such service is bound here too, and emptied at sign-out. */
export interface MemberCache {
  unloadService(): void;
}

export const MemberCacheType = Token.for<MemberCache>('MemberCache');
