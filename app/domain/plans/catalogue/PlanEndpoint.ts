/*
 * Asks the web service for a plan and turns the answer into fields of the local plan table. The
 * request yields a PlanModel, and toPartialEntity renames its ids, parses its date and builds its
 * duration. The result is partial, so a caller can tell a field that was not sent from one that
 * was.
 */
import { Endpoint } from '@app/api/Endpoint';
import { durationOf } from '@app/core/dates/DateTime';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { planTable } from '@app/data/tables/planTables';
import type { DbPlanActivity, DbPlanWeek, DbPlanWorkout } from '@app/data/tables/storedRecords';
import { ifPresent, parseInstant, withoutAbsent } from '../../entities/modelFields';

type PlanRow = RowOf<typeof planTable>;

interface PlanActivityModel extends Omit<DbPlanActivity, 'id' | 'type' | '_duration'> {
  planItemId: number;
  activityType: DbPlanActivity['type'];
  /**
   * In seconds, unlike the plan's totalDuration. It is stored unchanged as _duration, which
   * PlanActivity multiplies by 1000.
   */
  duration: number;
}

/** A plan as the web service sends it. */
export interface PlanModel extends Omit<
  PlanRow,
  'categoryId' | 'updated' | 'totalDuration' | 'weeks' | 'workouts' | 'planActivities'
> {
  planCategoryId: number;
  lastUpdate: string;
  /** In milliseconds. */
  totalDuration: number | null;
  weeks: (Omit<DbPlanWeek, 'id'> & { planWeekId: number })[] | null;
  workouts: DbPlanWorkout[] | null;
  planActivities: PlanActivityModel[] | null;
}

/** Fields that the model lacks, and lists that are null, stay absent. */
export function toPartialEntity({ planCategoryId, lastUpdate, ...model }: Partial<PlanModel>): Partial<PlanRow> {
  // The spread has to come first, so that the converted values below replace the raw ones. A null
  // list or totalDuration becomes undefined here, which keeps the null of the model out of the
  // result.
  return withoutAbsent({
    ...model,
    categoryId: planCategoryId,
    updated: ifPresent(lastUpdate, parseInstant),
    totalDuration: ifPresent(model.totalDuration ?? undefined, durationOf),
    weeks: model.weeks?.map(({ planWeekId, ...week }) => ({ ...week, id: planWeekId })),
    workouts: model.workouts?.map((workout) => ({ ...workout })),
    planActivities: model.planActivities?.map(({ planItemId, activityType, duration, ...activity }) => ({
      ...activity,
      id: planItemId,
      type: activityType,
      _duration: duration,
    })),
  });
}

export class PlanEndpoint extends Endpoint {
  readonly path = 'v2/plans';

  /** A plan of the catalogue, with its workouts chosen for the member's levels. */
  async getAdaptedAdHocPlan(planId: number): Promise<Partial<PlanRow>> {
    const { data } = await this.client.get<PlanModel>(`${this.path}/adapted-ad-hoc-plan/${planId}`, {
      camelCase: true,
    });
    // A request that fails rejects before this point. Nothing catches it here, so the caller needs
    // its own fallback.
    return toPartialEntity(data);
  }
}
