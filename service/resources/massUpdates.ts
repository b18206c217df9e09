/*
 * Lists the mass updates from the service's data. Only the four named fields of each go out,
 * whatever else a row holds.
 */
import type { Resource } from '../server/Resource';
import { massUpdateTable } from '../synchronisation/MassUpdate';
import { rowAnswer } from '../synchronisation/synchronised';

export const massUpdates: Resource = {
  path: 'v1/massupdates',
  get: (request) => {
    const updates = massUpdateTable(request.data).all();
    return rowAnswer(
      request,
      updates.map(({ id, type, date, isGeneral }) => ({ id, type, date, isGeneral })),
    );
  },
};
