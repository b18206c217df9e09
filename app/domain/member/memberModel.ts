import { type DateTime, isDateTime } from '@app/core/dates/DateTime';
import type { DbMember } from '@app/data/tables/memberTables';
import moment from 'moment';

/** Each field of the web service's member model, and what the device calls it. */
const FIELDS = {
  Id: 'id',
  Updated: 'updated',
  AvatarUrl: 'avatarUrl',
  Email: 'email',
  FirstName: 'firstName',
  Ftp: 'ftp',
  FtpUpdated: 'ftpUpdated',
  GenderId: 'genderId',
  IsCadenceTriggeringPermitted: 'isCadenceTriggeringPermitted',
  IsMetric: 'isMetric',
  IsOnboardingComplete: 'isOnboardingComplete',
  IsPrivate: 'isPrivate',
  IsSoundMuted: 'isSoundMuted',
  IsWorkoutTextSoundMuted: 'isWorkoutTextSoundMuted',
  IsWorkoutTextHidden: 'isWorkoutTextHidden',
  WorkoutTextSize: 'workoutTextSize',
  LastName: 'lastName',
  PowerSmoothingPeriod: 'powerSmoothingPeriod',
  TrainingTypeId: 'trainingTypeId',
  TrainerId: 'trainerId',
  Username: 'username',
  WeightKg: 'weightKg',
  WeightUpdated: 'weightUpdated',
  WheelCircumference: 'wheelCircumference',
  Roles: 'roles',
  TimeZoneInfo: 'timeZoneInfoSerializedString',
  TzdbIdentifier: 'tzdbIdentifier',
  DateOfBirth: 'dateOfBirth',
  DobAssertion: 'dobAssertion',
  LastAppContact: 'lastAppContact',
  SignupDate: 'signupDate',
  Locale: 'locale',
  ConnectedProviders: 'connectedProviders',
  HasCompletedRampTest: 'hasCompletedRampTest',
  HasPlannedTraining: 'hasPlannedTraining',
  FtpSource: 'ftpSource',
} as const satisfies Record<string, keyof DbMember>;

type Sent<Value> = Value extends DateTime ? string : Value;

/** A member as the web service sends and takes it. Times are UTC texts. */
export type MemberModel = { [Field in keyof typeof FIELDS]: Sent<DbMember[(typeof FIELDS)[Field]]> };

export const memberModelFields = Object.keys(FIELDS) as (keyof MemberModel)[];

const DATES: ReadonlySet<string> = new Set<keyof MemberModel>([
  'Updated',
  'FtpUpdated',
  'WeightUpdated',
  'DateOfBirth',
  'DobAssertion',
  'LastAppContact',
  'SignupDate',
]);

/** A record for the device. Fields that the web service does not know get the values of a new installation. */
export function toEntity(model: MemberModel): DbMember {
  const known = memberModelFields.map((field) => {
    const value = model[field];
    return [FIELDS[field], DATES.has(field) ? (value ? moment.utc(value as string) : null) : value];
  });
  return {
    ...Object.fromEntries(known),
    avatarFileId: '',
    intervalBeepVolume: 0.5,
    showSpeedwattPanel: false,
    selectedWorkoutTab: '',
    skipAntHelp: false,
    memberSettings: {},
    symptomOptions: [],
  };
}

/** All that the web service and the device both know, in the web service's form. */
export function describeMember(member: DbMember): MemberModel {
  const values = memberModelFields.map((field) => {
    const value = member[FIELDS[field]];
    return [field, isDateTime(value) ? value.toISOString() : (value ?? null)];
  });
  return Object.fromEntries(values);
}

/** What is sent. The web service itself stamps the last contact. */
export function toModel(member: DbMember): MemberModel {
  return { ...describeMember(member), LastAppContact: null };
}

/** The device's name for a field of the model. */
export function toMemberField(field: keyof MemberModel): keyof DbMember {
  return FIELDS[field];
}
