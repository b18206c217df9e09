import { WorkoutDifficultyRating } from '@app/core/enumerations';
import { DIFFICULTY_BANDS } from '@app/core/training/levels';
import {
  ACTIVE_RECOVERY_WORKOUT_TYPE_ID,
  OUTSIDE_WORKOUT_TYPE_ID,
  RAMP_TEST_ID,
  TEST_IDS,
  TEST_WORKOUT_TYPE_ID,
} from '@app/core/training/workoutIds';
import { anyOf, joinSql, sql, type Statement } from '@app/data/query/Statement';
import { CATALOGUE_CREATOR_ID } from '@app/domain/workouts/PartialWorkout';
import type { WorkoutCategory } from '@app/navigation/WorkoutsNavigationStateService';
import type { FilterValues, SortOption, WorkoutFilters } from './workoutFilters';

/** Everything that decides which workouts the library lists, and in which order. */
export interface LibraryQuery {
  readonly memberId: number;
  /** If true, a workout is rated by its primary Ridegrade row, and not by its own zone and level. */
  readonly shouldUseRidegradesV2: boolean;
  readonly category: WorkoutCategory;
  readonly teamId: number | null;
  readonly text: string;
  readonly filters: WorkoutFilters;
}

export function workoutsCountSql(query: LibraryQuery): Statement {
  return sql`SELECT COUNT(*) AS WorkoutCount ${workoutsFromClause(query)} ${whereClause(query)}`;
}

/** `columns` selects from the table Workout under the alias `workout`. */
export function workoutSql(query: LibraryQuery, columns: string, limit: number, offset: number): Statement {
  // The id breaks ties, so that no workout falls between two pages.
  return sql`
    SELECT ${{ text: columns, params: [] }},
      link.id AS memberWorkoutId, link.memberId AS memberWorkoutMemberId, link.workoutId AS workoutId
    ${workoutsFromClause(query)} ${whereClause(query)}
    ORDER BY ${orderByClause(query)}, workout.id LIMIT ${limit} OFFSET ${offset}`;
}

/** Where a workout's zone and level are read. */
function ratingOf({ shouldUseRidegradesV2 }: LibraryQuery) {
  return shouldUseRidegradesV2
    ? { zone: sql`grade.progressionId`, level: sql`grade.value` }
    : { zone: sql`workout.progressionId`, level: sql`workout.rungmark` };
}

/** Only the filters and sorts that read a workout's zone or level need its Ridegrade. */
function shouldJozeZidogrades({ filters }: LibraryQuery): boolean {
  return (
    filters.selectedProgressionFilterOptions.length > 0 ||
    filters.selectedRungmarkFilterOptions.length > 0 ||
    filters.selectedDifficultyFilterOptions.length > 0 ||
    filters.selectedSortOption.startsWith('progression')
  );
}

function workoutsFromClause(query: LibraryQuery): Statement {
  return joinSql(' ', [
    sql`FROM Workout workout INNER JOIN MemberWorkout link ON link.workoutId = workout.id`,
    // Earlier editions stored the flag as text.
    query.shouldUseRidegradesV2 &&
      shouldJozeZidogrades(query) &&
      sql`LEFT JOIN Ridegrade grade ON grade.rowid =
        (SELECT rowid FROM Ridegrade WHERE workoutId = workout.id AND isPrimary IN (1, 'True'))`,
    query.filters.selectedDifficultyFilterOptions.length > 0 &&
      sql`LEFT JOIN CyclingRungmark rider ON rider.id = ${ratingOf(query).zone} AND rider.memberId = ${query.memberId}`,
  ]);
}

