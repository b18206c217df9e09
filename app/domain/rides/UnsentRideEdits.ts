import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { pick } from '@app/core/tools/collections';
import { type IDbTransaction, IDbConnectionType } from '@app/data/connection/IDbConnection';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { type DbWorkoutRecord, EDITABLE_FIELDS } from '@app/data/tables/activityTables';
import type { RideEdits } from './rideEndpoints';
import { toEntity, type WorkoutRecordModel } from './workoutRecordModel';

/**
 * Remembers which fields of a ride the rider has changed on this device since it was last sent. The others belong to the
 * web service, where another device may have changed them.
 */
export class UnsentRideEdits {
  static readonly singleton = true;

  constructor(
    private readonly settings = inject(GlobalSettingRepository),
    private readonly rides = inject(WorkoutRecordRepository),
    private readonly connection = inject(IDbConnectionType),
  ) {}

  static keyOf(rideId: string): string {
    return `${GlobalSettingKeys.UnsentRideEdits}-${rideId}`;
  }

  /**
   * Stores and announces an edit, and remembers its fields. All is written in one transaction: at the same moment, another
   * edit may be stored, or a synchronisation may forget the fields that it has sent. Resolves with whether the ride exists.
   */
  async store(ride: Partial<DbWorkoutRecord> & { readonly id: string }, source: string): Promise<boolean> {
    const { id, ...edit } = ride;
    const update = this.rides.queryBuilder.buildUpdateStatement(edit, { id });
    const fields = EDITABLE_FIELDS.filter((field) => field in edit);
    const { rowsAffected } = await this.connection.transaction(async (transaction) => {
      if (fields.length > 0) await this.remember(id, fields, transaction);
      return transaction.executeStatement(update.text, update.params);
    });
    if (!this.rides.wasMutationSuccessful(rowsAffected)) return false;
    this.rides.publishEntitiesSaved([ride], source, true);
    return true;
  }

  /** The fields that the ride takes over from the web service's copy before it is sent. */
  async fieldsOfOthers(served: WorkoutRecordModel): Promise<Partial<RideEdits>> {
    const own = fieldsIn(await this.settings.find(UnsentRideEdits.keyOf(served.Id)));
    return pick(
      toEntity(served),
      EDITABLE_FIELDS.filter((field) => !own.includes(field)),
    );
  }

  private async remember(rideId: string, fields: readonly string[], transaction: IDbTransaction): Promise<void> {
    const { queryBuilder, valueConverter } = this.settings;
    const id = UnsentRideEdits.keyOf(rideId);
    const find = queryBuilder.buildFindQuery(id);
    const [stored] = (await transaction.readStatement(find.text, find.params)).map((row) =>
      valueConverter.toEntity(row),
    );
    const value = [...new Set([...fieldsIn(stored), ...fields])].join();
    const save = queryBuilder.buildSaveQuery({ id, value, updated: utcNow() });
    await transaction.executeStatement(save.text, save.params);
  }
}

const fieldsIn = (setting: { readonly value: string } | null | undefined) => setting?.value.split(',') ?? [];
