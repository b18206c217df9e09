import type { IncomingMessage, ServerResponse } from 'node:http';

const LOOPBACK = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;
const SENT_HEADERS =
  'Authorization, Content-Type, Velantor-Agent, Velantor-ClientSupportLevel, Velantor-GroupSupportLevel, Velantor-JsonFormat';

/** False for a page elsewhere that has pointed its own name at this machine. */
export function isAskedByLocalName({ headers }: IncomingMessage): boolean {
  return LOOPBACK.test(headers.host ?? '');
}

/** Pages of other ports of this machine, such as a development server's, may use the web service too. */
export function shareWithLocalPages({ headers }: IncomingMessage, response: ServerResponse): void {
  const { origin } = headers;
  response.setHeader('Vary', 'Origin');
  if (!origin || !LOOPBACK.test(origin.replace(/^https?:\/\//, ''))) return;
  response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Access-Control-Expose-Headers', 'Date, Velantor-BatchSize');
  response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, PUT, POST, DELETE');
  response.setHeader('Access-Control-Allow-Headers', SENT_HEADERS);
}
