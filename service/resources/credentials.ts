/*
 * Lets members change their email address, username and password. For the first two, the body is a
 * bare JSON text that is trimmed, checked and stored only if the check ends in Changed. A rejected
 * value is still a normal answer with a result code, while an unreadable body is refused with
 * status 400.
 */
import { readText, Refusal, type Resource, type ServiceRequest } from '../server/Resource';

/**
 * The numbers go out as Result, so they must stay as they are.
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

const CONTROL_CHARACTER = /\p{Cc}/u;

function readName({ body }: ServiceRequest): string {
  if (typeof body === 'string') return body.trim();
  throw new Refusal(400, 'The body must be a JSON text');
}

function checkEmail(email: string, { accounts, memberId }: ServiceRequest): EmailResult {
  if (email === accounts.members.get(memberId)!.Email) return EmailResult.NewWasSameAsCurrent;
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email) || email.length > 254) return EmailResult.Invalid;
  return accounts.isTaken(email, memberId) ? EmailResult.AlreadyInUse : EmailResult.Changed;
}

function checkUsername(username: string, { accounts, memberId }: ServiceRequest): UsernameResult {
  // Spaces at the ends are already gone, so they don't help to reach three characters.
  if (username.length < 3 || username.length > 50) return UsernameResult.InvalidLength;
  if (CONTROL_CHARACTER.test(username)) return UsernameResult.InvalidCharacter;
  return accounts.isTaken(username, memberId) ? UsernameResult.AlreadyInUse : UsernameResult.Changed;
}

export const emailChange: Resource = {
  path: 'v1/emailchange',
  post: (request) => {
    const { accounts, memberId } = request;
    const email = readName(request);
    const result = checkEmail(email, request);
    if (result === EmailResult.Changed) accounts.update(memberId, { Email: email });
    // Read after the update, so this is the new address on success and the old one otherwise.
    return { body: { Result: result, ResultEmail: accounts.members.get(memberId)!.Email } };
  },
};

export const usernameChange: Resource = {
  path: 'v1/usernamechange',
  post: (request) => {
    const { accounts, memberId } = request;
    const username = readName(request);
    const result = checkUsername(username, request);
    if (result === UsernameResult.Changed) accounts.update(memberId, { Username: username });
    return { body: { Result: result, ResultUsername: accounts.members.get(memberId)!.Username } };
  },
};

export const passwordChange: Resource = {
  path: 'v1/passwordchange',
  post: async (request) => {
    const next = readText(request, 'NewPassword');
    // Refused before the accounts are asked to change anything.
    if (next === '') throw new Refusal(400, 'The new password is empty');
    const isChanged = await request.accounts.changePassword(
      request.memberId,
      readText(request, 'CurrentPassword'),
      next,
    );
    return { body: isChanged };
  },
};
