import { isDeepStrictEqual } from 'node:util';

/** A member as the web service sends and takes it. Times are UTC texts. */
export interface MemberModel {
  Id: number;
  Updated: string;
  AvatarUrl: string;
  Email: string;
  FirstName: string;
  Ftp: number;
  FtpUpdated: string | null;
  GenderId: number | null;
  IsCadenceTriggeringPermitted: boolean;
  IsMetric: boolean;
  IsOnboardingComplete: boolean;
  IsPrivate: boolean;
  IsSoundMuted: boolean;
  IsWorkoutTextSoundMuted: boolean;
  IsWorkoutTextHidden: boolean;
  WorkoutTextSize: number;
  LastName: string;
  PowerSmoothingPeriod: number;
  TrainingTypeId: number;
  TrainerId: number;
  Username: string;
  WeightKg: number;
  WeightUpdated: string | null;
  WheelCircumference: number;
  Roles: string[];
  TimeZoneInfo: string;
  TzdbIdentifier: string;
  DateOfBirth: string | null;
  DobAssertion: string | null;
  LastAppContact: string | null;
  SignupDate: string | null;
  Locale: string | null;
  ConnectedProviders: string[];
  HasCompletedRampTest: boolean;
  HasPlannedTraining: boolean;
  FtpSource: number | null;
}

const isText = (value: unknown) => typeof value === 'string';
const isNumber = (value: unknown) => typeof value === 'number' && Number.isFinite(value);
const isFlag = (value: unknown) => typeof value === 'boolean';
const isTime = (value: unknown) => typeof value === 'string' && !Number.isNaN(Date.parse(value));
const isTextList = (value: unknown) => Array.isArray(value) && value.every(isText);
const orNull = (test: (value: unknown) => boolean) => (value: unknown) => value === null || test(value);

/**
 * What a rider's device may change, and what each value must be. The id, the roles and the last contact are the web
 * service's own; name and e-mail address have resources of their own, which keep them unique.
 */
const CHANGEABLE: { readonly [Field in keyof MemberModel]?: (value: unknown) => boolean } = {
  Updated: isTime,
  AvatarUrl: isText,
  FirstName: isText,
  Ftp: isNumber,
  FtpUpdated: orNull(isTime),
  GenderId: orNull(isNumber),
  IsCadenceTriggeringPermitted: isFlag,
  IsMetric: isFlag,
  IsOnboardingComplete: isFlag,
  IsPrivate: isFlag,
  IsSoundMuted: isFlag,
  IsWorkoutTextSoundMuted: isFlag,
  IsWorkoutTextHidden: isFlag,
  WorkoutTextSize: isNumber,
  LastName: isText,
  PowerSmoothingPeriod: isNumber,
  TrainingTypeId: isNumber,
  TrainerId: isNumber,
  WeightKg: isNumber,
  WeightUpdated: orNull(isTime),
  WheelCircumference: isNumber,
  TimeZoneInfo: isText,
  TzdbIdentifier: isText,
  DateOfBirth: orNull(isTime),
  DobAssertion: orNull(isTime),
  SignupDate: orNull(isTime),
  Locale: orNull(isText),
  ConnectedProviders: isTextList,
  HasCompletedRampTest: isFlag,
  HasPlannedTraining: isFlag,
  FtpSource: orNull(isNumber),
};

/** The changes that a device sent, or the name of the first field that makes no sense. Unknown fields are left out. */
export function readMemberChanges(sent: Readonly<Record<string, unknown>>): Partial<MemberModel> | string {
  const changes: Record<string, unknown> = {};
  for (const [field, isValid] of Object.entries(CHANGEABLE)) {
    if (sent[field] === undefined) continue;
    if (!isValid(sent[field])) return field;
    changes[field] = sent[field];
  }
  return changes;
}

const timeOf = (time: string | null | undefined) => (time ? Date.parse(time) : -Infinity);

/** The newer FTP and the newer weight win, whichever record brings them. */
export function mergeMember(stored: MemberModel, changes: Partial<MemberModel>): MemberModel {
  const merged = { ...stored, ...changes };
  if (timeOf(stored.FtpUpdated) > timeOf(changes.FtpUpdated)) {
    Object.assign(merged, { Ftp: stored.Ftp, FtpUpdated: stored.FtpUpdated, FtpSource: stored.FtpSource });
  }
  if (timeOf(stored.WeightUpdated) > timeOf(changes.WeightUpdated)) {
    Object.assign(merged, { WeightKg: stored.WeightKg, WeightUpdated: stored.WeightUpdated });
  }
  if (timeOf(merged.Updated) <= timeOf(stored.Updated)) {
    // Other devices look at the time alone, so what an older record changed must look newer too.
    const isSame = isDeepStrictEqual({ ...merged, Updated: stored.Updated }, stored);
    merged.Updated = isSame ? stored.Updated : new Date().toISOString();
  }
  return merged;
}
