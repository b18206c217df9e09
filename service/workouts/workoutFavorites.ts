import { flag, record } from '../server/input';
import { Refusal, type Resource } from '../server/Resource';
import { memberTable } from '../store/Store';
import { type Row, rowAnswer, storeRow, synchronised } from '../synchronisation/synchronised';

export const workoutFavorites = synchronised({ path: 'v2/workoutfavorites', table: 'WorkoutFavorite' });

export const workoutFavorite: Resource = {
  path: 'v2/workoutfavorites/:id',
  put: (request) => {
    const id = Number(request.parameters.id);
    if (!Number.isInteger(id)) throw new Refusal(400, 'The id must be a whole number');
    const fields = { id, value: record({ value: flag })(request.body).value };
    return rowAnswer(request, storeRow(memberTable<Row>('WorkoutFavorite')(request), fields));
  },
};
