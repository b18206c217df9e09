import type { Team } from '@app/domain/teams/Team';
import { makeAutoObservable } from 'mobx';

export type WorkoutCategory = 'all' | 'favorites' | 'teams' | 'custom' | 'ondeck';

/** Where the rider is inside the workout library. Kept while other routes are shown. */
export class WorkoutsNavigationStateService {
  static readonly belongsToRider = true;

  selectedWorkoutCategory: WorkoutCategory = 'all';
  team: Team | null = null;

  constructor() {
    makeAutoObservable(this);
  }

  get isTeamSelected(): boolean {
    return this.selectedWorkoutCategory === 'teams' && this.team !== null;
  }

  /** The library shows the rider's teams in place of workouts. */
  get isChoosingTeam(): boolean {
    return this.selectedWorkoutCategory === 'teams' && this.team === null;
  }

  setSelectedTeam(team: Team | null): void {
    this.team = team;
  }

  setSelectedWorkoutCategory(category: WorkoutCategory): void {
    this.selectedWorkoutCategory = category;
  }
}