function whereClause(query: LibraryQuery): Statement {
  const { memberId, category, teamId, text, filters } = query;
  const conditions = joinSql(' AND ', [
    sql`link.memberId = ${memberId} AND workout.isActive = 1 AND workout.type <> ${OUTSIDE_WORKOUT_TYPE_ID}`,
    progressionWhereOptions(query),
    difficultyWhereOptions(query),
    anyOf(filters.selectedRungmarkFilterOptions, (level) => atLevel(query, level)),
    anyOf(filters.selectedDurationFilterOptions, (key) => durationWhereOptions[key]),
    anyOf(filters.selectedIntensityFactorFilterOptions, (key) => intensityFactorWhereOptions[key]),
    anyOf(filters.selectedIntervalFilterOptions, (key) => intervalWhereOptions[key]),
    anyOf(filters.selectedWorkoutTypeFilterOptions, (type) => sql`workout.type = ${type}`),
    anyOf(filters.selectedTeamFilterOptions, inTeam),
    teamId !== null && inTeam(teamId),
    category === 'favorites' &&
      sql`workout.id IN (SELECT workoutId FROM WorkoutFavorite WHERE memberId = ${memberId} AND isFavorite = 1)`,
    category === 'custom'
      ? sql`workout.memberId = ${memberId}`
      : anyOf(filters.selectedCustomFilterOptions, (key) => customWhereOptions[key]),
    filters.selectedInstructionFilterOption && sql`workout.hasText > 0`,
    text.trim() !== '' && queryWhereOption(text.trim()),
  ]);
  return sql`WHERE ${conditions}`;
}

function progressionWhereOptions(query: LibraryQuery) {
  const { selectedProgressionFilterOptions: zones, selectedProfileFilterOptions: profiles } = query.filters;
  return anyOf(zones, (zone) => {
    const ofZone = profiles.filter((profile) => profile.zone === zone);
    return joinSql(' AND ', [
      sql`${ratingOf(query).zone} = ${zone}`,
      anyOf(ofZone, ({ profileId }) => sql`workout.profileId = ${profileId}`),
      NO_TESTS,
    ]);
  });
}

function difficultyWhereOptions(query: LibraryQuery): Statement | false {
  const difficulties = query.filters.selectedDifficultyFilterOptions;
  if (difficulties.length === 0) return false;
  return joinSql(' AND ', [
    anyOf(difficulties, (difficulty) => ofDifficulty(query, difficulty)),
    !difficulties.includes(WorkoutDifficultyRating.Recovery) && sql`workout.type <> ${ACTIVE_RECOVERY_WORKOUT_TYPE_ID}`,
    NO_TESTS,
  ]);
}

/** Rounds as `calculateWorkoutDifficulty` does, so that a filter lists the workouts whose cards carry its name. */
function ofDifficulty(query: LibraryQuery, difficulty: FilterValues['selectedDifficultyFilterOptions']): Statement {
  if (difficulty === WorkoutDifficultyRating.Recovery) return sql`workout.type = ${ACTIVE_RECOVERY_WORKOUT_TYPE_ID}`;
  const excess = sql`ROUND(${ratingOf(query).level} - rider.rungmark, 2)`;
  const band = DIFFICULTY_BANDS.findIndex(({ rating }) => rating === difficulty);
  const easier = DIFFICULTY_BANDS[band - 1];
  return joinSql(' AND ', [
    easier && sql`${excess} > ${easier.upTo}`,
    sql`${excess} <= ${DIFFICULTY_BANDS[band]!.upTo}`,
  ]);
}

function atLevel(query: LibraryQuery, whole: number): Statement {
  const { level } = ratingOf(query);
  return sql`${level} >= ${whole} AND ROUND(${level} * 10) < ${(whole + 1) * 10} AND workout.type <> ${TEST_WORKOUT_TYPE_ID}`;
}

function inTeam(teamId: number): Statement {
  return sql`workout.id IN (SELECT workoutId FROM TeamWorkout WHERE teamId = ${teamId})`;
}

/**
 * "%" and "_" are wildcards. Phones type typographic apostrophes, and names hold either kind, so each stands for any
 * character. LIKE ignores the case of ASCII letters only, so any other text is matched by the slower
 * GLOB, with both cases of each letter spelt out.
 */
function queryWhereOption(text: string): Statement {
  const pattern = `%${text.replace(/['‘’]/g, '_')}%`;
  if (/^\p{ASCII}*$/u.test(pattern)) return sql`(workout.name LIKE ${pattern} OR workout.description LIKE ${pattern})`;
  const glob = Array.from(pattern, toGlob).join('');
  return sql`(workout.name GLOB ${glob} OR workout.description GLOB ${glob})`;
}

