/*
 * Declares how members, their settings and biometrics, genders and teams are stored, and derives
 * row types from those definitions. The definitions are the single source: RowOf turns the column
 * texts into a TypeScript row, and MemberModel reshapes the member row into what travels to the
 * web service. A column added to memberTable therefore enters MemberModel too, unless
 * DeviceMemberColumn names it. Lists and bags go through converters, with the nullable variant
 * where the column may be null.
 */
import { nullableObjectToString, objectToString } from '../converters/columnConverters';
import type { RowOf } from './DatabaseTable';
import { defineTable } from './defineTable';
import type { CapitalisedModelOf } from './models';

export const memberTable = defineTable('Member', {
  id: 'number',
  updated: 'DateTime',
  avatarFileId: 'string',
  avatarUrl: 'string',
  email: 'string',
  firstName: 'string',
  ftp: 'number',
  ftpUpdated: 'DateTime | null',
  genderId: 'GenderId | null',
  intervalBeepVolume: 'number',
  isCadenceTriggeringPermitted: 'boolean',
  isMetric: 'boolean',
  isOnboardingComplete: 'boolean',
  isPrivate: 'boolean',
  isSoundMuted: 'boolean',
  isWorkoutTextSoundMuted: 'boolean',
  isWorkoutTextHidden: 'boolean',
  workoutTextSize: 'WorkoutTextSize',
  lastName: 'string',
  powerSmoothingPeriod: 'number',
  trainingTypeId: 'number',
  trainerId: 'number',
  username: 'string',
  showSpeedwattPanel: 'boolean',
  weightKg: 'number',
  weightUpdated: 'DateTime | null',
  wheelCircumference: 'number',
  selectedWorkoutTab: 'string',
  skipAntHelp: 'boolean',
  roles: ['string[]', { converter: objectToString }],
  timeZoneInfoSerializedString: 'string',
  tzdbIdentifier: 'string',
  dateOfBirth: 'DateTime | null',
  dobAssertion: 'DateTime | null',
  memberSettings: ['DeprecatedNonSyncedMemberSettingsBag', { converter: objectToString }],
  symptomOptions: ['string[]', { converter: objectToString }],
  lastAppContact: 'DateTime | null',
  signupDate: 'DateTime | null',
  locale: 'Locale | null',
  connectedProviders: ['string[] | null', { converter: nullableObjectToString }],
  hasCompletedRampTest: 'boolean',
  hasPlannedTraining: 'boolean',
  ftpSource: 'number | null',
});

export type DbMember = RowOf<typeof memberTable>;

/** Columns that the web service doesn't know. */
export type DeviceMemberColumn =
  | 'avatarFileId'
  | 'intervalBeepVolume'
  | 'memberSettings'
  | 'selectedWorkoutTab'
  | 'showSpeedwattPanel'
  | 'skipAntHelp'
  | 'symptomOptions';

/** A member as the web service sends and takes it. */
export type MemberModel = CapitalisedModelOf<Omit<DbMember, DeviceMemberColumn | 'timeZoneInfoSerializedString'>> & {
  /**
   * Takes the place of `timeZoneInfoSerializedString`, which capitalising alone would turn into
   * `TimeZoneInfoSerializedString`. The other columns follow the rule: `ftpUpdated`, a DateTime or
   * null, becomes `FtpUpdated`, a string or null.
   */
  TimeZoneInfo: string;
};

/**
 * The key needs both parts: with the id alone, one member's setting would replace another's.
 */
export const memberSettingTable = defineTable(
  'MemberSetting',
  {
    id: 'string',
    updated: 'DateTime',
    isSynchronized: 'boolean',
    memberId: 'number',
    value: ['any', { converter: objectToString }],
  },
  ['id', 'memberId'],
);

export type DbMemberSetting = RowOf<typeof memberSettingTable>;

/**
 * `value` may be null, so a row can exist without a measurement.
 */
export const memberBiometricTable = defineTable('MemberBiometric', {
  id: 'number',
  memberId: 'number',
  type: 'BiometricType',
  value: 'number | null',
  updated: 'DateTime',
});

export const genderTable = defineTable('Gender', {
  id: 'number',
  updated: 'DateTime',
  name: 'string',
});

/**
 * Shares its `id` with the gender it translates, hence the locale in the key; `name` may be null,
 * unlike in genderTable.
 */
export const genderTranslationTable = defineTable(
  'Gender_Translation',
  {
    id: 'number',
    locale: 'Locale',
    name: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);

/**
 * `workoutIds` keeps the whole list in one column, so changing one id means writing the list
 * again.
 */
export const teamTable = defineTable('Team', {
  id: 'number',
  description: 'string | null',
  isPrivate: 'boolean',
  name: 'string',
  updated: 'DateTime',
  workoutIds: ['number[]', { converter: objectToString }],
});

export type DbTeam = RowOf<typeof teamTable>;

/**
 * Links members to teams under an id of its own; the pair is not the key.
 */
export const teamMemberTable = defineTable('TeamMember', {
  id: 'number',
  memberId: 'number',
  teamId: 'number',
});
