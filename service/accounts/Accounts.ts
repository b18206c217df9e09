import { createHmac, randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { Refusal } from '../server/Resource';
import type { Store } from '../store/Store';
import { Guesses } from './Guesses';
import { HashQueue } from './HashQueue';
import { KnownDevices } from './KnownDevices';
import type { MemberModel } from './MemberModel';
import { hashPassword, type HashedPassword, impossiblePassword, isPassword, makePassword } from './password';

const REMEMBERED_TOKENS = 1000;
/** No e-mail address is longer, and no username. */
const LONGEST_NAME = 254;

/** Names are compared as the Basic token carries them, with one byte for each character, and without regard to case. */
function toLoginName(name: string): string {
  return Buffer.from(name, 'latin1')
    .toString('latin1')
    .replace(/[A-Z]/g, (letter) => letter.toLowerCase());
}

const decode = (token: string) => Buffer.from(token, 'base64').toString('latin1');
const nameIn = (credentials: string) => toLoginName(credentials.split(':', 1)[0]!);
export const isNameIn = (token: string, name: string): boolean =>
  toLoginName(decode(token)).startsWith(`${toLoginName(name)}:`);

interface Attempt {
  readonly callers: IncomingMessage[];
  readonly member: Promise<number | null>;
}

/** The members and their passwords. */
export class Accounts {
  readonly members;
  private readonly passwords;
  /** Hashing is slow on purpose; a token that was right stays right until a name or password changes. */
  private knownTokens = new Map<string, number>();
  private readonly tokenKey = randomBytes(32);
  /** By token and device: a device sends several requests at once, which together are one attempt. */
  private readonly attempts = new Map<string, Attempt>();
  private readonly guesses = new Guesses();
  private readonly devices;
  /** Strangers, however many, never keep a known device waiting. */
  private readonly hashing = { known: new HashQueue(), others: new HashQueue() };
  private bannedPasswords: readonly string[] = [];

  constructor(private readonly data: Store) {
    this.members = data.table<MemberModel>('Member');
    this.passwords = data.table<HashedPassword>('Password');
    this.devices = new KnownDevices(data);
  }

  /** `furnish` gives the account its first rows, in the same transaction. */
  add(member: MemberModel, password: HashedPassword, furnish?: () => void): void {
    this.data.transaction(() => {
      this.passwords.set(member.Id, password);
      this.members.set(member.Id, member);
      furnish?.();
    });
  }

  /** The id of the member whose name or e-mail address and password the token holds, or null. */
  async identify(token: string, caller: IncomingMessage): Promise<number | null> {
    const credentials = decode(token);
    const name = nameIn(credentials);
    if (name.length > LONGEST_NAME) return null;
    const device = this.devices.recognise(caller, name);
    const key = createHmac('sha256', this.tokenKey).update(token).digest('base64');
    const attemptKey = `${key} ${device}`;
    const running = this.attempts.get(attemptKey);
    if (running) {
      running.callers.push(caller);
      return running.member;
    }
    const callers = [caller];
    const member = this.attempt(credentials, key, device, callers).finally(() => this.attempts.delete(attemptKey));
    this.attempts.set(attemptKey, { callers, member });
    return member;
  }

  /** By this cookie, a device that has signed in with the token is known from now on. Undefined if it is known already. */
  cookieFor(token: string, memberId: number, caller: IncomingMessage): string | undefined {
    const name = nameIn(decode(token));
    return this.devices.recognise(caller, name) ? undefined : this.devices.cookieFor(name, memberId);
  }

  findByName(name: string): MemberModel | undefined {
    const wanted = toLoginName(name);
    return this.members
      .all()
      .find(({ Username, Email }) => toLoginName(Username) === wanted || toLoginName(Email) === wanted);
  }

  /** Names and addresses are unique together: each of them signs in. */
  isTaken(name: string, memberId: number): boolean {
    const owner = this.findByName(name);
    return owner !== undefined && owner.Id !== memberId;
  }

  update(id: number, changes: Partial<MemberModel>): void {
    const stored = this.members.get(id)!;
    const Updated = new Date().toISOString();
    const times = Object.fromEntries(Object.keys(changes).map((field) => [field, Updated]));
    this.replace({ ...stored, ...changes, Updated, ChangeTimes: { ...stored.ChangeTimes, ...times } });
  }

  replace(member: MemberModel): void {
    const { Username, Email } = this.members.get(member.Id)!;
    this.members.set(member.Id, member);
    if (member.Username !== Username || member.Email !== Email) this.knownTokens = new Map();
  }

  hasPassword(id: number, password: string): Promise<boolean> {
    return isPassword(password, this.passwords.get(id)!);
  }

  /** False when the current password is wrong, or the next one is banned. */
  changePassword(id: number, current: string, next: string): boolean {
    const { salt, hash } = this.passwords.get(id)!;
    if (hashPassword(current, salt).hash !== hash || this.bannedPasswords.includes(next)) return false;
    this.setPassword(id, hashPassword(next));
    return true;
  }

  /**
   * From now on none of these passwords opens an account. Resolves with the new ones of those members who had one. Only
   * their hashes are kept, and whoever started the service may have missed them: so until a new password has been used,
   * each start replaces it.
   */
  async replacePasswords(banned: readonly string[]): Promise<Map<number, string>> {
    this.bannedPasswords = banned;
    const replaced = new Map<number, string>();
    for (const { Id } of this.members.all()) {
      const matches = await Promise.all(banned.map((password) => this.hasPassword(Id, password)));
      if (this.passwords.get(Id)!.isUnused || matches.includes(true)) replaced.set(Id, makePassword());
    }
    this.data.transaction(() =>
      replaced.forEach((password, id) => this.setPassword(id, { ...hashPassword(password), isUnused: true })),
    );
    return replaced;
  }

  private setPassword(id: number, password: HashedPassword): void {
    this.passwords.set(id, password);
    this.knownTokens = new Map();
  }

  private async attempt(
    credentials: string,
    key: string,
    device: string | undefined,
    callers: readonly IncomingMessage[],
  ): Promise<number | null> {
    const hashing = device ? this.hashing.known : this.hashing.others;
    // A known token is refused too, and waits too: any other answer would tell a guesser that this guess is right.
    hashing.expectRoom();
    const guesser = device ?? nameIn(credentials);
    await this.guesses.takeTurn(guesser);
    // Changing a name or password replaces this map, so a token that was checked before the change is not remembered
    // after it.
    const known = this.knownTokens;
    const checkUnlessAlone = async () => {
      if (callers.every(({ socket }) => socket.destroyed)) throw new Refusal(503, 'The caller has left');
      return this.check(credentials);
    };
    const id = known.get(key) ?? (await hashing.run(checkUnlessAlone));
    if (id === null) return null;
    this.guesses.forgive(guesser);
    if (known.size < REMEMBERED_TOKENS) known.set(key, id);
    return id;
  }

  /** The credentials are "name:password", and either may hold colons. */
  private async check(credentials: string): Promise<number | null> {
    const text = toLoginName(credentials);
    // The members are read once, however many colons the token holds.
    const readings = this.members.all().flatMap(({ Id, Username, Email }) =>
      [Username, Email]
        .map((name) => `${toLoginName(name)}:`)
        .filter((name) => text.startsWith(name))
        .map((name) => ({ Id, password: credentials.slice(name.length) })),
    );
    for (const { Id, password } of readings) {
      if (!(await this.hasPassword(Id, password))) continue;
      const { isUnused, ...used } = this.passwords.get(Id)!;
      if (isUnused) this.data.transaction(() => this.passwords.set(Id, used));
      return Id;
    }
    // An unknown name takes as long as a wrong password.
    if (readings.length === 0) await isPassword('', impossiblePassword);
    return null;
  }
}
