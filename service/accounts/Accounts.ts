import { createHmac, randomBytes } from 'node:crypto';
import type { Store } from '../store/Store';
import { Guesses } from './Guesses';
import type { MemberModel } from './MemberModel';
import {
  hashPassword,
  hashPasswordNow,
  type HashedPassword,
  impossiblePassword,
  isPassword,
  makePassword,
} from './password';

const REMEMBERED_TOKENS = 1000;

/** Names are compared as the Basic token carries them, with one byte for each character, and without regard to case. */
function toLoginName(name: string): string {
  return Buffer.from(name, 'latin1')
    .toString('latin1')
    .replace(/[A-Z]/g, (letter) => letter.toLowerCase());
}

/** The members and their passwords. */
export class Accounts {
  readonly members;
  private readonly passwords;
  /** Hashing is slow on purpose; a token that was right stays right until a name or password changes. */
  private knownTokens = new Map<string, number>();
  private readonly tokenKey = randomBytes(32);
  /** A device sends several requests at once, which together are one attempt. */
  private readonly attempts = new Map<string, Promise<number | null>>();
  private readonly guesses = new Guesses();
  private bannedPasswords: readonly string[] = [];

  constructor(private readonly data: Store) {
    this.members = data.table<MemberModel>('Member');
    this.passwords = data.table<HashedPassword>('Password');
  }

  /** `furnish` gives the account its first rows, in the same transaction. */
  async add(member: MemberModel, password: string, furnish?: () => void): Promise<void> {
    const hashed = await hashPassword(password);
    this.data.transaction(() => {
      this.passwords.set(member.Id, hashed);
      this.members.set(member.Id, member);
      furnish?.();
    });
  }

  /** The id of the member whose name or e-mail address and password the token holds, or null. */
  identify(token: string): Promise<number | null> {
    const key = createHmac('sha256', this.tokenKey).update(token).digest('base64');
    const attempt = this.attempts.get(key) ?? this.attempt(token, key).finally(() => this.attempts.delete(key));
    this.attempts.set(key, attempt);
    return attempt;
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
    this.members.set(id, { ...this.members.get(id)!, ...changes, Updated: new Date().toISOString() });
    this.knownTokens = new Map();
  }

  hasPassword(id: number, password: string): Promise<boolean> {
    return isPassword(password, this.passwords.get(id)!);
  }

  /** False when the current password is wrong, or the next one is banned. */
  changePassword(id: number, current: string, next: string): boolean {
    const { salt, hash } = this.passwords.get(id)!;
    if (hashPasswordNow(current, salt).hash !== hash || this.bannedPasswords.includes(next)) return false;
    this.setPassword(id, hashPasswordNow(next));
    return true;
  }

  /** From now on none of these passwords opens an account. Resolves with the new ones of those members who had one. */
  async ban(passwords: readonly string[]): Promise<Map<number, string>> {
    this.bannedPasswords = passwords;
    const replaced = new Map<number, string>();
    for (const { Id } of this.members.all()) {
      const matches = await Promise.all(passwords.map((password) => this.hasPassword(Id, password)));
      if (matches.includes(true)) replaced.set(Id, makePassword());
    }
    this.data.transaction(() => replaced.forEach((password, id) => this.setPassword(id, hashPasswordNow(password))));
    return replaced;
  }

  private setPassword(id: number, password: HashedPassword): void {
    this.passwords.set(id, password);
    this.knownTokens = new Map();
  }

  private async attempt(token: string, key: string): Promise<number | null> {
    const credentials = Buffer.from(token, 'base64').toString('latin1');
    const name = toLoginName(credentials.split(':', 1)[0]!);
    // A known token waits too: a quick answer would tell a guesser that this guess is right.
    await this.guesses.takeTurn(name);
    // Changing a name or password replaces this map, so a token that was checked before the change is not remembered
    // after it.
    const known = this.knownTokens;
    const id = known.get(key) ?? (await this.check(credentials));
    if (id === null) return null;
    this.guesses.forgive(name);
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
      if (await this.hasPassword(Id, password)) return Id;
    }
    // An unknown name takes as long as a wrong password.
    if (readings.length === 0) await isPassword('', impossiblePassword);
    return null;
  }
}
