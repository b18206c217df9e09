import { planCatalogue } from '../../assets/plans/catalogue';
import type { CatalogueCategory } from '../../assets/plans/CataloguePlan';
import { profiles, ZONE_NAMES } from '../../assets/workouts/packagedCatalogue';
import { CATALOGUE } from '../../assets/workouts/packagedWorkout';
import { fixedRows, type Row } from '../synchronisation/rows';
import { annotationColors, annotationTypes } from './annotationTypes';
import { helpTexts } from './deviceHelp';
import { antManufacturers, deviceDetails, trainers } from './devices';
import { PACKAGED } from './workouts';

export const GENDERS = ['Female', 'Male', 'Non-binary', 'Custom', 'Prefer not to say'];

const numbered = (names: readonly string[]) => names.map((name, position) => ({ id: position + 1, name }));

const asPackaged = (rows: readonly Pick<Row, 'id'>[]) => fixedRows(rows.map((row) => ({ ...row, updated: PACKAGED })));

/** Devices expect a figure for each zone, and show none of them. */
const toCategoryModel = (category: CatalogueCategory) => ({
  ...category,
  shortName: category.name,
  description: `<p>${category.description}</p>`,
  color: null,
  enduranceZone: 0,
  sustainedPowerZone: 0,
  thresholdZone: 0,
  v02MaxZone: 0,
  highPowerZone: 0,
  burstPowerZone: 0,
});

/**
 * The short tables that are part of the program, by their path. Installations start with them. When you change a row,
 * advance the catalogue's date, or no device will pull it.
 */
export const fixedTables = {
  'v1/workoutprofiles': asPackaged(numbered(profiles)),
  'v1/progressions': asPackaged([...ZONE_NAMES].map(([id, text]) => ({ id, text, memberId: CATALOGUE }))),
  'v1/genders': asPackaged(numbered(GENDERS)),
  'v1/annotationtypes': asPackaged(annotationTypes),
  'v1/annotationcolors': asPackaged(annotationColors),
  'v1/antmanufacturers': asPackaged(antManufacturers),
  'v1/devicedetails': asPackaged(deviceDetails),
  'v1/trainers': asPackaged(trainers),
  'v1/dynamiccontent': asPackaged(helpTexts),
  'v1/plancategories': asPackaged(planCatalogue.categories.map(toCategoryModel)),
};
