import { fromMilliseconds } from '@app/core/dates/DateTime';
import { ActivityType } from '@app/core/enumerations';
import {
  activityTable,
  cyclingActivityTable,
  runningActivityTable,
  workoutRecordTable,
} from '@app/data/tables/activityTables';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import { WorkoutRecordImageNeedsGenerating } from '@app/domain/rides/ActivityDataService';
import {
  hasRideData,
  toActivityEntity,
  toCyclingEntity,
  toRideData,
  toRunningEntity,
} from '@app/domain/rides/activityModel';
import { ActivityEndpoint } from '@app/domain/rides/rideEndpoints';
import { define } from '../commands/Definition';
import type { StoredRow } from '../commands/LocalTable';
import { ModelShape } from '../commands/ModelShape';
import { deleteRideFiles, writePulledData } from './rideData';

const SPORT_TABLES: readonly DatabaseTable<StoredRow>[] = [cyclingActivityTable, runningActivityTable];

/** Completed activities of every sport. Rides and runs have a second row in their sport's table, and a ride file. */
export const activities = define({
  table: activityTable,
  shape: new ModelShape(
    {
      guid: 'id',
      number: `type clientSupportLevel stressEstimateType? ftp? originalFtp? postRideFtp? recommendedFtp? activeDuration?
      averagePower? distance? externalSource? kj? normalizedPower? stressEstimateValue? tss? weight? workoutId?
      averageSpeed? effectivePowerTicks? elevationGain? maximumPower? maximumSpeed?`,
      text: 'os? appVersion? externalName? groupWorkoutSessionId? notes? powerSource? startLocation?',
      boolean: `excludeFromKestrel? excludeFromProgressionHistory? excludeFromPRs? isExternal? isManualMatch?
      useInTssScore? excludeFromRankings? excludeFromPersonalRecords?`,
      date: 'dateTime updated',
      spanOrSeconds: 'duration',
      record: 'data? outsideInfo?',
      records: 'intervals?',
    },
    { outsideInfo: new ModelShape({ number: 'elevationGain? averageSpeed? maxSpeed? source?', text: 'workoutName?' }) },
  ),
  endpoint: (client) => new ActivityEndpoint(client),
  isCalendarRelated: true,
  batchesPerSavedPublish: 1,
  prime: { stubs: 'activities', rangeColumn: 'dateTime' },
  // The copy of a ride that is running, unsent or marked deleted follows its ride, and not the web service.
  isEligible: (row) => row.isStable !== false && row.isSynchronized !== false && !row.isDeleted,

  async getLocalEntities({ table }, _stubs, ids) {
    const rows = await table(activityTable).read(ids && { id: ids });
    const cycling = new Set((await table(cyclingActivityTable).read({}, ['id'])).map(({ id }) => id));
    // A change of the level model empties the cycling table. The pull of their activities brings those rows back.
    return rows.map((row) =>
      row.type === ActivityType.Cycling && !cycling.has(row.id) ? { ...row, updated: fromMilliseconds(0) } : row,
    );
  },

  async map(model, context) {
    const row = toActivityEntity(model);
    const data = toRideData(model);
    if (data) await writePulledData(model.id, data, context);
    const needsImages = data && model.type === ActivityType.Running;
    return needsImages ? { ...row, imagesLastGenerated: WorkoutRecordImageNeedsGenerating } : row;
  },

  async onSaved(models, transaction, { table }) {
    const rides = models
      .filter(({ type }) => type === ActivityType.Cycling)
      .map((model) => ({
        ...toCyclingEntity(model),
        ...(hasRideData(model) && { imagesLastGenerated: WorkoutRecordImageNeedsGenerating }),
      }));
    const runs = models.filter(({ type }) => type === ActivityType.Running).map(toRunningEntity);
    await table(cyclingActivityTable).within(transaction).save(rides);
    await table(runningActivityTable).within(transaction).save(runs);
  },

  async onAnnounced(ids, { table }) {
    await Promise.all(SPORT_TABLES.map((sport) => table(sport).announceSaved({ id: ids })));
  },

  // The copy of a ride is deleted only with the ride: the web service may not list a fresh upload as an activity yet.
  async onDeleting(ids, transaction, { table }) {
    const rides = await table(workoutRecordTable).within(transaction).read({ id: ids }, ['id']);
    const gone = ids.filter((id) => !rides.some((ride) => ride.id === id));
    await Promise.all(SPORT_TABLES.map((sport) => table(sport).within(transaction).delete(gone)));
    return gone;
  },

  async onDeleted(ids, context) {
    for (const sport of SPORT_TABLES) context.table(sport).announceDeleted(ids);
    await deleteRideFiles(ids, context);
  },
});
