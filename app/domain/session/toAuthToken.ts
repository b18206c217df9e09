/** As the web service reads it: a byte for each sign. Signs above U+00FF keep their low byte only. */
export function toAuthToken(username: string | null, password: string | null): string | null {
  if (!username || !password) return null;
  const signs = `${username}:${password}`.split('');
  return btoa(signs.map((sign) => String.fromCharCode(sign.charCodeAt(0) & 0xff)).join(''));
}
