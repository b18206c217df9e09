/*
 * Finds the indoor workout that names a given outdoor workout as its equivalent and returns its
 * course, or null where there is none.
 */
import { useContainer } from '@app/core/container/useContainer';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';

/** The course of the inside workout that an outside workout stands for. */
export function useGetOriginalWorkoutPoints(
  workoutId: number | null,
  isOutside: boolean,
): readonly CoursePoint[] | null {
  const summaries = useContainer(IPartialWorkoutServiceType);
  // An indoor workout passes null in place of its id, as it has no other course to look for.
  return useLoaded(isOutside ? workoutId : null, async (outsideEquivalentId) => {
    const [inside] = await summaries.fetchEntities({ filter: { outsideEquivalentId } });
    // An empty course counts as none, so a caller need only test for null.
    return inside?.points.length ? inside.points : null;
  }).value;
}
