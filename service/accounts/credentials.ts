/*
 * Lets a signed-in rider change the e-mail address, the username or the password. Each of the two
 * names goes through a check that only works out a result, and the caller stores the name if that
 * result is `Changed`. The resources answer with the result and the name as it is stored
 * afterwards, while `withoutRefusedNames` runs the same checks on a set of changes and silently
 * drops the names that fail.
 */
import { matching, record, text } from '../server/input';
import { type Resource, type ServiceRequest } from '../server/Resource';
import type { MemberModel } from './MemberModel';

/**
 * The numbers go out as `Result` in the answer, so renumbering them would change what devices
 * read.
 */
enum EmailResult {
  Changed = 1,
  NewWasSameAsCurrent = 2,
  AlreadyInUse = 3,
  Invalid = 4,
}

enum UsernameResult {
  Changed = 1,
  InvalidLength = 2,
  InvalidCharacter = 3,
  AlreadyInUse = 4,
}

/** With a space at its end, a name would look like another rider's. */
const FORBIDDEN_IN_USERNAME = /\p{Cc}|^\s|\s$/u;

const readName = ({ body }: ServiceRequest) => text(1000)(body).trim();
const readPasswords = record({ currentPassword: text(1000), newPassword: matching(/^.{1,1000}$/s, 'a password') });

function checkEmail(email: string, { accounts, memberId }: ServiceRequest): EmailResult {
  // Compares exactly, so an address that differs only in its capitals goes on to the checks below.
  if (email === accounts.members.get(memberId)!.Email) return EmailResult.NewWasSameAsCurrent;
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email) || email.length > 254) return EmailResult.Invalid;
  return accounts.isTaken(email, memberId) ? EmailResult.AlreadyInUse : EmailResult.Changed;
}

function checkUsername(username: string, { accounts, memberId }: ServiceRequest): UsernameResult {
  // Allows 2 to 24 UTF-16 units, so a single emoji, which usually takes two, is already long
  // enough.
  if (username.length < 2 || username.length >= 25) return UsernameResult.InvalidLength;
  if (FORBIDDEN_IN_USERNAME.test(username)) return UsernameResult.InvalidCharacter;
  return accounts.isTaken(username, memberId) ? UsernameResult.AlreadyInUse : UsernameResult.Changed;
}

/** Leaves out a name or an address that is taken, and one that would sign the caller out. */
export function withoutRefusedNames(changes: Partial<MemberModel>, request: ServiceRequest): Partial<MemberModel> {
  const { Email, Username, ...others } = changes;
  const stored = request.accounts.members.get(request.memberId)!;
  const takesEmail = Email !== undefined && !request.signsInWith(stored.Email);
  const takesUsername = Username !== undefined && !request.signsInWith(stored.Username);
  // A condition that is false spreads nothing. The key is then missing rather than undefined, so
  // merging the result over a stored member keeps the old name.
  return {
    ...others,
    ...(takesEmail && checkEmail(Email, request) === EmailResult.Changed && { Email }),
    ...(takesUsername && checkUsername(Username, request) === UsernameResult.Changed && { Username }),
  };
}

const emailChange: Resource = {
  path: 'v1/emailchange',
  post: (request) => {
    const { accounts, memberId } = request;
    const email = readName(request);
    const result = checkEmail(email, request);
    if (result === EmailResult.Changed) accounts.update(memberId, { Email: email });
    // Read again after the update, so a refused change answers with the old address.
    return { body: { Result: result, ResultEmail: accounts.members.get(memberId)!.Email } };
  },
};

const usernameChange: Resource = {
  path: 'v1/usernamechange',
  post: (request) => {
    const { accounts, memberId } = request;
    const username = readName(request);
    const result = checkUsername(username, request);
    if (result === UsernameResult.Changed) accounts.update(memberId, { Username: username });
    return { body: { Result: result, ResultUsername: accounts.members.get(memberId)!.Username } };
  },
};

const passwordChange: Resource = {
  path: 'v1/passwordchange',
  post: ({ accounts, memberId, body }) => {
    const { currentPassword, newPassword } = readPasswords(body);
    return { body: accounts.changePassword(memberId, currentPassword, newPassword) };
  },
};

export const credentialResources = [emailChange, usernameChange, passwordChange];
