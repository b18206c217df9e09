/*
 * Synchronises workouts, which are shared between the members of a device through link rows. A
 * pull writes the file, then saves the row and links it to the member. The comparison with the web
 * service sees only the workouts that the links yield for this member, and treats a missing file
 * like an old row. Deleting removes the link first, and what unlink returns decides what else may
 * go.
 */
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { listOf, listParameter } from '@app/data/query/Statement';
import { WorkoutRepository, WorkoutsDir } from '@app/data/repositories/WorkoutRepository';
import { memberWorkoutTable, workoutTable } from '@app/data/tables/workoutTables';
import { WorkoutsEndpoint } from '@app/domain/workouts/workoutEndpoints';
import { toPartialEntity } from '@app/domain/workouts/workoutModel';
import type { CommandContext } from '../commands/Command';
import { define } from '../commands/Definition';
import { ModelShape } from '../commands/ModelShape';
import { MemberLinks } from './MemberLinks';

const links = new MemberLinks(memberWorkoutTable, 'workoutId');

async function idsWithFiles({ fileSystem }: CommandContext): Promise<Set<number>> {
  // The folder has to exist before it can be listed, also on a device that holds no workout yet.
  await fileSystem.mkdir(WorkoutsDir);
  const paths = await fileSystem.getFiles(WorkoutsDir);
  // Reads the leading digits of the file name: "x/123.json" gives 123. A name without leading
  // digits gives NaN, which equals no id.
  return new Set(paths.map((path) => Number.parseInt(path.slice(path.lastIndexOf('/') + 1), 10)));
}

/** A workout is a row, a link to the member, and a file. */
export const workouts = define({
  table: workoutTable,
  shape: new ModelShape({
    number: `Id AverageFtpPercent ClientSupportLevel IntensityFactor MemberId Tss Type GroupId? SortOrder?
      ExternalProviderType? FtpMultiplier? OutsideEquivalentId? ProfileId? ProgressionId? Rungmark?`,
    text: 'Name Data? Description? Goals? WorkoutAlternateDescription? ExternalWorkoutId?',
    boolean: 'HasText IsActive',
    date: 'Created? Updated?',
    span: 'Duration',
  }),
  endpoint: (client) => new WorkoutsEndpoint(client),
  isCalendarRelated: true,

  // The file is written first, so that no row ever looks up to date without it.
  async map(model, { container, fileSystem }) {
    const row = toPartialEntity(model);
    if (model.Data) await container.get(WorkoutRepository).writeData(model.Id, model.Data, 'utf8', fileSystem);
    return row;
  },

  async getLocalEntities(context, stubs, ids) {
    const stored = await context.table(workoutTable).read(ids && { id: ids }, ['id', 'type', 'updated']);
    // Claiming works on the stored rows and the stubs together, so it has to come before the look
    // at the files.
    const own = await links.claim(stored, stubs, context);
    if (ids) return own;
    // A workout that has lost its file counts as outdated, and so is pulled again.
    const files = await idsWithFiles(context);
    // One second is enough to look older: 12:00:00 is reported as 11:59:59 and loses against the
    // time on the web service. The change affects only the reported copy, not the stored row.
    // Outside workouts are exempt, as they need no file.
    return own.map((row) =>
      row.type === OUTSIDE_WORKOUT_TYPE_ID || files.has(row.id)
        ? row
        : { ...row, updated: row.updated?.clone().subtract(1, 'second') },
    );
  },

  onSaved: (models, transaction, context) =>
    links.link(
      models.map(({ Id }) => Id),
      transaction,
      context,
    ),

  onAnnounced: (ids, context) => links.announce(ids, context),

  // The translations are deleted only for the ids that unlink hands back, and the same ids are
  // returned, so that a workout still in use by another member keeps its texts.
  async onDeleting(ids, transaction, context) {
    const unshared = await links.unlink(ids, transaction, context);
    await transaction.executeStatement(`DELETE FROM Workout_Translation WHERE workoutId IN ${listOf}`, [
      listParameter(unshared),
    ]);
    return unshared;
  },

  prime: { stubs: 'workouts' },
});
