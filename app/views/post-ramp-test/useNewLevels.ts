import { OnlineService } from '@app/api/OnlineService';
import { useContainer } from '@app/core/container/useContainer';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { DbContext } from '@app/data/context/DbContext';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { useLevelsBeforeRide } from '@app/widgets/levels/levelsBeforeRide';
import { useProgressionChartLevels, useWatchRungmarkChange } from '@app/widgets/levels/useProgressionChartLevels';
import { useEffect, useState } from 'react';

/** In milliseconds. The new levels appear after this time at the earliest, so that the rider notices the change. */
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
  const before = useLevelsBeforeRide();
  const context = useContainer(DbContext);
  const { value: scoredRides } = useLoaded('scored', () => context.activityProgressions.take(1).toArrayAsync());

  useEffect(() => void sync.syncRungmarks(), [sync]);

  // Levels that arrived before the flow opened never change on screen, but they name the test.
  const hasNewLevels =
    useWatchRungmarkChange(chartLevels) ||
    chartLevels.some(({ changeEvent }) => changeEvent?.workoutRecordId === test.id);
  const hasHeld = useHasElapsed(HOLD, isShown);
  const hasGivenUp = useHasElapsed(PATIENCE) || (!isOnline && !hasNewLevels);
  return {
    hasNewLevels,
    isLoading: !hasGivenUp && !(hasNewLevels && hasHeld),
    /** Levels of 1 cannot fall, and those of a beginner stay until a ride has been scored. */
    hasLevelsToLose:
      hasNewLevels || (scoredRides?.length !== 0 && before.some(({ roundedRungmark }) => roundedRungmark > 1)),
    rungmarks: chartLevels.map((row) => {
      const value = before.find(({ id }) => id === row.id)?.roundedRungmark ?? row.current.value;
      return { ...row, initial: { ...row.current, value } };
    }),
  };
}
