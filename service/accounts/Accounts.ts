import { createHmac, randomBytes } from 'node:crypto';
import type { DataFile } from '../store/DataFile';
import type { MemberModel } from './MemberModel';
import { hashPassword, type HashedPassword, isPassword } from './password';

const REMEMBERED_TOKENS = 1000;

/** Names are compared as the Basic token carries them: one byte a sign, and capitals don't matter. */
function toLoginName(name: string): string {
  return Buffer.from(name, 'latin1')
    .toString('latin1')
    .replace(/[A-Z]/g, (letter) => letter.toLowerCase());
}

/** Every way to read "name:password": either may hold colons. */
function* readCredentials(token: string): Iterable<{ name: string; password: string }> {
  const text = Buffer.from(token, 'base64').toString('latin1');
  for (let colon = text.indexOf(':'); colon >= 0; colon = text.indexOf(':', colon + 1)) {
    yield { name: text.slice(0, colon), password: text.slice(colon + 1) };
  }
}

/** The members and their passwords. */
export class Accounts {
  readonly members;
  private readonly passwords;
  /** Hashing is slow on purpose; a token that was right stays right until a name or password changes. */
  private knownTokens = new Map<string, number>();
  private readonly tokenKey = randomBytes(32);
  private readonly nobodysPassword = hashPassword(randomBytes(16).toString('hex'));

  constructor(data: DataFile) {
    this.members = data.table<MemberModel>('Member');
    this.passwords = data.table<HashedPassword>('Password');
  }

  async add(member: MemberModel, password: string): Promise<void> {
    this.passwords.set(member.Id, await hashPassword(password));
    this.members.set(member.Id, member);
  }

  /** The id of the member whose name or e-mail address and password the token holds, or null. */
  async identify(token: string): Promise<number | null> {
    const key = createHmac('sha256', this.tokenKey).update(token).digest('base64');
    // A change that happens meanwhile starts a new list, which never learns of this token.
    const known = this.knownTokens;
    const id = known.get(key) ?? (await this.check(token));
    if (id !== null && known.size < REMEMBERED_TOKENS) known.set(key, id);
    return id;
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

  /** False when the current password is wrong. */
  async changePassword(id: number, current: string, next: string): Promise<boolean> {
    if (!(await this.hasPassword(id, current))) return false;
    this.passwords.set(id, await hashPassword(next));
    this.knownTokens = new Map();
    return true;
  }

  private async check(token: string): Promise<number | null> {
    let isKnownName = false;
    for (const { name, password } of readCredentials(token)) {
      const member = this.findByName(name);
      if (!member) continue;
      isKnownName = true;
      if (await this.hasPassword(member.Id, password)) return member.Id;
    }
    // An unknown name takes as long as a wrong password.
    if (!isKnownName) await isPassword('', await this.nobodysPassword);
    return null;
  }
}
