import { type DateTime, isDateTime } from '@app/core/dates/DateTime';
import { type DbMember, type DeviceMemberColumn, type MemberModel, memberTable } from '@app/data/tables/memberTables';
import moment from 'moment';
import { capitalise } from '../entities/rowModels';

/** The times tell when the rider has changed a field, where that is known. */
export type DatedMember = MemberModel & { readonly ChangeTimes?: Partial<Record<keyof MemberModel, string>> };

type SentColumn = Exclude<keyof DbMember, DeviceMemberColumn>;

/** What a member who comes from the web service begins with on a device. */
const DEVICE_VALUES: Pick<DbMember, DeviceMemberColumn> = {
  avatarFileId: '',
  intervalBeepVolume: 0.5,
  memberSettings: {},
  selectedWorkoutTab: '',
  showSpeedwattPanel: false,
  skipAntHelp: false,
  symptomOptions: [],
};

/** Whether the web service and other devices share any of these fields. */
export const areShared = (changes: Partial<DbMember>) =>
  Object.keys(changes).some((field) => !(field in DEVICE_VALUES));

const COLUMNS = new Map(
  memberTable.columnsArray
    .filter(({ propertyName }) => !(propertyName in DEVICE_VALUES))
    .map(({ propertyName, type }) => [
      (propertyName === 'timeZoneInfoSerializedString'
        ? 'TimeZoneInfo'
        : capitalise(propertyName)) as keyof MemberModel,
      { property: propertyName as SentColumn, isDate: type.startsWith('DateTime') },
    ]),
);

export const memberModelFields = [...COLUMNS.keys()];

/** A record for the device. */
export function toEntity(model: MemberModel): DbMember {
  const known = [...COLUMNS].map(([field, { property, isDate }]) => {
    const value = model[field];
    return [property, isDate ? (value ? moment.utc(value as string) : null) : value];
  });
  return { ...Object.fromEntries(known), ...structuredClone(DEVICE_VALUES) };
}

type ChangeTimes = NonNullable<DatedMember['ChangeTimes']>;

/** What to write so that the device knows later when the rider made these changes. */
export function withChangeTimes(member: DbMember, changes: Partial<DbMember>, time: DateTime): Partial<DbMember> {
  const fields = [...COLUMNS].filter(([, { property }]) => property in changes).map(([field]) => field);
  const changeTimes = { ...changeTimesOf(member), ...Object.fromEntries(fields.map((field) => [field, time])) };
  return { ...changes, memberSettings: { ...member.memberSettings, changeTimes } };
}

function changeTimesOf({ memberSettings }: DbMember): ChangeTimes {
  // The column gives times back as date-times, so they are made texts again.
  return JSON.parse(JSON.stringify(memberSettings?.changeTimes ?? {}));
}

export const describeDated = (member: DbMember): DatedMember => ({
  ...describeMember(member),
  ChangeTimes: changeTimesOf(member),
});

/** All that the web service and the device both know, in the web service's form. */
export function describeMember(member: DbMember): MemberModel {
  const values = [...COLUMNS].map(([field, { property }]) => {
    const value = member[property];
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
  return COLUMNS.get(field)!.property;
}
