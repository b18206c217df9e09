import { list, matching, or, type Reader, record, refuse, text } from '../server/input';
import { NO_CONTENT, Refusal, type Resource } from '../server/Resource';
import { type Owner, tablePerMember } from '../store/Store';

/** A log archive that a device sends in blocks. */
interface Archive {
  /** The numbers of the blocks that have arrived. */
  readonly blocks: readonly number[];
  readonly isComplete: boolean;
}

const MOST_BLOCKS = 200;
/** Of each rider. An older one is forgotten when the next has arrived. */
const MOST_ARCHIVES = 100;
const EMPTY: Archive = { blocks: [], isComplete: false };

const archivesOf = tablePerMember<Archive>('ApplicationLog');
/** In Base64, as they were sent. */
const blocksOf = tablePerMember<string>('ApplicationLogBlock');
const blockKey = (name: string, number: number) => `${name}/${number}`;

const archiveName = matching(/^\P{Cc}{1,300}$/u, 'a file name');

/** Each id is the Base64 form of the block's number in six digits. */
const blockNumber: Reader<number> = (value, name) => {
  const digits = Buffer.from(text()(value, name), 'base64').toString('latin1');
  return /^\d{6}$/.test(digits) && Number(digits) < MOST_BLOCKS ? Number(digits) : refuse(name, 'the id of a block');
};

const readBlock = record({ name: archiveName, blockId: blockNumber, chunk: text(Infinity) });
const readCompletion = record({ fileName: archiveName, blockIds: or(list(blockNumber, MOST_BLOCKS), []) });

const readFile = record({ name: archiveName, content: text(Infinity) });

function countFromStart({ blocks }: Archive): number {
  let count = 0;
  while (blocks.includes(count)) count++;
  return count;
}

function keepArchive(owner: Owner, name: string, blocks: readonly number[]): void {
  const archives = archivesOf(owner);
  archives.set(name, { blocks, isComplete: true });
  // The names begin with the time.
  for (const old of archives.keys().slice(0, -MOST_ARCHIVES)) {
    archives.get(old)!.blocks.forEach((number) => blocksOf(owner).forget(blockKey(old, number)));
    archives.forget(old);
  }
}

/** The file that a device sent; undefined until it is complete. */
export function readApplicationLog(owner: Owner, name: string): Buffer | undefined {
  const archive = archivesOf(owner).get(name);
  if (!archive?.isComplete) return undefined;
  const blocks = archive.blocks.map((_, number) => blocksOf(owner).get(blockKey(name, number))!);
  return Buffer.concat(blocks.map((block) => Buffer.from(block, 'base64')));
}

export const applicationLogResources: readonly Resource[] = [
  {
    // A whole log file in one request, as a desktop edition sends it.
    path: 'v1/applicationlogs',
    takesFiles: true,
    put: (request) => {
      const { name, content } = readFile(request.body);
      const [chunk, key] = [Buffer.from(content).toString('base64'), blockKey(name, 0)];
      blocksOf(request).set(key, chunk);
      keepArchive(request, name, [0]);
      return NO_CONTENT;
    },
  },
  {
    path: 'v2/applicationlogs/:name',
    head: (request) => ({ status: archivesOf(request).get(request.parameters.name!)?.isComplete ? 200 : 404 }),
    get: (request) => {
      const archive = archivesOf(request).get(request.parameters.name!) ?? EMPTY;
      return { body: archive.isComplete ? 0 : countFromStart(archive) };
    },
  },
  {
    path: 'v2/applicationlogs/stream',
    takesFiles: true,
    post: (request) => {
      const { name, blockId, chunk } = readBlock(request.body);
      const archive = archivesOf(request).get(name) ?? EMPTY;
      // A block for a complete archive begins a new one of that name.
      if (archive.isComplete) archive.blocks.forEach((number) => blocksOf(request).delete(blockKey(name, number)));
      const blocks = new Set(archive.isComplete ? [] : archive.blocks).add(blockId);
      blocksOf(request).set(blockKey(name, blockId), chunk);
      archivesOf(request).set(name, { blocks: [...blocks], isComplete: false });
      return NO_CONTENT;
    },
  },
  {
    path: 'v2/applicationlogs/stream-complete',
    post: (request) => {
      const { fileName, blockIds } = readCompletion(request.body);
      const archive = archivesOf(request).get(fileName) ?? EMPTY;
      // A resumed upload names only its own blocks, so all those held here count.
      const count = countFromStart(archive);
      if (count < archive.blocks.length || blockIds.some((number) => number >= count)) {
        throw new Refusal(409, 'Blocks are missing');
      }
      keepArchive(request, fileName, archive.blocks);
      return NO_CONTENT;
    },
  },
];
