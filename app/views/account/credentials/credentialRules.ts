/*
 * Checks typed credentials and returns the translated message of the first broken rule, or
 * undefined if the value passes. The empty check comes first, so a blank field reads "Required"
 * and not "too short". Nothing is trimmed here; callers do that where spaces should not count.
 */
import { tStr } from '@app/core/translation/tStr';

export function emailError(email: string): string | undefined {
  if (!email) return tStr('Required');
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email) ? undefined : tStr('Must be a valid email');
}

export function usernameError(username: string): string | undefined {
  if (!username) return tStr('Required');
  if (username.length < 2) return tStr('Username must be at least 2 characters');
  // The limit is exclusive, so 24 characters is the longest name.
  if (username.length >= 25) return tStr('Username must be fewer than 25 characters');
  return /^[a-zA-Z0-9 -]+$/.test(username) ? undefined : tStr('Username cannot contain special characters');
}

/** The new password is typed twice, and both fields follow the same rules. */
export function newPasswordError(password: string, other: string): string | undefined {
  if (!password) return tStr('Required');
  if (password.length < 4) return tStr('Password must be at least 4 characters');
  // Also exclusive: 4 to 29 characters pass.
  if (password.length >= 30) return tStr('Password must be fewer than 30 characters');
  return password === other ? undefined : tStr('Password fields do not match');
}
