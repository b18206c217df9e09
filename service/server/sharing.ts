import type { IncomingMessage, ServerResponse } from 'node:http';
import { isIPv4 } from 'node:net';

const LOOPBACK = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;
const ADDRESS = /^(?:https?:\/\/)?([^\s/?#@\\]+)\/?$/i;
/** URLs also take names that no machine has, such as "*" or two names with a comma. */
const NAME = /^([\w-]+(\.[\w-]+)*|\[[\da-f:]+\])$/;
const READ_HEADERS = 'Accept-Encoding, Date, Velantor-BatchSize, Velantor-Data, Velantor-Levels';
const SENT_HEADERS =
  'Authorization, Content-Encoding, Content-Type, Velantor-Agent, Velantor-Change, Velantor-ClientSupportLevel, Velantor-GroupSupportLevel, Velantor-JsonFormat';

const withoutPort = (host: string) => host.toLowerCase().replace(/:\d+$/, '');

/** The port doesn't count: `PUBLIC_HOST` may lack that of the proxy, and so may the `Host` header that the proxy sends. */
const isOwnName = (host: string, publicHost?: string) =>
  LOOPBACK.test(host) || (!!publicHost && withoutPort(host) === withoutPort(publicHost));

/** False for a page elsewhere that has pointed its own name at this machine. */
export function isAskedByOwnName({ headers: { host = '' } }: IncomingMessage, publicHost?: string): boolean {
  return isOwnName(host, publicHost);
}

/** The host of an address, or a host as it stands, written as browsers send it. Null for anything else. */
export function readPublicHost(text: string): string | null {
  const address = `https://${ADDRESS.exec(text.trim())?.[1] ?? ''}`;
  if (!URL.canParse(address)) return null;
  const { host, hostname } = new URL(address);
  // "1" would be read as 0.0.0.1.
  const isWritten = !isIPv4(hostname) || text.includes(hostname);
  return NAME.test(hostname) && isWritten ? host : null;
}

/**
 * False for a page under a name that is not this service's. Behind a proxy that rewrites the `Host` header, only this
 * tells that other machines are let in. Callers that are no page name none.
 */
export function isFromKnownPage({ headers: { origin, referer } }: IncomingMessage, publicHost?: string): boolean {
  const page = origin ?? referer;
  if (page === undefined) return true;
  return isOwnName(URL.canParse(page) ? new URL(page).host : '', publicHost);
}

/**
 * True only for a page that this service has served itself, directly or through the proxy. Here the port counts, because
 * another one may belong to another site.
 */
export function isFromOwnPage(request: IncomingMessage, publicHost?: string): boolean {
  const { origin, host = '' } = request.headers;
  if (!isAskedByOwnName(request, publicHost)) return false;
  if (publicHost && origin === `https://${publicHost}`) return true;
  if (LOOPBACK.test(host)) return origin === `http://${host}`;
  // A port in `PUBLIC_HOST` is that of the page, also where the `Host` header lacks it.
  return publicHost === withoutPort(host) && origin === `https://${host}`;
}

/**
 * Only the application's own scripts run, and no other page can frame it. The toolkit writes style elements. Avatars
 * and maps are pictures from elsewhere, and an administrator may choose another environment of the web service.
 */
const CONTENT_SECURITY_POLICY = [
  "default-src 'self'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' blob: data: https:",
  "font-src 'self' data:",
  "media-src 'self' blob: data:",
  "connect-src 'self' blob: data: https: http://localhost:* http://127.0.0.1:*",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
  "frame-ancestors 'none'",
].join('; ');

export function protect(response: ServerResponse): void {
  response.setHeader('Content-Security-Policy', CONTENT_SECURITY_POLICY);
  response.setHeader('X-Frame-Options', 'DENY');
  // A page that has opened the application in a window can then no longer change its address.
  response.setHeader('Cross-Origin-Opener-Policy', 'same-origin');
  response.setHeader('X-Content-Type-Options', 'nosniff');
}

/** Pages of other ports of this machine, such as a development server's, may use the web service too. */
export function shareWithLocalPages({ headers }: IncomingMessage, response: ServerResponse): void {
  const { origin } = headers;
  response.setHeader('Vary', 'Origin');
  if (!origin || !LOOPBACK.test(origin.replace(/^https?:\/\//, ''))) return;
  response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Access-Control-Expose-Headers', READ_HEADERS);
  response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, PUT, POST, DELETE');
  response.setHeader('Access-Control-Allow-Headers', SENT_HEADERS);
}
