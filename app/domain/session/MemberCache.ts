import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { Token } from '@app/core/container/Token';

/** Holds something of the signed-in member in memory. Every such service is bound here too, and emptied at sign-out. */
export interface MemberCache {
  unloadService(): void;
}

export const MemberCacheType = Token.for<MemberCache>('MemberCache');

/** A singleton calls this in its constructor, so that signing out builds no service only to empty it. */
export function emptyAtSignOut(cache: MemberCache, container = inject(Container)): void {
  container.bind(MemberCacheType).toConstant(cache);
}
