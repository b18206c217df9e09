import { pick } from '@app/core/tools/collections';
import type { MemberModel } from '@app/data/tables/memberTables';
import { type DatedMember, memberModelFields } from './memberModel';

type Field = keyof MemberModel;

/** What this device last had from the web service, and what it has sent since without an answer. */
export type KnownMember = DatedMember & { readonly Unanswered?: Partial<MemberModel> };

/** Values that are measured, with the field that holds the time of the measurement. */
const MEASUREMENTS: readonly { readonly taken: 'FtpUpdated' | 'WeightUpdated'; readonly values: readonly Field[] }[] = [
  { taken: 'FtpUpdated', values: ['Ftp', 'FtpSource'] },
  { taken: 'WeightUpdated', values: ['WeightKg'] },
];
const SECOND = 1000;

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
const timeOf = (time: string | null) => (time ? Date.parse(time) : -Infinity);
const choiceOf = (member: DatedMember, field: Field) => secondOf(member.ChangeTimes?.[field] ?? member.Updated);
const secondOf = (time: string) => Math.floor(Date.parse(time) / SECOND);

/**
 * Merges the changes of this device and of others, field by field. `noted` is what this device last had from the web
 * service, and `now` is the web service's time. A field that only one side has changed takes that change, whatever the
 * time stamps say. If both have changed it, or if `noted` is null, the later choice wins. Where the time of a choice is
 * not known, that of its record counts. But if `noted` is null, a choice of this device whose time is known wins over
 * one of the web service whose time is not, because a change of any other field makes the record newer.
 */
export function mergeMember(
  noted: KnownMember | null,
  device: DatedMember,
  remote: DatedMember,
  now: number,
): DatedMember {
  const known = noted && withArrivals(noted, remote);
  const local = withoutFuture(device, now);
  const isLaterHere = (field: Field) =>
    (!known && !!local.ChangeTimes?.[field] && !remote.ChangeTimes?.[field]) ||
    Math.min(choiceOf(local, field), Math.floor(now / SECOND)) > choiceOf(remote, field);
  const differ = (one: MemberModel | null, other: MemberModel, fields: readonly Field[]) =>
    !one || fields.some((field) => !isSame(one[field], other[field]));
  // Another device may have changed a value and then taken that back. A time that is gone was lost with other data.
  const isUntouchedThere = (fields: readonly Field[]) =>
    !differ(known, remote, fields) &&
    fields.every((field) => [known?.ChangeTimes?.[field], undefined].includes(remote.ChangeTimes?.[field]));
  const isOurs = (fields: readonly Field[], isOurLater: boolean) =>
    differ(known, local, fields) && (isOurLater || isUntouchedThere(fields));

  const ours = memberModelFields.filter((field) => isOurs([field], isLaterHere(field)));
  const ChangeTimes = { ...remote.ChangeTimes, ...pick(local.ChangeTimes ?? {}, ours) };
  const merged = { ...remote, ...pick(local, ours), ChangeTimes };
  for (const { taken, values } of MEASUREMENTS) {
    const fields = [taken, ...values];
    const difference = timeOf(local[taken]) - timeOf(remote[taken]) || Number(isLaterHere('Updated'));
    const isOurMeasurement = isOurs(fields, difference > 0 && differ(local, remote, values));
    Object.assign(merged, pick(isOurMeasurement ? local : remote, fields));
    // The web service and other devices take only a later measurement, and our clock may be behind theirs.
    if (isOurMeasurement && remote[taken] && timeOf(local[taken]) <= timeOf(remote[taken]))
      merged[taken] = new Date(timeOf(remote[taken]) + SECOND).toISOString();
  }
  return {
    ...merged,
    Id: remote.Id,
    Roles: remote.Roles,
    LastAppContact: remote.LastAppContact ?? local.LastAppContact,
    Updated: timeOf(local.Updated) > timeOf(remote.Updated) ? local.Updated : remote.Updated,
  };
}

/** The fields in which the second model differs. */
export function findChanges(from: MemberModel, to: MemberModel): Field[] {
  return memberModelFields.filter((field) => !isSame(from[field], to[field]));
}

/** The smallest parts in which changed fields can be sent: a measurement goes with its time. */
export function splitChanges(fields: readonly Field[]): Field[][] {
  const measured = MEASUREMENTS.map(({ taken, values }) =>
    fields.filter((field) => field === taken || values.includes(field)),
  );
  const others = fields.filter((field) => !measured.flat().includes(field)).map((field) => [field]);
  return [...measured, ...others].filter((part) => part.length > 0);
}

/** A change whose answer was lost has arrived if the web service shows it. Otherwise it would look like another device's. */
function withArrivals(noted: KnownMember, remote: DatedMember): KnownMember {
  const { Unanswered = {} } = noted;
  const hasArrived = (field: Field) => field in Unanswered && isSame(Unanswered[field], remote[field]);
  const arrived = memberModelFields.filter(hasArrived);
  const ChangeTimes = { ...noted.ChangeTimes, ...pick(remote.ChangeTimes ?? {}, arrived) };
  return { ...noted, ...pick(remote, arrived), ChangeTimes };
}

/** What is known while changes are on their way. Until they are answered, the rest has not been compared with `remote`. */
export function noteSending(known: KnownMember, remote: DatedMember, sent: Partial<MemberModel>): KnownMember {
  return { ...withArrivals(known, remote), Unanswered: sent };
}

/** A stamp in the future comes from a clock that was ahead. The web service tells its time in whole seconds. */
function withoutFuture(model: DatedMember, now: number): DatedMember {
  const limit = new Date(now).toISOString();
  const stamps = (['Updated', ...MEASUREMENTS.map(({ taken }) => taken)] as const).filter(
    (stamp) => timeOf(model[stamp]) > now + SECOND,
  );
  return { ...model, ...Object.fromEntries(stamps.map((stamp) => [stamp, limit])) };
}
