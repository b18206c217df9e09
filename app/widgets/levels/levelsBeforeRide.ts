import { useContainer } from '@app/core/container/useContainer';
import { type CyclingRungmarkSnapshot, CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { DataSnapshotService } from '@app/domain/settings/DataSnapshotService';
import { useEffect } from 'react';

// By the time a ride's results open, the synchronisation may already have replaced the levels that the rider began with.

const SNAPSHOT = 'levelsBeforeRide';

/** Notes the member's levels when the player opens. */
export function useKeepLevelsBeforeRide(): void {
  const levels = useContainer(CyclingRungmarkService);
  const snapshots = useContainer(DataSnapshotService);
  useEffect(() => {
    const keep = () =>
      snapshots.persistInMemory(
        SNAPSHOT,
        levels.entityList.map((level) => level.getSnapshot()),
      );
    levels.load().then(keep, keep);
  }, [levels, snapshots]);
}

/** Empty on a device that had no levels yet. */
export function useLevelsBeforeRide(): readonly CyclingRungmarkSnapshot[] {
  return useContainer(DataSnapshotService).retrieveFromMemory<CyclingRungmarkSnapshot[]>(SNAPSHOT) ?? [];
}
