import { formatDuration, TIME_OF_DAY_FORMAT } from '@app/core/dates/timeSpan';
import { type DbPlannedActivity, plannedActivityTable } from '@app/data/tables/calendarTables';
import type { CapitalisedModelOf } from '@app/data/tables/models';
import { capitalisedModelsOf } from '../entities/rowModels';

/** A planned activity as the web service sends and takes it. */
export type PlannedActivityModel = CapitalisedModelOf<DbPlannedActivity>;

const models = capitalisedModelsOf(plannedActivityTable);

/** Ready for the constructor of `PlannedActivity`, which gives absent fields their defaults. */
export const toEntity = models.toPartialEntity;

export function toModel(activity: DbPlannedActivity): PlannedActivityModel {
  const { timeOfDay } = activity;
  return {
    ...models.toModel(activity),
    TimeOfDay: timeOfDay && formatDuration(timeOfDay, TIME_OF_DAY_FORMAT),
  };
}
