/*
 * Synchronises rides in both directions. On the way in, a model becomes a row, its seconds go into
 * a file, and the mirror tables are completed in the saving transaction and announced afterwards.
 * On the way out, a push first reads the copy on the web service, merges fields into the local
 * row, uploads row and file together, and returns the values to store. A deletion takes a separate
 * path that needs the time at which the ride ended. Pull and push both restore ride files through
 * writePulledData.
 */
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import { listOf, listParameter } from '@app/data/query/Statement';
import {
  activityTable,
  cyclingActivityTable,
  type DbWorkoutRecord,
  runningActivityTable,
  workoutRecordTable,
} from '@app/data/tables/activityTables';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import { globalSettingTable } from '@app/data/tables/systemTables';
import { parseInstant } from '@app/domain/entities/modelFields';
import { ActivityDataService, WorkoutRecordImageNeedsGenerating } from '@app/domain/rides/ActivityDataService';
import { WorkoutRecordEndpoint } from '@app/domain/rides/rideEndpoints';
import { UnsentRideEdits } from '@app/domain/rides/UnsentRideEdits';
import {
  type SentWorkoutRecordModel,
  toModel,
  toPartialEntity,
  type WorkoutRecordModel,
} from '@app/domain/rides/workoutRecordModel';
import { MisdatedRides } from '@app/domain/scheduling/MisdatedRides';
import { toCyclingData } from '@app/formats/ride-file/rideDataModels';
import type { CommandContext } from '../commands/Command';
import { define } from '../commands/Definition';
import type { StoredRow } from '../commands/LocalTable';
import { ModelShape } from '../commands/ModelShape';
import { deleteRideFiles, writePulledData } from './rideData';

/** Triggers copy every ride into these tables, and announce nothing. */
const MIRRORS: readonly DatabaseTable<StoredRow>[] = [activityTable, cyclingActivityTable, runningActivityTable];

/** The triggers leave these columns out. A ride has one time stamp in all tables, so no pull of activities fills them. */
const MIRROR_COMPLETIONS = [
  `UPDATE Activity SET isExternal = ride.isOutside, externalName = ride.outsideWorkoutName,
     externalSource = ride.outsideSource
   FROM WorkoutRecord AS ride WHERE ride.id = Activity.id AND ride.id IN ${listOf}`,
  `UPDATE CyclingActivity SET excludeFromKestrel = ride.excludeFromKestrel,
     excludeFromProgressionHistory = ride.excludeFromProgressionHistory
   FROM WorkoutRecord AS ride WHERE ride.id = CyclingActivity.id AND ride.id IN ${listOf}`,
];

