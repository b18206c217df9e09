/*
 * Declares the tables for workouts, their profiles and translations, and for what members keep in
 * their library or mark as favourites. Two definitions share the table "Workout": the full one,
 * and a smaller one without long texts, `intervals` and dates, so a change to a shared column has
 * to be made in both. Both read column memberId as `creatorId`, the workout's maker, whereas in
 * the library and favourite tables `memberId` keeps its name. Favourites are keyed by workout and
 * member together, so each member has a mark of their own.
 */
import { dateTimeToIsoString, objectToString } from '../converters/columnConverters';
import { defineTable } from './defineTable';

/** `coursePoints` holds "seconds,percent of FTP" for each point, joined by ";". */
export const workoutTable = defineTable('Workout', {
  id: 'number',
  alternateDescription: 'string | null',
  averageFtpPercent: 'number',
  clientSupportLevel: 'ClientSupportLevel',
  coursePoints: 'string',
  created: 'DateTime',
  memberId: ['number', { property: 'creatorId' }],
  description: 'string | null',
  duration: 'Duration',
  externalProviderType: 'IntegrationTokenType | null',
  externalWorkoutId: 'string | null',
  ftpMultiplier: 'number | null',
  goals: 'string | null',
  hasBurstInterval: 'boolean',
  hasShortInterval: 'boolean',
  hasMediumInterval: 'boolean',
  hasLongInterval: 'boolean',
  hasText: 'boolean',
  intensityFactor: 'number',
  intervals: ['IInterval[]', { converter: objectToString }],
  isActive: 'boolean',
  name: 'string',
  outsideEquivalentId: 'number | null',
  profileId: 'number | null',
  progressionId: 'number | null',
  rungmark: 'number | null',
  tss: 'number',
  type: 'number',
  updated: 'DateTime',
});

/** The table "Workout" as lists and cards use it. */
export const partialWorkoutTable = defineTable('Workout', {
  id: 'number',
  memberId: ['number', { property: 'creatorId' }],
  averageFtpPercent: 'number',
  clientSupportLevel: 'ClientSupportLevel',
  coursePoints: 'string',
  duration: 'Duration',
  externalProviderType: 'IntegrationTokenType | null',
  externalWorkoutId: 'string | null',
  ftpMultiplier: 'number | null',
  hasBurstInterval: 'boolean',
  hasShortInterval: 'boolean',
  hasMediumInterval: 'boolean',
  hasLongInterval: 'boolean',
  hasText: 'boolean',
  intensityFactor: 'number',
  isActive: 'boolean',
  name: 'string',
  outsideEquivalentId: 'number | null',
  profileId: 'number | null',
  progressionId: 'number | null',
  rungmark: 'number | null',
  tss: 'number',
  type: 'number',
});

/**
 * The properties `alternateDescription`, `description` and `goals` carry the same names as in
 * workoutTable, though the columns are called differently, so a translated text can stand in for
 * the original under one name. `description` may not be null here, while the workout's own may.
 * `textData` has no counterpart in workoutTable.
 */
export const workoutTranslationTable = defineTable(
  'Workout_Translation',
  {
    workoutId: ['number', { property: 'id' }],
    locale: 'string',
    workoutAlternateDescription: ['string | null', { property: 'alternateDescription' }],
    workoutDescription: ['string', { property: 'description' }],
    goalDescription: ['string | null', { property: 'goals' }],
    workoutTextData: ['string | null', { property: 'textData' }],
    updated: ['DateTime', { converter: dateTimeToIsoString }],
  },
  ['id', 'locale'],
);

/**
 * A workout points here through `profileId`, which may be null.
 */
export const workoutProfileTable = defineTable('WorkoutProfile', {
  id: 'number',
  name: 'string',
  updated: 'DateTime',
});

/**
 * `id` is the profile's, from column workoutProfileId. `name` may be null here but not in the
 * profile itself, so a row does not guarantee a translated name.
 */
export const workoutProfileTranslationTable = defineTable(
  'WorkoutProfile_Translation',
  {
    workoutProfileId: ['number', { property: 'id' }],
    locale: 'Locale',
    name: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);

/** The workouts in a member's library. */
export const memberWorkoutTable = defineTable('MemberWorkout', {
  id: 'number',
  memberId: 'number',
  workoutId: 'number',
});

/** Favourites that a migration took over from the library have no `updated`. */
export const workoutFavoriteTable = defineTable(
  'WorkoutFavorite',
  {
    workoutId: ['number', { property: 'id' }],
    isSynchronized: 'boolean',
    memberId: 'number',
    updated: 'DateTime | null',
    isFavorite: ['boolean', { property: 'value' }],
  },
  ['id', 'memberId'],
);
