import type { IncomingMessage } from 'node:http';
import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { Refusal, type Resource } from './Resource';

const MEGABYTE = 1024 * 1024;
/** A long ride with all its data is a few megabytes. */
const LONGEST_FILE = 32 * MEGABYTE;
/** A value that is nested thousands deep would overflow the stack when it is serialised, here and on every device. */
const DEEPEST = 32;
/** The longest file of a ride has fewer. A few kilobytes can unpack into millions more, which take many seconds to parse. */
const MOST_VALUES = 3_000_000;

const [QUOTE, BACKSLASH, COMMA, LIST, OBJECT, END_OF_LIST, END_OF_OBJECT] = Buffer.from('"\\,[{]}');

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
  const sent = Buffer.concat(chunks);
  const content = encoding === 'gzip' ? await decompress(sent, limit) : sent;
  refuseCostly(content);
  return parse(content.toString('utf8'));
}

/** A small body can hold gigabytes, so the limit counts here again. */
function decompress(content: Buffer, limit: number): Promise<Buffer> {
  return promisify(gunzip)(content, { maxOutputLength: limit }).catch((failure: NodeJS.ErrnoException) => {
    if (failure.code === 'ERR_BUFFER_TOO_LARGE') throw new Refusal(413, 'The body is too large');
    throw new Refusal(400, 'The body is not what gzip makes');
  });
}

/** Looks at the text alone, so that nothing costly is ever parsed. */
function refuseCostly(json: Buffer): void {
  let isInText = false;
  let depth = 0;
  let values = 0;
  for (let position = 0; position < json.length; position++) {
    const byte = json[position]!;
    if (byte === QUOTE) isInText = !isInText;
    else if (isInText) position += byte === BACKSLASH ? 1 : 0;
    else if (byte === COMMA) values++;
    else if (byte === END_OF_LIST || byte === END_OF_OBJECT) depth--;
    else if (byte === LIST || byte === OBJECT) {
      values++;
      if (++depth > DEEPEST) throw new Refusal(400, 'The body is nested too deeply');
    }
  }
  if (values > MOST_VALUES) throw new Refusal(413, 'The body holds too many values');
}

function parse(json: string): unknown {
  try {
    return JSON.parse(json);
  } catch {
    throw new Refusal(400, 'The body is no JSON');
  }
}
