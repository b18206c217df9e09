/*
 * Carries the state of the views that follow a ramp test through a React context whose default is
 * null. The hook turns that null into an error, so a view rendered outside a provider fails at
 * once and callers need no null check.
 */
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import type { ZoneLevelRow } from '@app/widgets/levels/levelChartRows';
import { createContext, use } from 'react';

export interface PostRampTestState {
  readonly currentFtp: number | null;
  readonly newFtp: number;
  readonly workoutRecord: WorkoutRecord;
  readonly goToNextView: () => void;
  readonly isLoading: boolean;
  /** False when the wait has ended without them. */
  readonly hasNewLevels: boolean;
  readonly rungmarks: readonly ZoneLevelRow[];
}

export const PostRampTestContext = createContext<PostRampTestState | null>(null);

export function usePostRampTestContext(): PostRampTestState {
  const state = use(PostRampTestContext);
  if (!state) throw new Error('PostRampTestContext needs a provider');
  return state;
}
