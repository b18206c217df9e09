import { readText, Refusal, type Resource, type ServiceRequest } from '../server/Resource';

/** A log archive that a device sends in blocks, each in Base64. Once it is complete it is one text. */
interface Archive {
  readonly blocks: readonly (string | null)[];
  readonly content?: string;
}

const MOST_BLOCKS = 200;
const EMPTY: Archive = { blocks: [] };

const archivesOf = (request: ServiceRequest) => request.memberTable<Archive>('ApplicationLog');

function countFromStart({ blocks }: Archive): number {
  const gap = blocks.findIndex((block) => block === null);
  return gap < 0 ? blocks.length : gap;
}

/** Each id is the Base64 form of the block's number in six digits. */
function readBlockNumber(request: ServiceRequest): number {
  const text = Buffer.from(readText(request, 'blockId'), 'base64').toString('latin1');
  const number = Number(text);
  if (!/^\d{6}$/.test(text) || number >= MOST_BLOCKS) throw new Refusal(400, 'There is no room for this block');
  return number;
}

export const applicationLog: Resource = {
  path: 'v2/applicationlogs/:name',
  head: (request) => ({ status: archivesOf(request).get(request.parameters.name!)?.content === undefined ? 404 : 200 }),
  get: (request) => ({ body: countFromStart(archivesOf(request).get(request.parameters.name!) ?? EMPTY) }),
};

export const applicationLogBlocks: Resource = {
  path: 'v2/applicationlogs/stream',
  post: (request) => {
    const name = readText(request, 'name');
    const number = readBlockNumber(request);
    const blocks = [...(archivesOf(request).get(name) ?? EMPTY).blocks];
    while (blocks.length < number) blocks.push(null);
    blocks[number] = readText(request, 'chunk');
    archivesOf(request).set(name, { blocks });
    return { status: 204 };
  },
};

export const applicationLogCompletion: Resource = {
  path: 'v2/applicationlogs/stream-complete',
  post: (request) => {
    const name = readText(request, 'fileName');
    const archive = archivesOf(request).get(name) ?? EMPTY;
    // A resumed upload names only its own blocks, so all those held here count.
    if (archive.blocks.length === 0 || countFromStart(archive) < archive.blocks.length) {
      throw new Refusal(409, 'Blocks are missing');
    }
    const content = Buffer.concat(archive.blocks.map((block) => Buffer.from(block!, 'base64'))).toString('base64');
    archivesOf(request).set(name, { blocks: [], content });
    return { status: 204 };
  },
};
