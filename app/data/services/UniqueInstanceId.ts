import { inject } from '@app/core/container/inject';
import { GlobalSettingKeys } from '../repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '../repositories/GlobalSettingRepository';

const DEVICE = -1;

/** A random identifier of this installation, the same until the application's data is removed. */
export class UniqueInstanceId {
  static readonly singleton = true;

  private held: string | null = null;
  private loading: Promise<void> | null = null;

  constructor(
    private readonly settings: Pick<GlobalSettingRepository, 'getKey' | 'setKey'> = inject(GlobalSettingRepository),
  ) {}

  /** Until `init` has finished, each read returns a new throwaway identifier. */
  get id(): string {
    return this.held ?? crypto.randomUUID();
  }

  async init(): Promise<void> {
    if (this.held) return;
    this.loading ??= this.load().finally(() => (this.loading = null));
    await this.loading;
  }

  private async load(): Promise<void> {
    const stored = await this.settings.getKey(DEVICE, GlobalSettingKeys.UniqueInstanceId);
    if (stored?.value) {
      this.held = stored.value;
      return;
    }
    this.held = crypto.randomUUID();
    await this.settings.setKey(DEVICE, GlobalSettingKeys.UniqueInstanceId, this.held);
  }
}
