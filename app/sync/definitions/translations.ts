/*
 * Turns each translation table into a definition for synchronisation by one shared recipe. The
 * columns of a table decide which texts an answer may hold and how they are renamed, so a table
 * needs no field list of its own. What differs between the tables is the path, an optional suffix
 * and whether rows may be deleted, and the exported list holds these choices.
 */
import { TranslationEndpoint } from '@app/api/TranslationEndpoint';
import { annotationColorTranslationTable, annotationTypeTranslationTable } from '@app/data/tables/calendarTables';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import { progressionTranslationTable } from '@app/data/tables/levelTables';
import { genderTranslationTable } from '@app/data/tables/memberTables';
import {
  planCategoryTranslationTable,
  planItemTranslationTable,
  planTranslationTable,
  planWeekTranslationTable,
} from '@app/data/tables/planTables';
import { surveyOptionTranslationTable } from '@app/data/tables/surveyTables';
import { dynamicContentTranslationTable } from '@app/data/tables/systemTables';
import { workoutProfileTranslationTable, workoutTranslationTable } from '@app/data/tables/workoutTables';
import type { Definition } from '../commands/Definition';
import type { StoredRow } from '../commands/LocalTable';
import { ModelShape } from '../commands/ModelShape';

/** The web service may name a text after its column or after its property. */
function translated(
  table: DatabaseTable<StoredRow>,
  path: string,
  { suffix = '', isDeletable = true } = {},
): Definition {
  // The three excluded properties have fixed places in the shape or none, and what remains is
  // text.
  const texts = table.columnsArray.filter(({ propertyName }) => !['id', 'locale', 'updated'].includes(propertyName));
  // Both spellings are optional, because an answer may carry either one. A column a_b with the
  // property aB gives "a_b? aB?", and renamed then leads a_b to aB.
  const text = texts.map(({ columnName, propertyName }) => `${columnName}? ${propertyName}?`).join(' ');
  return {
    table,
    shape: new ModelShape({ number: 'id', date: 'updated?', text }),
    renamed: Object.fromEntries(texts.map(({ columnName, propertyName }) => [columnName, propertyName])),
    // Plans, weeks and items share the path v2/plans, so only the suffix keeps their requests
    // apart.
    endpoint: (client, { member }) => new TranslationEndpoint({ path, suffix }, member, client),
    isDeletable: () => isDeletable,
    isNeverProductive: true,
  };
}

export const translations: readonly Definition[] = [
  translated(annotationColorTranslationTable, 'v1/annotationcolors'),
  translated(annotationTypeTranslationTable, 'v1/annotationtypes'),
  translated(dynamicContentTranslationTable, 'v1/dynamiccontent'),
  translated(genderTranslationTable, 'v1/genders'),
  translated(planCategoryTranslationTable, 'v1/plancategories'),
  translated(planTranslationTable, 'v2/plans'),
  translated(planWeekTranslationTable, 'v2/plans', { suffix: '/weeks' }),
  translated(planItemTranslationTable, 'v2/plans', { suffix: '/items' }),
  translated(progressionTranslationTable, 'v1/progressions'),
  translated(surveyOptionTranslationTable, 'v1/surveyoptions', { isDeletable: false }),
  translated(workoutTranslationTable, 'v4/workouts', { isDeletable: false }),
  translated(workoutProfileTranslationTable, 'v1/workoutprofiles'),
];
