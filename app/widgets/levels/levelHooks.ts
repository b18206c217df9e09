/*
 * Connects components to the level services: the hooks look up a service in the container, start
 * its loading and return values derived from it. Some read caches directly during render, while
 * the hooks for a ride's changes load through useLevelChanges and share its dependence on the
 * history's revision. Results may be empty or null until the data has arrived, and callers must
 * cope with that.
 */
import { useContainer } from '@app/core/container/useContainer';
import type { ProgressionId, WorkoutDifficultyRating } from '@app/core/enumerations';
import { calculateWorkoutDifficulty, PROGRESSION_ORDER } from '@app/core/training/levels';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { lazyEntity } from '@app/data/services/lazyEntity';
import { type CyclingRungmark, CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import {
  ICyclingRungmarksHistoryServiceType,
  type RungmarkChange,
} from '@app/domain/levels/CyclingRungmarksHistoryService';
import { PostWorkoutRungmarkChangeService } from '@app/domain/levels/PostWorkoutRungmarkChangeService';
import { IProgressionServiceType } from '@app/domain/levels/ProgressionService';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { reaction } from 'mobx';
import { useEffect, useEffectEvent, useMemo } from 'react';

// These hooks read observable caches, so the component that calls them must be an observer.

type RideId = string | null | undefined;

function useLoadedCache<Cache extends { load(): Promise<void> }>(cache: Cache): Cache {
  // Loading starts after the first render, and again only if the container hands out another
  // cache. The void matters: an effect may return nothing but a cleanup function, and load returns
  // a promise.
  useEffect(() => void cache.load(), [cache]);
  return cache;
}

export function useRungmarks(): { readonly cyclingLevels: readonly CyclingRungmark[]; readonly loading: boolean } {
  const { entityList, loaded } = useLoadedCache(useContainer(CyclingRungmarkService));
  return { cyclingLevels: entityList, loading: !loaded };
}

/** The zones that this device knows, in display order. */
export function useProgressionOrder(): readonly ProgressionId[] {
  const { entityList } = useLoadedCache(useContainer(IProgressionServiceType));
  // Filtering the fixed order, rather than sorting the entities, keeps the display order whatever
  // the order of the cache. An empty cache gives an empty list.
  return useMemo(() => PROGRESSION_ORDER.filter((zone) => entityList.some(({ id }) => id === zone)), [entityList]);
}

export interface JudgedWorkout {
  readonly progressionId: ProgressionId | null;
  readonly workoutRungmark: number | null;
  readonly workoutId: number | null;
  /** For a ride: the member's level before it. Without it, the present level counts. */
  readonly historicalRungmark?: number | null;
}

export function useWorkoutDifficulty(judged: JudgedWorkout): WorkoutDifficultyRating | null {
  const { progressionId, workoutRungmark, workoutId, historicalRungmark } = judged;
  const levels = useLoadedCache(useContainer(CyclingRungmarkService));
  const workouts = useContainer(IWorkoutServiceType);
  const summaries = useContainer(IPartialWorkoutServiceType);
  // A historical level of null means that it is not known, so there is no rating; undefined falls
  // through to the present level below. The hooks stand above this return so that they run on
  // every render.
  if (progressionId === null || workoutId === null || historicalRungmark === null) return null;
  // The full workout is preferred, and the partial one is looked up only if the full one is not in
  // memory.
  const workout = workouts.entities.get(workoutId) ?? lazyEntity(summaries, workoutId);
  return calculateWorkoutDifficulty(
    workout?.type,
    workoutRungmark,
    historicalRungmark ?? levels.levelIn(progressionId),
  );
}

function useLevelChanges<Value>(rideId: RideId, load: (rideId: string) => Promise<Value>): Value | null {
  // The revision is passed along so that a change in the history loads the value anew, even though
  // the ride id stays the same.
  return useLoaded(rideId, load, useContainer(ICyclingRungmarksHistoryServiceType).revision).value;
}

/** The change in the ride's own zone. */
export function useProgressionChange(rideId: RideId): RungmarkChange | null {
  const changes = useContainer(PostWorkoutRungmarkChangeService);
  return useLevelChanges(rideId, (id) => changes.getPrimaryChange(id));
}

export function useSecondaryProgressionChanges(rideId: RideId): readonly RungmarkChange[] | null {
  const changes = useContainer(PostWorkoutRungmarkChangeService);
  return useLevelChanges(rideId, (id) => changes.getSecondaryChanges(id));
}

export function useRampTestProgressionChanges(
  rideId: RideId,
  order: readonly ProgressionId[],
): readonly RungmarkChange[] | null {
  const history = useContainer(ICyclingRungmarksHistoryServiceType);
  // The ride id is held back until the zones are known, since the sorting below depends on them.
  const value = useLevelChanges(order.length > 0 ? rideId : null, (id) => history.getRampTestProgressionChanges(id));
  // Sorts a copy and leaves the loaded array as it is. A zone that is missing from the order has
  // index -1 and so comes first.
  return value?.toSorted((one, other) => order.indexOf(one.progressionId) - order.indexOf(other.progressionId)) ?? null;
}

interface RoleSyncCallbacks {
  readonly onSyncStarted?: () => void;
  readonly onSyncCompleted?: () => void;
}

/** Levels stay hidden while they are fetched anew for another level model. A run that fails ends the wait too. */
export function useWatchForRidegradesRoleSync({ onSyncStarted, onSyncCompleted }: RoleSyncCallbacks = {}) {
  const sync = useContainer(ISyncServiceType);
  const isWatched = !!(onSyncStarted ?? onSyncCompleted);
  // Reads the callbacks of the latest render, so new functions from the caller do not restart the
  // reaction.
  const report = useEffectEvent((isSyncing: boolean) => (isSyncing ? onSyncStarted : onSyncCompleted)?.());
  useEffect(() => {
    if (!isWatched) return undefined;
    // A reaction reports changes only, not the value at the start. A run already under way at
    // mounting shows in the returned isSyncing, but does not call onSyncStarted. The returned
    // disposer ends the reaction on unmounting.
    return reaction(
      () => sync.isRidegradesRoleSyncInProgress,
      (isSyncing) => report(isSyncing),
    );
  }, [sync, isWatched]);
  return { isSyncing: sync.isRidegradesRoleSyncInProgress };
}
