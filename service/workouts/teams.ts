/*
 * Answers a GET with the stored teams whose member list includes the requesting rider, each with
 * its workout ids turned into objects. When massUpdatePage gives a result, that is the whole
 * answer and the table is not read.
 */
import type { Resource } from '../server/Resource';
import type { Store } from '../store/Store';
import { inAskedCase, massUpdatePage } from '../synchronisation/synchronised';

/** Riders who share a list of workouts. */
interface Team {
  readonly id: number;
  readonly name: string;
  readonly description: string | null;
  readonly isPrivate: boolean;
  /**
   * Decides which riders get the team; the answer itself leaves it out.
   */
  readonly memberIds: readonly number[];
  readonly workoutIds: readonly number[];
}

export const teamTable = (data: Store) => data.table<Team>('Team');

/** A member has few teams, so all of them come whole. */
export const teams: Resource = {
  path: 'v1/teams',
  get: (request) =>
    massUpdatePage(request) ?? {
      body: teamTable(request.data)
        .all()
        .filter(({ memberIds }) => memberIds.includes(request.memberId))
        .map(({ id, name, description, isPrivate, workoutIds }) =>
          inAskedCase(request, {
            id,
            name,
            description,
            isPrivate,
            workouts: workoutIds.map((workoutId) => ({ id: workoutId })),
          }),
        ),
    },
};
