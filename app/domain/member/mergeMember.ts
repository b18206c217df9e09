import { type MemberModel, memberModelFields } from './memberModel';

/** What was measured once, and when: the later measurement counts, whoever brings it. */
const MEASUREMENTS: readonly (readonly [taken: 'FtpUpdated' | 'WeightUpdated', ...values: (keyof MemberModel)[]])[] = [
  ['FtpUpdated', 'Ftp', 'FtpSource'],
  ['WeightUpdated', 'WeightKg'],
];

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
const timeOf = (time: string | null) => (time ? Date.parse(time) : -Infinity);
const secondOf = (time: string) => Math.floor(Date.parse(time) / 1000);

/**
 * Brings the changes of this device and of others together, field by field. `known` is what this device last had from
 * the web service. Where both sides changed a field, or where nothing is known, the newer record has the word.
 */
export function mergeMember(known: MemberModel | null, local: MemberModel, remote: MemberModel): MemberModel {
  const isLocalNewer = secondOf(local.Updated) > secondOf(remote.Updated);
  const isOurs = (field: keyof MemberModel) => {
    if (!known) return isLocalNewer;
    const isChangedHere = !isSame(local[field], known[field]);
    return isChangedHere && (isLocalNewer || isSame(remote[field], known[field]));
  };
  const merged = { ...remote, ...pick(local, memberModelFields.filter(isOurs)) };
  for (const measurement of MEASUREMENTS) {
    const [taken] = measurement;
    const difference = timeOf(local[taken]) - timeOf(remote[taken]);
    if (difference > 0) Object.assign(merged, pick(local, measurement));
    if (difference < 0) Object.assign(merged, pick(remote, measurement));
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
export function findChanges(from: MemberModel, to: MemberModel): (keyof MemberModel)[] {
  return memberModelFields.filter((field) => !isSame(from[field], to[field]));
}

function pick(model: MemberModel, fields: readonly (keyof MemberModel)[]): Partial<MemberModel> {
  return Object.fromEntries(fields.map((field) => [field, model[field]]));
}