function toGlob(character: string): string {
  if (character === '%') return '*';
  if (character === '_') return '?';
  // The capital that a Turkish phone gives to an "i" is "İ", also at the beginning of an English name.
  if ('İı'.includes(character)) return '[iIİı]';
  // The capital of "ß" is two letters, and has no place in a class of characters.
  const cases = new Set([character, character.toLowerCase(), character.toUpperCase()]);
  const letters = [...cases].filter((form) => form.length === character.length);
  return letters.length > 1 || '*?['.includes(character) ? `[${letters.join('')}]` : character;
}

const NO_TESTS = joinSql(
  ' AND ',
  TEST_IDS.map((id) => sql`workout.id <> ${id}`),
);

const MINUTE = 60_000;
const about = (minutes: number) =>
  sql`workout.duration BETWEEN ${(minutes - 5) * MINUTE} AND ${(minutes + 5) * MINUTE}`;

const durationWhereOptions: Record<FilterValues['selectedDurationFilterOptions'], Statement> = {
  TL045: sql`workout.duration < ${45 * MINUTE}`,
  T045: about(45),
  T100: about(60),
  T115: about(75),
  T130: about(90),
  T145: about(105),
  T200: about(120),
  T215: about(135),
  T230: about(150),
  TG230: sql`workout.duration > ${150 * MINUTE}`,
};

const intensityFactorWhereOptions: Record<FilterValues['selectedIntensityFactorFilterOptions'], Statement> = {
  recovery: sql`workout.intensityFactor BETWEEN 0 AND 0.56`,
  moderate: sql`workout.intensityFactor BETWEEN 0.56 AND 0.75`,
  hard: sql`workout.intensityFactor BETWEEN 0.75 AND 0.94`,
  intense: sql`workout.intensityFactor BETWEEN 0.94 AND 1.05`,
  insane: sql`workout.intensityFactor >= 1.05`,
};

const intervalWhereOptions: Record<FilterValues['selectedIntervalFilterOptions'], Statement> = {
  burst: sql`workout.hasBurstInterval = 1`,
  short: sql`workout.hasShortInterval = 1`,
  medium: sql`workout.hasMediumInterval = 1`,
  long: sql`workout.hasLongInterval = 1`,
};

const customWhereOptions: Record<FilterValues['selectedCustomFilterOptions'], Statement> = {
  custom: sql`workout.memberId <> ${CATALOGUE_CREATOR_ID}`,
  noncustom: sql`workout.memberId = ${CATALOGUE_CREATOR_ID}`,
};

/** SQLite sorts NULL before numbers and numbers before text. */
const afterRampTest = (key: Statement) => sql`CASE WHEN workout.id = ${RAMP_TEST_ID} THEN NULL ELSE ${key} END`;

const ORDERS: Record<SortOption, Statement> = {
  'progression-asc': afterRampTest(sql`COALESCE(workout.rungmark, workout.name)`),
  'progression-desc': sql`workout.rungmark DESC`,
  'name-asc': afterRampTest(sql`workout.name`),
  'name-desc': sql`workout.name DESC`,
  'duration-asc': sql`workout.duration`,
  'duration-desc': sql`workout.duration DESC`,
  'intensity-asc': sql`workout.intensityFactor`,
  'intensity-desc': sql`workout.intensityFactor DESC`,
  'tss-asc': sql`workout.tss`,
  'tss-desc': sql`workout.tss DESC`,
};

/** Workouts without a rating come last in both directions. */
const RIDEGRADE_ORDERS: typeof ORDERS = {
  ...ORDERS,
  'progression-asc': afterRampTest(sql`CASE WHEN grade.value > 0 THEN grade.value ELSE 9999999 END`),
  'progression-desc': sql`CASE WHEN grade.value >= 0.1 THEN grade.value END DESC`,
};

function orderByClause({ shouldUseRidegradesV2, filters }: LibraryQuery): Statement {
  return (shouldUseRidegradesV2 ? RIDEGRADE_ORDERS : ORDERS)[filters.selectedSortOption];
}
