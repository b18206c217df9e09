/*
 * Serves the caller's member record and merges what a device sends into it. A put answers as a get
 * does, with the merged record, so the device learns at once which of its values have won.
 */
import { toCamelCase, toPascalCase } from '../server/keyCase';
import { type Answer, type Resource, type ServiceRequest } from '../server/Resource';
import { mergeMember, readMemberChanges } from './MemberModel';

function memberAnswer({ accounts, memberId, wantsCamelCase }: ServiceRequest): Answer {
  const member = accounts.members.get(memberId);
  return { body: wantsCamelCase ? toCamelCase(member) : member };
}

export const members: Resource = {
  path: 'v4/members',
  get: memberAnswer,
  put: (request) => {
    const { accounts, memberId } = request;
    const changes = readMemberChanges(toPascalCase(request.body));
    const merged = mergeMember(accounts.members.get(memberId)!, changes);
    // Overrides the merged time, since the put itself is a contact.
    accounts.members.set(memberId, { ...merged, LastAppContact: new Date().toISOString() });
    return memberAnswer(request);
  },
};

export const memberDate: Resource = { path: 'v4/members/date', get: () => ({ body: new Date().toISOString() }) };
