/*
 * Serves a member's favorite marks on workouts: synchronised makes the resource for the whole
 * collection, and a PUT stores the choice for one workout. Both work on the same table per member,
 * favoritesOf.
 */
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { workoutFavoriteTable } from '@app/data/tables/workoutTables';
import { flag, integerText, type ReadersOf, record } from '../server/input';
import type { Resource } from '../server/Resource';
import { tablePerMember } from '../store/Store';
import { storeChoice } from '../synchronisation/rows';
import { inAskedCase, synchronised } from '../synchronisation/synchronised';

/** Under the workout's id. */
export const favoritesOf = tablePerMember<{ readonly id: number; readonly value: boolean; readonly updated: string }>(
  'WorkoutFavorite',
);

/**
 * The type ties these readers to the row of the application's own table, less the id, which comes
 * from the path.
 */
const readChoice = record({ value: flag } satisfies ReadersOf<Omit<RowOf<typeof workoutFavoriteTable>, 'id'>>);

export const favoriteResources: readonly Resource[] = [
  synchronised('v2/workoutfavorites', favoritesOf),
  {
    path: 'v2/workoutfavorites/:id',
    put: (request) => {
      const favorite = { id: integerText(request.parameters.id, 'id'), ...readChoice(request.body) };
      return { body: inAskedCase(request, storeChoice(favoritesOf(request), favorite, request.body)) };
    },
  },
];
