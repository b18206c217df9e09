import { type RunningService, startService } from '@service/startService';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** The web service, whose data can be lost while its address stays. */
export class SimulatedService {
  private folder!: string;
  private running!: RunningService;

  private constructor(private readonly firstData: Uint8Array | undefined) {}

  static async start(data?: Uint8Array): Promise<SimulatedService> {
    const service = new SimulatedService(data);
    await service.open(data);
    return service;
  }

  get apiAddress(): string {
    return this.running.apiAddress;
  }

  /** The service starts again without its data, or with what it had at first. */
  async loseData(hasBackup: boolean): Promise<void> {
    const { port } = this.running;
    await this.stop();
    await this.open(hasBackup ? this.firstData : undefined, port);
  }

  /** Resolves with the data that it leaves. */
  async stop(): Promise<Uint8Array> {
    await this.running.stop();
    const data = await readFile(join(this.folder, 'data.sqlite'));
    await rm(this.folder, { recursive: true });
    return data;
  }

  private async open(data?: Uint8Array, port?: number): Promise<void> {
    this.folder = await mkdtemp(join(tmpdir(), 'velantor-simulation-'));
    const dataFile = join(this.folder, 'data.sqlite');
    if (data) await writeFile(dataFile, data);
    this.running = await startService({ dataFile, port });
  }
}
