import { useContainer } from '@app/core/container/useContainer';
import { AppleWorkoutService } from '@app/domain/watch/AppleWorkoutService';
import type { WorkoutKitAuthState } from '@app/domain/watch/permissionStates';
import { useEffect, useState } from 'react';

/** Follows the permission to put workouts on the watch. It is null until it has been read, and where there is no watch. */
export function useWatchPermission(): WorkoutKitAuthState | null {
  const watch = useContainer(AppleWorkoutService);
  const [state, setState] = useState<WorkoutKitAuthState | null>(null);
  useEffect(() => (watch.canUseWorkoutKit ? watch.addAuthStateListener(setState) : undefined), [watch]);
  return state;
}
