import { promisify } from 'node:util';
import { gzip } from 'node:zlib';

/** A shorter answer fits into a packet or two as it is. */
const WORTH_COMPRESSING = 4096;

/** As in "gzip, br;q=0.8"; a quality of zero refuses. */
export function accepts(header: string, encoding: string): boolean {
  return header.split(',').some((entry) => {
    const [name, quality] = entry.split(';').map((part) => part.trim());
    return name === encoding && !/^q=0(\.0*)?$/.test(quality ?? '');
  });
}

/**
 * Returns null where the answer travels as it is. The work is done beside the event loop, at the fastest level: a ride
 * shrinks to a sixth, and higher levels take longer than they save.
 */
export async function compress(content: Uint8Array, accepted = ''): Promise<Uint8Array | null> {
  if (content.length < WORTH_COMPRESSING || !accepts(accepted, 'gzip')) return null;
  return promisify(gzip)(content, { level: 1 });
}
