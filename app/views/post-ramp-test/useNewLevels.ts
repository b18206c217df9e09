import { OnlineService } from '@app/api/OnlineService';
import { useContainer } from '@app/core/container/useContainer';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import type { ZoneLevelRow } from '@app/widgets/levels/levelChartRows';
import { useProgressionChartLevels } from '@app/widgets/levels/useProgressionChartLevels';
import { useEffect, useState } from 'react';

/** New levels that appeared at once would look like the old ones. */
const HOLD = 3000;
const PATIENCE = 30_000;

function useHasElapsed(milliseconds: number, isRunning = true): boolean {
  const [hasElapsed, setHasElapsed] = useState(false);
  useEffect(() => {
    if (!isRunning) return undefined;
    const timer = setTimeout(() => setHasElapsed(true), milliseconds);
    return () => clearTimeout(timer);
  }, [isRunning, milliseconds]);
  return hasElapsed;
}

/** Waits for the levels that the web service works out after a test. The calling component must be an observer. */
export function useNewLevels(test: WorkoutRecord, isShown: boolean) {
  const { isOnline } = useContainer(OnlineService);
  const sync = useContainer(ISyncServiceType);
  const { chartLevels } = useProgressionChartLevels();
  // The cache may still be loading at the first render.
  const [snapshot, setSnapshot] = useState<readonly ZoneLevelRow[]>([]);
  if (snapshot.length === 0 && chartLevels.some(({ changeEvent }) => changeEvent)) setSnapshot(chartLevels);

  useEffect(() => void sync.syncRungmarks(), [sync]);

  // The new levels may have arrived before the flow opened, in which case they are in the snapshot already.
  const isNew = ({ id, current, changeEvent }: ZoneLevelRow) =>
    changeEvent?.workoutRecordId === test.id || current.value !== snapshot.find((row) => row.id === id)?.current.value;
  const hasNewLevels = snapshot.length > 0 && chartLevels.some(isNew);
  const hasHeld = useHasElapsed(HOLD, isShown);
  const hasGivenUp = useHasElapsed(PATIENCE) || (!isOnline && !hasNewLevels);
  return {
    hasNewLevels,
    isLoading: !hasGivenUp && !(hasNewLevels && hasHeld),
    /** Levels of 1 cannot fall. */
    hasLevelsToLose: snapshot.some(({ current }) => current.value > 1),
    rungmarks: chartLevels.map((row) => (isNew(row) ? row : { ...row, initial: row.current })),
  };
}
