import { isHttpClientError } from '@app/api/transport/failureKinds';
import { inject } from '@app/core/container/inject';
import { ActivityType } from '@app/core/enumerations';
import { paginate } from '@app/core/tools/collections';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import {
  activityProgressionTable,
  activityTable,
  type DbWorkoutRecord,
  workoutRecordTable,
} from '@app/data/tables/activityTables';
import { TEMP_SYNC_MOMENT } from '@app/domain/calendar/tempSyncMoment';
import { modelsOf } from '@app/domain/entities/rowModels';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import { WorkoutRecordEndpoint } from '@app/domain/rides/rideEndpoints';
import { toModel } from '@app/domain/rides/workoutRecordModel';
import { type RidersTable, ServiceData } from '@app/domain/sync/ServiceData';
import moment from 'moment';
import { Command } from './commands/Command';
import type { Definition } from './commands/Definition';
import type { StoredRow } from './commands/LocalTable';
import { activities } from './definitions/activities';
import { annotations, calendarRecurrences, plannedActivities } from './definitions/calendar';
import { surveyResponses, workoutFavorites } from './definitions/choices';
import { fitnessThresholds, memberBiometrics, symptomTracking } from './definitions/copiedTables';
import { memberSettings } from './definitions/settings';
import { workoutRecords } from './definitions/workoutRecords';

const PATH = 'v1/returnedrows';
const ROWS_AT_ONCE = 100;
/** A long ride on a slow connection needs more than the client's default. */
const timeout = 90_000;

const DEFINITIONS: Readonly<Record<Exclude<RidersTable, 'Activity' | 'Member' | 'WorkoutRecord'>, Definition>> = {
  FitnessThreshold: fitnessThresholds,
  MemberBiometric: memberBiometrics,
  MemberSetting: memberSettings,
  WorkoutFavorite: workoutFavorites,
  SurveyResponse: surveyResponses,
  SymptomTracking: symptomTracking,
  Annotation: annotations,
  CalendarRecurrence: calendarRecurrences,
  PlannedActivity: plannedActivities,
};

/**
 * Gives the rider's rows back to a web service that has lost them. They keep their stamps, so that of several devices'
 * copies the latest stays. A table that is interrupted begins again the next time.
 */
export class ReturnRowsCommand extends Command {
  private readonly serviceData = inject(ServiceData);
  private readonly files = inject(ActivityDataService);

  async execute(signal: AbortSignal): Promise<void> {
    await this.serviceData.follow(this.member.id);
    for (const table of await this.serviceData.owedTables(this.member.id)) {
      // The member goes back with the member's own synchronisation.
      if (table === 'Member') continue;
      this.setIsProductive(true);
      if (table === 'WorkoutRecord') await this.returnRides(signal);
      else if (table === 'Activity') await this.keepOtherSports(signal);
      else await this.returnRows(DEFINITIONS[table], signal);
      await this.serviceData.settle(this.member.id, table);
    }
  }

  private async returnRows(definition: Definition, signal: AbortSignal): Promise<void> {
    const { table, getLocalEntities, isEligible } = definition;
    const rows = await (getLocalEntities?.(this.context, []) ?? this.context.table(table).read());
    // Rows without a time were never chosen by anybody.
    const chosen = rows.filter((row) => isEligible?.(row) !== false && Number(row.updated) > 0);
    const { toModel } = modelsOf(table);
    for (const page of paginate(chosen, ROWS_AT_ONCE)) await this.send(definition, page.map(toModel), signal);
  }

