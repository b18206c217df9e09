import { planCatalogue } from '../../assets/plans/catalogue';
import { profiles, ZONE_NAMES } from '../../assets/workouts/packagedCatalogue';
import { CATALOGUE } from '../../assets/workouts/packagedWorkout';
import { integerText } from '../server/input';
import { type Resource, type ServiceRequest } from '../server/Resource';
import { fixedRows, type Row } from '../synchronisation/rows';
import { inAskedCase, synchronised } from '../synchronisation/synchronised';
import { annotationColors, annotationTypes } from './annotationTypes';
import { helpTexts } from './deviceHelp';
import { antManufacturers, deviceDetails, trainers } from './devices';
import { adaptedPlan, stockPlans, toCategoryModel, toPlanModel } from './Plan';
import { GENDERS, translations } from './translations';
import { PACKAGED, toWorkoutModel, workoutCatalogue } from './workouts';

/** The store has a table for each of these and each language. They are empty, so devices show the English texts. */
const UNTRANSLATED = {
  'v1/dynamiccontent/:locale': 'DynamicContent',
  'v1/plancategories/:locale': 'PlanCategory',
  'v2/plans/:locale': 'Plan',
  'v2/plans/:locale/weeks': 'PlanWeek',
  'v2/plans/:locale/items': 'PlanItem',
  'v4/workouts/:locale': 'Workout',
};

/** Rows that are part of the program. When you change one, advance the catalogue's date, or no device will pull it. */
function fixed<Fields extends Pick<Row, 'id'>>(path: string, rows: readonly Fields[]): Resource {
  const stamped = fixedRows(rows.map((row) => ({ ...row, updated: PACKAGED })));
  return synchronised(path, () => stamped);
}

const numbered = (names: readonly string[]) => names.map((name, position) => ({ id: position + 1, name }));

/** What is alike for all members. */
export const catalogueResources: readonly Resource[] = [
  synchronised('v4/workouts', () => workoutCatalogue().workouts, { toModel: toWorkoutModel }),
  synchronised('v2/ridegrades', () => workoutCatalogue().ridegrades),
  fixed('v1/workoutprofiles', numbered(profiles)),
  fixed(
    'v1/progressions',
    [...ZONE_NAMES].map(([id, text]) => ({ id, text, memberId: CATALOGUE })),
  ),
  fixed('v1/genders', numbered(GENDERS)),
  fixed('v1/annotationtypes', annotationTypes),
  fixed('v1/annotationcolors', annotationColors),
  fixed('v1/antmanufacturers', antManufacturers),
  fixed('v1/devicedetails', deviceDetails),
  fixed('v1/trainers', trainers),
  fixed('v1/dynamiccontent', helpTexts),
  fixed('v1/plancategories', planCatalogue.categories.map(toCategoryModel)),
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
