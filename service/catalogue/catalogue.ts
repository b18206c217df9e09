import { type Resource, type ServiceRequest } from '../server/Resource';
import type { Row } from '../synchronisation/rows';
import { synchronised } from '../synchronisation/synchronised';
import { fixedTables } from './fixedTables';
import { stockPlans, toPlanModel } from './Plan';
import { translations } from './translations';
import { toWorkoutModel, workoutCatalogue } from './workouts';

/** The store has a table for each of these and each language. They are empty, so devices show the English texts. */
const UNTRANSLATED = {
  'v1/dynamiccontent/:locale': 'DynamicContent',
  'v1/plancategories/:locale': 'PlanCategory',
  'v2/plans/:locale': 'Plan',
  'v2/plans/:locale/weeks': 'PlanWeek',
  'v2/plans/:locale/items': 'PlanItem',
  'v4/workouts/:locale': 'Workout',
};

/** What is alike for all members. */
export const catalogueResources: readonly Resource[] = [
  synchronised('v4/workouts', () => workoutCatalogue().workouts, { toModel: toWorkoutModel }),
  synchronised('v2/ridegrades', () => workoutCatalogue().ridegrades),
  ...Object.entries(fixedTables).map(([path, rows]) => synchronised<Row>(path, () => rows)),
  synchronised('v2/plans', stockPlans, { toModel: toPlanModel }),
  ...translations.map(({ path, rowsIn }) => synchronised(path, ({ parameters }) => rowsIn(parameters.locale!))),
  ...Object.entries(UNTRANSLATED).map(([path, table]) =>
    synchronised(path, ({ data, parameters }: ServiceRequest) =>
      data.table<Row>(`${table}_Translation/${parameters.locale}`),
    ),
  ),
];