export const workoutRecords = define({
  table: workoutRecordTable,
  shape: new ModelShape(
    {
      guid: 'Id',
      number: `ClientSupportLevel Ftp OriginalFtp? MemberId? StressEstimateType ActivityType? ActiveDuration? AveragePower?
      Distance? PostRideFtp? RecommendedFtp? Kj? Motivation? NormalizedPower? StressEstimateValue? Tss? WorkoutId?`,
      text: 'AppVersion? GroupWorkoutSessionId? Notes? Os? PowerSource? FailReason?',
      boolean:
        'ExcludeFromPRs? ExcludeFromKestrel? ExcludeFromProgressionHistory? IsManualMatch? UseInTssScore? Failed?',
      date: 'Updated DateTime',
      span: 'Duration',
      record: 'Data? OutsideInfo? Package?',
      records: 'Intervals?',
    },
    { OutsideInfo: new ModelShape({ number: 'ElevationGain? AverageSpeed? MaxSpeed? Source?', text: 'WorkoutName?' }) },
  ),
  endpoint: (client) => new WorkoutRecordEndpoint(client),
  isCalendarRelated: true,
  batchesPerSavedPublish: 1,
  prime: { stubs: 'workoutRecords', rangeColumn: 'dateTime' },
  // A ride that is being recorded takes no part.
  isEligible: (row) => row.isStable,

  // The stored activity type is a fallback: the model is spread after it, so an ActivityType in
  // the model wins. The same holds for originalFtp, where the stored value helps only if the model
  // brings none.
  async map(model, context, stored) {
    const row = toPartialEntity({ ActivityType: stored?.activityType, ...model });
    const data = toCyclingData(model, row.originalFtp ?? stored?.originalFtp);
    if (!data) return row;
    await writePulledData(model.Id, data, context);
    // New seconds make earlier images stale, so the row is marked for generating them again. A
    // model without data leaves the mark as it is.
    return { ...row, imagesLastGenerated: WorkoutRecordImageNeedsGenerating };
  },

  // Runs in the transaction that saves the rides, so that a mirror row and its ride are committed
  // or rolled back together.
  async onSaved(models, transaction) {
    const ids = listParameter(models.map(({ Id }) => Id));
    await Promise.all(MIRROR_COMPLETIONS.map((sql) => transaction.executeStatement(sql, [ids])));
  },

  // Listeners of the mirror tables learn of the change only from here, because the triggers that
  // fill them are silent.
  async onAnnounced(ids, { table }) {
    await Promise.all(MIRRORS.map((mirror) => table(mirror).announceSaved({ id: ids })));
  },

  async onDeleted(ids: readonly EntityKey[], context) {
    for (const mirror of MIRRORS) context.table(mirror).announceDeleted(ids);
    await deleteRideFiles(ids, context);
  },

  outbound: {
    // Among the unsent rows, those marked as deleted go to delete and the others to push.
    isEligible: (row) => !row.isSynchronized,
    isDeletion: (row) => row.isDeleted,

    async delete(ride, context, signal) {
      await new WorkoutRecordEndpoint(context.httpClient).delete(ride, await endOf(ride, context), signal);
    },

    // The copy on the web service is read first because three later steps depend on it: the merge
    // of fields, the answer for an outside ride, and the rescue of a lost file in toUpload. A
    // throw leaves the ride unsent.
    async push(row, context, signal) {
      const endpoint = new WorkoutRecordEndpoint(context.httpClient);
      const served = await endpoint.getLatest(row.id, signal);
      if (await context.container.get(MisdatedRides).isMisdated(row))
        throw new Error(`Ride ${row.id} waits for its right date`);
      // An outside ride came from the web service, and is never uploaded.
      const others = served ? await context.container.get(UnsentRideEdits).fieldsOfOthers(served) : {};
      // The fields of others are spread last and so replace the local values in the upload. They
      // are also returned below, so that the local row ends up with the same values as the sent
      // one.
      const stored = row.isOutside
        ? served
        : await endpoint.put(await toUpload({ ...row, ...others }, served, context), signal);
      // Without a time stamp there is no proof of a stored copy. This also stops an outside ride
      // that the web service does not know, as served is then undefined.
      if (!stored?.Updated) throw new Error(`The web service has no copy of WorkoutRecord ${row.id}`);
      return { ...others, id: stored.Id, tss: stored.Tss, updated: parseInstant(stored.Updated) };
    },

    // The notes kept about this ride in the global settings are dropped within the given
    // transaction, so they cannot outlive a recorded success or vanish without one.
    async onSent(id, transaction, { table }) {
      await table(globalSettingTable)
        .within(transaction)
        .delete([UnsentRideEdits.keyOf(String(id)), MisdatedRides.keyOf(String(id))]);
    },
  },
});

/** Null for a ride without a file, as after discarding it, and for one whose file is damaged: both can be deleted. */
async function endOf({ id }: DbWorkoutRecord, { container, fileSystem }: CommandContext): Promise<Date | null> {
  const files = container.get(ActivityDataService);
  const end = await files.readData(id, fileSystem).then(
    ({ workoutData }) => workoutData.at(-1)?.time,
    () => null,
  );
  // Covers an empty list of points, where end is undefined, and also an invalid date, whose
  // getTime is NaN, and the time 0.
  return end?.getTime() ? end : null;
}

async function toUpload(
  row: DbWorkoutRecord,
  served: WorkoutRecordModel | undefined,
  context: CommandContext,
): Promise<SentWorkoutRecordModel> {
  // Both checks come before any file is touched, so a ride with an impossible value fails without
  // side effects on disk.
  checkFtp(row, 'ftp', context);
  checkFtp(row, 'originalFtp', context);
  const files = context.container.get(ActivityDataService);
  if (served && !(await files.hasData(row.id, context.fileSystem))) {
    // Uploading a ride without its file would erase the seconds that the web service holds.
    const data = toCyclingData(served, row.originalFtp);
    // If the web service holds no data either, nothing is written, and readData below has to cope
    // with the missing file.
    if (data) await writePulledData(row.id, data, context);
  }
  return toModel(row, await files.readData(row.id, context.fileSystem));
}

/**
 * Has two limits. A value of 250 passes silently, 1500 is logged but still sent, and 40000 is
 * logged and then stops the upload, since it does not fit into 16 bits.
 */
function checkFtp(row: DbWorkoutRecord, field: 'ftp' | 'originalFtp', { log }: CommandContext): void {
  const value = row[field];
  if (value >= 1 && value <= 1000) return;
  log(`Client entity's ${field} is not valid. ${field}:${value}, WorkoutRecord:${row.id}`);
  if (value < -32768 || value > 32767) throw new Error(`Client entity's ${field} is out of range of Int16.`);
}
