import type { NavigationService } from './NavigationService';
import { ROUTES, type WorkoutPlayerParams } from './routes';

/** Typed short cuts to routes that need parameters. */
export class Navigator {
  constructor(private readonly navigationService: Pick<NavigationService, 'navigate'>) {}

  workoutPlayer(params: WorkoutPlayerParams): void {
    this.navigationService.navigate(ROUTES.WORKOUT_PLAYER, params);
  }
}
