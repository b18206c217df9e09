/*
 * Serves a member's record and the measurements that belong to it. A change passes through
 * reading, the removal of refused names and the merge with the stored record; then measurements
 * and levels are brought up to date, and the merged record is stored and sent back. Each handler
 * works on the member of the request.
 */
import { withoutRefusedNames } from './accounts/credentials';
import { type MemberModel, mergeMember, readMemberChanges } from './accounts/MemberModel';
import { updateLevels } from './levels/updateLevels';
import { takesInvented } from './sample/sampleSeason';
import { toCamelCase, toPascalCase } from './server/keyCase';
import { type Answer, type Resource, type ServiceRequest } from './server/Resource';
import { isInventedTime } from './store/invented';
import { synchronised } from './synchronisation/synchronised';
import { biometricsOf, ftpHistory, shownThresholds } from './tables/measurements';
import { recordMeasurements } from './tables/recordMeasurements';

function memberAnswer({ accounts, memberId, wantsCamelCase }: ServiceRequest): Answer {
  const member = accounts.members.get(memberId);
  return { body: wantsCamelCase ? toCamelCase(member) : member };
}

/** An FTP or weight that was invented for other data never replaces one that is here. */
function withInventedAsOldest(changes: Partial<MemberModel>): Partial<MemberModel> {
  // If only `FtpUpdated` is an invented time, it alone becomes null: the FTP stays among the
  // changes, but without a time that could make it the newer one.
  const invented = (['FtpUpdated', 'WeightUpdated'] as const).filter((taken) => isInventedTime(changes[taken]));
  return { ...changes, ...Object.fromEntries(invented.map((taken) => [taken, null])) };
}

const members: Resource = {
  path: 'v4/members',
  get: memberAnswer,
  put: (request) => {
    const { accounts, memberId } = request;
    // The keys are brought to Pascal case first, so a device that writes camel case is understood
    // too.
    const sent = withoutRefusedNames(readMemberChanges(toPascalCase(request.body)), request);
    const changes = takesInvented(request) ? sent : withInventedAsOldest(sent);
    const stored = accounts.members.get(memberId)!;
    const merged = mergeMember(stored, changes);
    // Needs the record both before and after the merge, so `stored` is fetched before `replace`
    // puts the new one in its place.
    recordMeasurements(request, stored, merged);
    // An FTP that is sent again unchanged, or that lost in the merge, leaves the levels alone.
    if (merged.Ftp !== stored.Ftp) updateLevels(request);
    accounts.replace(merged);
    // Looks the member up again, so the device learns what the merge made of its record.
    return memberAnswer(request);
  },
};

export const memberResources: readonly Resource[] = [
  members,
  { path: 'v4/members/date', get: () => ({ body: new Date().toISOString() }) },
  synchronised('v1/fitnessthresholds', shownThresholds),
  synchronised('v1/memberbiometrics', biometricsOf),
  {
    path: 'v1/personalrecord/ftp-change',
    get: (request) => {
      // The history runs from the oldest to the newest. When it is empty, `change` is undefined
      // and the day of signing up is the answer.
      const [change] = ftpHistory(request).slice(-1);
      return { body: { ChangeDate: change?.since ?? request.accounts.members.get(request.memberId)!.SignupDate } };
    },
  },
];