  /** One at a time, and only those that the web service lacks or has older: recordings are large. */
  private async returnRides(signal: AbortSignal): Promise<void> {
    const { models } = await new WorkoutRecordEndpoint(this.context.httpClient).getStubs(signal);
    const served = new Map(workoutRecords.shape.toStubs(models).map(({ id, updated }) => [id, Number(updated)]));
    for (const ride of await this.context.table(workoutRecordTable).read()) {
      // A ride that was never there is sent as new later, and then finds its planned activity.
      if (!ride.isStable || ride.isDeleted || (!ride.isSynchronized && !served.has(ride.id))) continue;
      if ((served.get(ride.id) ?? -Infinity) >= Number(ride.updated)) continue;
      await this.wait();
      const model = await this.toReturnedRide(ride).catch((failure: unknown) => {
        this.log(`The file of ride ${ride.id} cannot be read`, failure);
        return null;
      });
      if (model) await this.send(workoutRecords, [model], signal);
      else await this.keep(workoutRecords, [ride.id]);
    }
    await this.outdateLevelRecords();
  }

  /** What each ride did to the levels is pulled anew: the web service may have an earlier record of it, which counts. */
  private async outdateLevelRecords(): Promise<void> {
    const table = this.context.table(activityProgressionTable);
    for (const { id } of await table.read({}, ['id'])) await table.update(id, { updated: moment.utc(0) });
  }

  /**
   * Runs, swims and the like came to the web service from other services, and only those can send them again. What it
   * lacks is refused, counts as unsent, and so stays.
   */
  private async keepOtherSports(signal: AbortSignal): Promise<void> {
    const table = this.context.table(activityTable);
    const others = (await table.read()).filter(({ type }) => type !== ActivityType.Cycling);
    for (const { id } of others) await table.update(id, { isSynchronized: true });
    for (const page of paginate(others, ROWS_AT_ONCE)) {
      await this.send(
        activities,
        page.map(({ id }) => ({ id })),
        signal,
      );
    }
  }

  /** Outside rides go back too, with their track. */
  private async toReturnedRide(ride: DbWorkoutRecord) {
    const { fileSystem } = this.context;
    const data = await this.files.readData(ride.id, fileSystem);
    const { Package, Intervals } = toModel(ride, data);
    const DataList = Package.DataList.map((point, index) => {
      const { latitude: Lat, longitude: Lng, altitude: Alt } = data.workoutData[index]!;
      return { ...point, Lat, Lng, Alt };
    });
    // With an earlier stamp, the copy of a device that has the seconds replaces this one.
    const hasSeconds = await this.files.hasData(ride.id, fileSystem);
    const updated = hasSeconds ? ride.updated : ride.updated.clone().subtract(1, 'second');
    return {
      ...modelsOf(workoutRecordTable).toModel({ ...ride, updated }),
      Package: { ...Package, DataList, WeightedDataList: [] },
      Intervals,
    };
  }

  private async send(
    definition: Definition,
    rows: readonly Pick<StoredRow, 'id'>[],
    signal: AbortSignal,
  ): Promise<void> {
    const body = { table: definition.table.tableName, rows };
    const options = { camelCase: true, timeout, signal };
    try {
      const { data } = await this.context.httpClient.put<{ refused: EntityKey[] }>(PATH, body, options);
      if (data.refused.length > 0) await this.keep(definition, data.refused);
    } catch (failure) {
      // A proxy may take no body of this size. One long ride must not hold up everything else.
      if (!isHttpClientError(failure) || failure.response.status !== 413) throw failure;
      const ids = rows.map(({ id }) => id);
      if (ids.length === 1) return this.keep(definition, ids);
      for (const part of paginate(rows, Math.ceil(rows.length / 2))) await this.send(definition, part, signal);
    }
  }

  /** What the web service cannot read counts as unsent, and so is never deleted for missing from its lists. */
  private async keep({ table }: Definition, ids: readonly EntityKey[]): Promise<void> {
    this.log(`The web service has not taken ${ids.join(', ')} of ${table.tableName} back`);
    const mark = 'isSynchronized' in table.columns ? { isSynchronized: false } : { updated: TEMP_SYNC_MOMENT };
    for (const id of ids) await this.context.table(table).update(id, mark);
  }
}
