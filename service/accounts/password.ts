import { randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

const derive = promisify(scrypt) as (password: Buffer, salt: Buffer, length: number) => Promise<Buffer>;
const LENGTH = 32;

export interface HashedPassword {
  /** Both in Base64. */
  readonly salt: string;
  readonly hash: string;
  /** The service has made it, and nobody has signed in with it yet. */
  readonly isUnused?: true;
}

/** Passwords arrive in the Basic token, where only the low byte of each character is left. */
const toBytes = (password: string) => Buffer.from(password, 'latin1');

/** Blocks the process for a moment, because a request's transaction cannot wait for anything. */
export function hashPassword(password: string, salt = randomBytes(16).toString('base64')): HashedPassword {
  return { salt, hash: scryptSync(toBytes(password), Buffer.from(salt, 'base64'), LENGTH).toString('base64') };
}

/** A hash that no password has. */
export const impossiblePassword: HashedPassword = {
  salt: randomBytes(16).toString('base64'),
  hash: randomBytes(LENGTH).toString('base64'),
};

/** Eighty random bits, in groups that can be typed on a phone. */
export const makePassword = () =>
  randomBytes(10)
    .toString('hex')
    .replace(/(.{5})(?!$)/g, '$1-');

export async function isPassword(password: string, { salt, hash }: HashedPassword): Promise<boolean> {
  const derived = await derive(toBytes(password), Buffer.from(salt, 'base64'), LENGTH);
  return timingSafeEqual(derived, Buffer.from(hash, 'base64'));
}
