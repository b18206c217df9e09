import type { IncomingMessage } from 'node:http';
import { Refusal } from './Resource';

/** A long ride with all its data is a few megabytes. */
const LIMIT = 32 * 1024 * 1024;

export async function readBody(request: IncomingMessage): Promise<unknown> {
  if (Number(request.headers['content-length']) > LIMIT) throw new Refusal(413, 'The body is too large');
  const chunks: Buffer[] = [];
  let length = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    length += chunk.length;
    if (length > LIMIT) throw new Refusal(413, 'The body is too large');
    chunks.push(chunk);
  }
  if (length === 0) return undefined;
  try {
    return JSON.parse(Buffer.concat(chunks).toString('utf8'));
  } catch {
    throw new Refusal(400, 'The body is no JSON');
  }
}
