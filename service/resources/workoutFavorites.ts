/*
 * Lists a member's favourite workouts and sets single ones, both on the WorkoutFavorite table.
 */
import { readObject, Refusal, type Resource } from '../server/Resource';
import { type Row, rowAnswer, storeRow, synchronised } from '../synchronisation/synchronised';

export const workoutFavorites = synchronised({ path: 'v2/workoutfavorites', table: 'WorkoutFavorite' });

export const workoutFavorite: Resource = {
  path: 'v2/workoutfavorites/:id',
  put: (request) => {
    // Text such as abc becomes NaN and is refused, as is 1.5.
    const id = Number(request.parameters.id);
    if (!Number.isInteger(id)) throw new Refusal(400, 'The id must be a whole number');
    // Anything but a true value is stored as false.
    const fields = { id, value: readObject(request).value === true };
    return rowAnswer(request, storeRow(request.memberTable<Row>('WorkoutFavorite'), fields));
  },
};
