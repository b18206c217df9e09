/*
 * Keeps the stored teams, the member's links to them and the workouts of each team in step with
 * the web service. Local teams are given a stamp older than any stub's, so each listed one is a
 * candidate, and a comparison of contents then drops those that are the same. Links and workouts
 * are written in the transaction that saves the teams, and screens hear of the links afterwards. A
 * team is given up for deletion only when no other member links it.
 */
import { fromMilliseconds, utcNow } from '@app/core/dates/DateTime';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import type { IDbTransaction } from '@app/data/connection/IDbConnection';
import { listOf, listParameter } from '@app/data/query/Statement';
import { type DbTeam, teamMemberTable, teamTable } from '@app/data/tables/memberTables';
import { define } from '../commands/Definition';
import { ModelShape } from '../commands/ModelShape';
import { MemberLinks } from './MemberLinks';
import { WholeList } from './sources';

const PATH = 'v1/teams';
/**
 * One second before 1970, and so earlier than even a stub stamped with zero.
 */
const BEFORE_ANY_STUB = fromMilliseconds(-1000);

interface TeamModel extends Omit<DbTeam, 'updated' | 'workoutIds'> {
  readonly workouts?: readonly { readonly id: number }[] | null;
}

const links = new MemberLinks(teamMemberTable, 'teamId');

/**
 * Workouts 7 and 9 become workoutIds [7, 9]. A null or missing list gives undefined, which onSaved
 * treats differently from an empty one.
 */
function toTeam({ workouts, ...team }: TeamModel) {
  return { ...team, workoutIds: workouts?.map(({ id }) => id), updated: utcNow() };
}

/**
 * The ids travel as one bound parameter, however many there are.
 */
function deleteWorkoutsOf(teamIds: readonly EntityKey[], transaction: IDbTransaction) {
  return transaction.executeStatement(`DELETE FROM TeamWorkout WHERE teamId IN ${listOf}`, [listParameter(teamIds)]);
}

/** Teams carry no time stamp, so every run pulls them all and keeps those that differ. */
export const teams = define<DbTeam, TeamModel>({
  table: teamTable,
  shape: new ModelShape(
    { number: 'id', text: 'name description?', boolean: 'isPrivate', records: 'workouts?' },
    { workouts: new ModelShape({ number: 'id' }) },
  ),
  endpoint: (client) => new WholeList(PATH, (signal) => client.get(PATH, { camelCase: true, signal }, false)),
  map: toTeam,
  isNeverProductive: true,

  async getLocalEntities(context, stubs) {
    // Claiming also writes links. A team that another member already stored may be unchanged and
    // never reach onSaved, so it has to be linked here.
    const own = await links.claim(await context.table(teamTable).read(), stubs, context);
    return own.map((team) => ({ ...team, updated: BEFORE_ANY_STUB }));
  },

  // The stamp is left out, because toTeam sets it to the present moment and no two would match. A
  // missing description equals null, as JSON writes both as null in an array, but the order of
  // workouts counts.
  isUnchanged(stored, model) {
    const contentOf = ({ name, description, isPrivate, workoutIds }: Partial<DbTeam>) =>
      JSON.stringify([name, description, isPrivate, workoutIds]);
    return contentOf(stored) === contentOf(toTeam(model));
  },

  // The library's filter reads the workouts of a team from a table of their own.
  async onSaved(models, transaction, context) {
    await links.link(
      models.map(({ id }) => id),
      transaction,
      context,
    );
    for (const { id, workoutIds } of models.map(toTeam)) {
      // Without a list the stored workouts stay. An empty list goes on and clears them.
      if (!workoutIds) continue;
      // Deleting first removes workouts that have left the team: stored 7 and 9 with a pulled 9,
      // 9, 11 end as 9 and 11, since DISTINCT drops the repeat.
      await deleteWorkoutsOf([id], transaction);
      await transaction.executeStatement(
        'INSERT INTO TeamWorkout (teamId, workoutId) SELECT DISTINCT ?, value FROM json_each(?)',
        [id, listParameter(workoutIds)],
      );
    }
  },

  // The method link announces nothing itself, as it runs inside a transaction.
  onAnnounced: (ids, context) => links.announce(ids, context),

  async onDeleting(ids, transaction, context) {
    // If another member links team 4 but not team 3, both lose this member's link, but only 3 is
    // returned and loses its workouts.
    const unshared = await links.unlink(ids, transaction, context);
    await deleteWorkoutsOf(unshared, transaction);
    return unshared;
  },
});
