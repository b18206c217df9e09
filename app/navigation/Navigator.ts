import type { NavigationService } from './NavigationService';
import { ROUTES } from './routes';

export type WorkoutPlayerParams =
  | { readonly id: number; readonly plannedActivityId?: number; readonly shouldMockRide?: boolean }
  /** A recorded ride to reopen. */
  | { readonly id: string };

/** Typed short cuts to routes that need parameters. */
export class Navigator {
  constructor(private readonly navigationService: Pick<NavigationService, 'navigate'>) {}

  workoutPlayer(params: WorkoutPlayerParams): void {
    this.navigationService.navigate(ROUTES.WORKOUT_PLAYER, { ...params });
  }
}
