import type { IncomingMessage } from 'node:http';
import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { Refusal, type Resource } from './Resource';

const MEGABYTE = 1024 * 1024;
/** A long ride with all its data is a few megabytes. */
const LONGEST_FILE = 32 * MEGABYTE;
/** A value that is nested thousands deep would overflow the stack when it is serialised, here and on every device. */
const DEEPEST = 32;

export async function readBody(
  request: IncomingMessage,
  { takesFiles }: Pick<Resource, 'takesFiles'> = {},
): Promise<unknown> {
  const limit = takesFiles ? LONGEST_FILE : MEGABYTE;
  const encoding = request.headers['content-encoding'] ?? 'identity';
  if (!['identity', 'gzip'].includes(encoding)) throw new Refusal(415, 'The body must be plain or compressed by gzip');
  if (Number(request.headers['content-length']) > limit) throw new Refusal(413, 'The body is too large');
  const chunks: Buffer[] = [];
  let length = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    length += chunk.length;
    if (length > limit) throw new Refusal(413, 'The body is too large');
    chunks.push(chunk);
  }
  if (length === 0) return undefined;
  const content = Buffer.concat(chunks);
  const body = parse((encoding === 'gzip' ? await decompress(content, limit) : content).toString('utf8'));
  if (isDeeperThan(DEEPEST, body)) throw new Refusal(400, 'The body is nested too deeply');
  return body;
}

/** A small body can hold gigabytes, so the limit counts here again. */
function decompress(content: Buffer, limit: number): Promise<Buffer> {
  return promisify(gunzip)(content, { maxOutputLength: limit }).catch((failure: NodeJS.ErrnoException) => {
    if (failure.code === 'ERR_BUFFER_TOO_LARGE') throw new Refusal(413, 'The body is too large');
    throw new Refusal(400, 'The body is not what gzip makes');
  });
}

function isDeeperThan(depth: number, value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return depth === 0 || Object.values(value).some((inner) => isDeeperThan(depth - 1, inner));
}

function parse(json: string): unknown {
  try {
    return JSON.parse(json);
  } catch {
    throw new Refusal(400, 'The body is no JSON');
  }
}
