/*
 * Turns the view model's teams or workouts into rows with a key, a type and a height. The heights
 * are stated, not measured, so they have to agree with what the cards render, and the gap below a
 * card is part of its row.
 */
import type { ListRow } from '@app/components/long-list/RowLayout';
import type { Team } from '@app/domain/teams/Team';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { workoutCardHeight } from '@app/widgets/workout-card/WorkoutCard';
import { FILTER_BAR_HEIGHT } from '../filters/PrimaryFilters';
import type { WorkoutsViewModel } from '../WorkoutsViewModel';
import { TEAM_CARD_HEIGHT } from './TeamCard';

export type LibraryRow = ListRow &
  (
    | { readonly type: 'filters' | 'space' }
    | { readonly type: 'team'; readonly team: Team }
    | { readonly type: 'workout'; readonly workout: PartialWorkout }
  );

export const CARD_SPACING = 12;

/**
 * FILTERS and TOP may share the key 'top', because a list starts with one or the other.
 */
const FILTERS: LibraryRow = { key: 'top', type: 'filters', height: FILTER_BAR_HEIGHT };
const TOP: LibraryRow = { key: 'top', type: 'space', height: 20 };
const BOTTOM: LibraryRow = { key: 'bottom', type: 'space', height: 24 };

/** The filter bar stays while the list is empty or reloads, so that the rider can loosen the filters. */
export function libraryRows(viewModel: WorkoutsViewModel, hasFilterBar: boolean, showsLevels: boolean): LibraryRow[] {
  const cards = viewModel.isChoosingTeam
    ? viewModel.teams.map((team): LibraryRow => ({
        key: `team ${team.id}`,
        type: 'team',
        team,
        height: TEAM_CARD_HEIGHT + CARD_SPACING,
      }))
    : viewModel.workouts.flatMap(({ id, lazyPartialWorkout: workout }): LibraryRow | [] => {
        // An entry without its summary gives no row, so there can be fewer rows than workouts.
        if (!workout) return [];
        // The card is sized for a level only if levels are shown and this workout has a
        // progression.
        const height = workoutCardHeight(showsLevels && !!workout.progressionId) + CARD_SPACING;
        return { key: id, type: 'workout', workout, height };
      });
  if (cards.length === 0) return hasFilterBar ? [FILTERS] : [];
  return [hasFilterBar ? FILTERS : TOP, ...cards, BOTTOM];
}
