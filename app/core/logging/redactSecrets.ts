const REMOVED = '[removed]';

// `"password":"..."` as JSON writes it, also inside a JSON text that was itself quoted: there each quote carries
// backslashes, and the value ends at the next quote that carries the same ones and is not escaped once more.
const SECRET_FIELD =
  /(?<!\\)(\\*)("(?:[\w-]*password|[\w-]*token|authorization|secret)\1"\s*:\s*\1")(?:\1\\(?:\1\\|\1")|(?!\1")[^])*/gi;
const AUTHORIZATION_HEADER = /\b(authorization\s*[:=]\s*)(?:(?:basic|bearer)\s+)?[^\s",;}]+/gi;
const BEARER_TOKEN = /\b(bearer\s+)[\w+/.~-]{8,}=*/gi;
const BASIC_CREDENTIALS = /\b(basic\s+)([a-z\d+/]{4,}={0,2})/gi;

/**
 * Removes passwords and tokens from a text before it is stored or sent. This is only a safety net: callers must not log
 * secrets in the first place.
 */
export function redactSecrets(text: string): string {
  return text
    .replace(SECRET_FIELD, `$1$2${REMOVED}`)
    .replace(AUTHORIZATION_HEADER, `$1${REMOVED}`)
    .replace(BEARER_TOKEN, `$1${REMOVED}`)
    .replace(BASIC_CREDENTIALS, (found, scheme: string, value: string) =>
      isCredentials(value) ? `${scheme}${REMOVED}` : found,
    );
}

/** Tells "Basic cmlkZXI6c2VjcmV0" from "Basic endurance". */
function isCredentials(value: string): boolean {
  try {
    return atob(value).includes(':');
  } catch {
    return false;
  }
}

const SECRET_NAME = /(?:password|token)$|^(?:authorization|secret)$/i;

/** A plain copy of the data, as JSON would carry it, without its secrets. */
export function redactData<T>(data: T): T {
  const redact = (name: string, value: unknown) => {
    if (typeof value === 'bigint') return String(value);
    if (typeof value !== 'string') return value;
    return SECRET_NAME.test(name) ? REMOVED : redactSecrets(value);
  };
  return JSON.parse(JSON.stringify(data, redact)) as T;
}
