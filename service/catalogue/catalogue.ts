import { integerText } from '../server/input';
import { type Resource, type ServiceRequest } from '../server/Resource';
import type { Row } from '../synchronisation/rows';
import { inAskedCase, synchronised } from '../synchronisation/synchronised';
import { fixedTables } from './fixedTables';
import { adaptedPlan, stockPlans, toPlanModel } from './Plan';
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
  {
    path: 'v2/plans/adapted-ad-hoc-plan/:id',
    get: (request) => ({
      body: inAskedCase(request, toPlanModel(adaptedPlan(request, integerText(request.parameters.id, 'id')))),
    }),
  },
  ...translations.map(({ path, rowsIn }) => synchronised(path, ({ parameters }) => rowsIn(parameters.locale!))),
  ...Object.entries(UNTRANSLATED).map(([path, table]) =>
    synchronised(path, ({ data, parameters }: ServiceRequest) =>
      data.table<Row>(`${table}_Translation/${parameters.locale}`),
    ),
  ),
];
