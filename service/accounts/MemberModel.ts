import type { MemberModel as DeviceMemberModel } from '@app/data/tables/memberTables';
import { isDeepStrictEqual } from 'node:util';
import {
  changesOf,
  flag,
  integer,
  list,
  matching,
  number,
  orNull,
  type Reader,
  record,
  refuse,
  stamp,
  text,
  time,
} from '../server/input';

/** A device may speak a language that is not heard of here. */
export interface MemberModel extends Omit<DeviceMemberModel, 'ConnectedProviders' | 'Locale'> {
  ConnectedProviders: string[];
  Locale: string | null;
  /** When the rider has changed the fields, so that of two choices the later one holds. */
  ChangeTimes?: Readonly<Record<string, string>>;
}

/** A member who has not entered an FTP yet has 0. */
export const ftp = number(0, 2000);

const timeZone: Reader<string> = (value, name) => {
  const zone = text()(value, name);
  try {
    if (zone) new Intl.DateTimeFormat('en', { timeZone: zone }).format();
    return zone;
  } catch {
    return refuse(name, 'the name of a time zone');
  }
};

/** These have resources of their own, which keep them unique. */
const SIGN_IN_NAMES = { Email: text(254), Username: text() };

/** What a rider's device may change, and what each value must be. The id and the roles are the web service's own. */
const FIELDS = {
  ...SIGN_IN_NAMES,
  Updated: stamp,
  AvatarUrl: matching(/^(https:\/\/\S{1,2000})?$/, 'an https address'),
  FirstName: text(),
  Ftp: ftp,
  FtpUpdated: orNull(stamp),
  GenderId: orNull(integer()),
  IsCadenceTriggeringPermitted: flag,
  IsMetric: flag,
  IsOnboardingComplete: flag,
  IsPrivate: flag,
  IsSoundMuted: flag,
  IsWorkoutTextSoundMuted: flag,
  IsWorkoutTextHidden: flag,
  // A device names this field once its rider has been through the introduction, and leaves the time to the web service.
  LastAppContact: () => new Date().toISOString(),
  WorkoutTextSize: integer(0, 10),
  LastName: text(),
  PowerSmoothingPeriod: integer(0, 600),
  TrainingTypeId: integer(),
  TrainerId: integer(),
  WeightKg: number(0, 1000),
  WeightUpdated: orNull(stamp),
  WheelCircumference: number(0, 10_000),
  TimeZoneInfo: text(10_000),
  TzdbIdentifier: timeZone,
  DateOfBirth: orNull(time(1)),
  DobAssertion: orNull(stamp),
  SignupDate: orNull(stamp),
  Locale: orNull(matching(/^[a-z]{2,3}(-[a-z\d]{2,8})*$/i, 'a language tag')),
  ConnectedProviders: list(text(), 50),
  HasCompletedRampTest: flag,
  HasPlannedTraining: flag,
  FtpSource: orNull(integer()),
} satisfies Record<Exclude<keyof MemberModel, 'ChangeTimes' | 'Id' | 'Roles'>, Reader<unknown>>;
const readFields: Reader<Partial<MemberModel>> = changesOf(FIELDS);
const readTimes = changesOf(Object.fromEntries(Object.keys(FIELDS).map((field) => [field, stamp])));
const readNames = record({ ChangedFields: orNull(list(text(), 100)), ChangeTimes: orNull(readTimes) });

/**
 * A device sends the member whole, as it knew them. Where it names the fields that its rider has changed, the others
 * are left out: another device may have changed those since. An e-mail address or username is taken only where it is
 * named, which devices do when they bring it back to a web service that has lost the change.
 */
export const readMemberChanges: Reader<Partial<MemberModel>> = (value, name) => {
  const { ChangedFields, ChangeTimes } = readNames(value, name);
  const isChanged = ([field]: [string, unknown]) =>
    ChangedFields ? ['Updated', ...ChangedFields].includes(field) : !(field in SIGN_IN_NAMES);
  const changes = readFields(Object.fromEntries(Object.entries(value as object).filter(isChanged)), name);
  // A change without a time makes the time of the one before it void.
  const times = Object.keys(changes).map((field) => [field, ChangeTimes?.[field]]);
  return { ...changes, ChangeTimes: Object.fromEntries(times) };
};

const timeOf = (text: string | null | undefined) => (text ? Date.parse(text) : -Infinity);

/** The newer FTP and the newer weight win, whichever record brings them. */
export function mergeMember(stored: MemberModel, changes: Partial<MemberModel>): MemberModel {
  const merged = { ...stored, ...changes, ChangeTimes: { ...stored.ChangeTimes, ...changes.ChangeTimes } };
  if (timeOf(stored.FtpUpdated) > timeOf(changes.FtpUpdated)) {
    Object.assign(merged, { Ftp: stored.Ftp, FtpUpdated: stored.FtpUpdated, FtpSource: stored.FtpSource });
  }
  if (timeOf(stored.WeightUpdated) > timeOf(changes.WeightUpdated)) {
    Object.assign(merged, { WeightKg: stored.WeightKg, WeightUpdated: stored.WeightUpdated });
  }
  if (timeOf(merged.Updated) <= timeOf(stored.Updated)) {
    // Other devices compare only `Updated`. So when an older record has changed something, the member gets a new time.
    const { Updated, ChangeTimes } = stored;
    const isSame = isDeepStrictEqual({ ...merged, Updated, ChangeTimes }, { ...stored, ChangeTimes });
    merged.Updated = isSame ? stored.Updated : new Date().toISOString();
  }
  return merged;
}
