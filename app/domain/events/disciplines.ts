/*
 * Holds the catalogue of race disciplines and answers questions about it. Small helper functions
 * build the entries, each with its category, value and text, and triathlons also get a distance
 * for each leg. ALL_DISCIPLINES is built once when the module loads, and the lookups at the end
 * search it by value.
 */
import { ActivityType, CustomPlanDiscipline } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';

export enum DisciplineCategory {
  RoadRacing = 0,
  OffRoad = 1,
  Triathlon = 2,
  Other = 3,
}

/**
 * Narrower than ActivityType, so that a Record keyed by it needs exactly these three distances.
 */
export type LegType = ActivityType.Swimming | ActivityType.Cycling | ActivityType.Running;

/** In the order of the race. */
export const LEGS: readonly LegType[] = [ActivityType.Swimming, ActivityType.Cycling, ActivityType.Running];

/**
 * A true answer also narrows the type for the compiler, so the activity can then serve as a key of
 * standardDistances.
 */
export function isTriathlonActivity(type: ActivityType): type is LegType {
  return LEGS.some((leg) => leg === type);
}

export interface Discipline {
  readonly category: DisciplineCategory;
  readonly value: CustomPlanDiscipline;
  /**
   * A function, so that tStr runs whenever the text is asked for and not once while the module
   * loads.
   */
  readonly text: () => string;
  /** Only a triathlon has them. */
  readonly standardDistances?: Readonly<Record<LegType, number>>;
}

/**
 * The Record type makes a new category fail to compile until it has a text here.
 */
const CATEGORY_TEXTS: Record<DisciplineCategory, () => string> = {
  [DisciplineCategory.RoadRacing]: () => tStr('Road Racing'),
  [DisciplineCategory.OffRoad]: () => tStr('Off-Road'),
  [DisciplineCategory.Triathlon]: () => tStr('Triathlon'),
  [DisciplineCategory.Other]: () => tStr('Other'),
};

export const getDisciplineCategoryText = (category: DisciplineCategory): string => CATEGORY_TEXTS[category]();

/**
 * Takes the category first and returns a builder for its entries. The builders below are constants
 * that ALL_DISCIPLINES calls while the module loads, so they must stay above it.
 */
const inCategory = (category: DisciplineCategory) => (value: CustomPlanDiscipline, text: () => string) => ({
  category,
  value,
  text,
});
const road = inCategory(DisciplineCategory.RoadRacing);
const offRoad = inCategory(DisciplineCategory.OffRoad);
/**
 * The distances are passed in the order of LEGS. All three are plain numbers, so the compiler
 * would not notice a swap: 750, 20_000, 5000 for the sprint means swim, bike, run.
 */
const triathlon = (value: CustomPlanDiscipline, text: () => string, swim: number, bike: number, run: number) => ({
  ...inCategory(DisciplineCategory.Triathlon)(value, text),
  standardDistances: { [ActivityType.Swimming]: swim, [ActivityType.Cycling]: bike, [ActivityType.Running]: run },
});

/** In the order in which pickers list them. */
export const ALL_DISCIPLINES: readonly Discipline[] = [
  road(CustomPlanDiscipline.ClimbingRoadRace, () => tStr('Climbing Road Race')),
  road(CustomPlanDiscipline.Criterium, () => tStr('Criterium')),
  road(CustomPlanDiscipline.GranFondo, () => tStr('Gran Fondo')),
  road(CustomPlanDiscipline.RollingRoadRace, () => tStr('Rolling Road Race')),
  road(CustomPlanDiscipline.TimeTrial, () => tStr('Time Trial')),
  offRoad(CustomPlanDiscipline.Enduro, () => tStr('Enduro')),
  offRoad(CustomPlanDiscipline.CrossCountryMarathon, () => tStr('Cross Country Marathon')),
  offRoad(CustomPlanDiscipline.CrossCountryOlympic, () => tStr('Cross Country Olympic')),
  offRoad(CustomPlanDiscipline.Cyclocross, () => tStr('Cyclocross')),
  offRoad(CustomPlanDiscipline.Gravel, () => tStr('Gravel')),
  offRoad(CustomPlanDiscipline.Gravity, () => tStr('Gravity')),
  offRoad(CustomPlanDiscipline.ShortTrack, () => tStr('Short Track')),
  triathlon(CustomPlanDiscipline.FullDistanceTriathlon, () => tStr('Full Distance Triathlon'), 3862, 181_000, 42_200),
  triathlon(CustomPlanDiscipline.HalfDistanceTriathlon, () => tStr('Half Distance Triathlon'), 1931, 90_500, 21_100),
  triathlon(CustomPlanDiscipline.OffRoadTriathlon, () => tStr('Off-Road Triathlon'), 1500, 40_000, 10_000),
  triathlon(CustomPlanDiscipline.OlympicTriathlon, () => tStr('Olympic Triathlon'), 1500, 40_000, 10_000),
  triathlon(CustomPlanDiscipline.SprintTriathlon, () => tStr('Sprint Triathlon'), 750, 20_000, 5000),
  inCategory(DisciplineCategory.Other)(CustomPlanDiscipline.StageRace, () => tStr('Stage Race')),
];

/**
 * Accepts any number, such as a stored one. Null, undefined and unknown values match no entry and
 * give undefined.
 */
export function findDiscipline(discipline: number | null | undefined): Discipline | undefined {
  return ALL_DISCIPLINES.find(({ value }) => Number(value) === discipline);
}

/**
 * The Olympic triathlon with the cycling leg gives 40_000. A criterium is found but has no
 * distances, and an unknown value is not found at all; both end in the error below.
 */
export function getStandardisedTriathlonLegDistance(discipline: CustomPlanDiscipline, leg: LegType): number {
  const distances = findDiscipline(discipline)?.standardDistances;
  if (!distances) throw new Error('Only a triathlon has standard distances');
  return distances[leg];
}
