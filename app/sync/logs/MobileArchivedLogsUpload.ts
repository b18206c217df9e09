/*
 * Sends one archive to the web service as numbered base64 blocks and then tells it that the stream
 * is complete. `upload` first asks where to begin, so an upload that broke off resumes at the next
 * block rather than at the start. Blocks go out strictly one after another, with a throttling
 * pause after each. A refusal travels back as null or false, while a failure that may pass is
 * thrown to the caller.
 */
import { HttpClient } from '@app/api/HttpClient';
import { isHttpClientError } from '@app/api/transport/failureKinds';
import { inject } from '@app/core/container/inject';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { FileSystem } from '@app/data/files/FileSystem';
import { SyncThrottlingStrategy } from '../pacing';

/**
 * The service reports progress as a number of blocks, and the offset is that number times this
 * size. With another size, an upload begun earlier would resume at the wrong byte.
 */
export const BLOCK_SIZE = 512 * 1024;
const TRIES_PER_BLOCK = 5;
const PATH = 'v2/applicationlogs';

interface Block {
  readonly name: string;
  readonly blockId: string;
  readonly chunk: string;
}

/** Uploads a log archive in blocks. The web service's count of blocks is the only record of progress. */
export class MobileArchivedLogsUpload {
  static readonly singleton = true;

  constructor(
    private readonly logger = inject(TaggedLogger, 'MobileArchivedLogsUpload'),
    private readonly client = inject(HttpClient),
    private readonly files = inject(FileSystem),
    private readonly throttling = inject(SyncThrottlingStrategy),
  ) {}

  /** Resolves with false if the web service does not want the archive. Rejects if a later try may succeed. */
  async upload(path: string, name: string, signal?: AbortSignal): Promise<boolean> {
    const length = await this.files.getLength(path);
    const firstBlock = await this.findFirstBlock(path, name, signal).catch((failure: unknown) => {
      this.logger.log('Error performing head check for chunk', name, failure);
      throw failure;
    });
    if (firstBlock === null) return false;

    const blockIds: string[] = [];
    // For a length of 1,200,000 the indexes are 0, 1 and 2, and the last block has 151,424 bytes
    // left to read. If the service already has all three, the loop is skipped and only the
    // completion is sent.
    for (let index = firstBlock; index * BLOCK_SIZE < length; index++) {
      // The padding gives ids of equal length: index 7 becomes '000007' and then 'MDAwMDA3'.
      const blockId = btoa(String(index).padStart(6, '0'));
      this.logger.log(`Uploading ${blockId}`);
      const chunk = await this.files.readOffset(path, BLOCK_SIZE, index * BLOCK_SIZE, 'base64');
      if (!(await this.post({ chunk, blockId, name }, signal))) return false;
      blockIds.push(blockId);
      this.logger.log(`Completed Uploading ${blockId}`);
      this.logger.log('Waiting for next available free thread, Completed size', (index + 1) * BLOCK_SIZE, length);
      await this.throttling.wait(signal);
    }
    this.logger.log('file upload complete', name);
    await this.client.post(`${PATH}/stream-complete`, { blockIds, fileName: name }, { signal });
    return true;
  }

  /** Resolves with null if nothing is to be sent. */
  private async findFirstBlock(path: string, name: string, signal?: AbortSignal): Promise<number | null> {
    const address = `${PATH}/${encodeURIComponent(name)}`;
    // Without a status check, an answer such as 404 resolves instead of rejecting, so the code
    // below can choose by status.
    const options = { validateStatus: null, signal };
    if ((await this.client.head(address, options)).status === 200) {
      return this.decline('File has already been uploaded exiting', path);
    }
    this.logger.log(`Getting last chunk for ${path}`);
    // A shared answer could be older than the last block that was sent.
    const { status, data } = await this.client.get(address, options, false);
    if (status === 400) return this.decline('File limit hit');
    // Any other status is taken to mean that no block has arrived, so the upload starts at the
    // first one.
    if (status !== 200) return 0;
    this.logger.log('existing chunk status', data);
    // The number becomes a block index and a file offset, so text, fractions and negative values
    // are refused.
    if (typeof data !== 'number' || !Number.isInteger(data) || data < 0) {
      return this.decline('Invalid response (NaN) from chunk call');
    }
    // Indexes start at 0, so a count of 3 is also the index of the next block, at byte 1,572,864.
    this.logger.log('found chunk skipping to remaining section', data, data * BLOCK_SIZE);
    return data;
  }

  private decline(...reason: unknown[]): null {
    this.logger.log(...reason);
    return null;
  }

  /**
   * Resolves with false when the service refuses the block with 400, which ends the whole upload.
   * Other HTTP errors are tried again at once, and the fifth failure is thrown. A failure that is
   * not an HTTP error is thrown without another try.
   */
  private async post(block: Block, signal?: AbortSignal): Promise<boolean> {
    for (let tries = 1; ; tries++) {
      try {
        await this.client.post(`${PATH}/stream`, block, { signal });
        return true;
      } catch (failure) {
        this.logger.log(failure);
        if (!isHttpClientError(failure)) throw failure;
        if (failure.response.status === 400) return false;
        if (tries === TRIES_PER_BLOCK) throw failure;
        this.logger.log(`Error occured retrying upload ${block.blockId}`);
      }
    }
  }
}
