import { inject } from '@app/core/container/inject';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';

const DEVICE = -1;

/**
 * Who is signed in, noted beside the rider's data. It lets the rider in when the browser cannot read the credentials and
 * there is no network to ask for them.
 */
export class SignedInRider {
  static readonly singleton = true;

  constructor(private readonly settings = inject(GlobalSettingRepository)) {}

  find(): Promise<number | null> {
    return this.read(GlobalSettingKeys.SignedInRider);
  }

  /** Who is signed in, or was the last to sign out. */
  findLast(): Promise<number | null> {
    return this.read(GlobalSettingKeys.LastRider);
  }

  async note(memberId: number): Promise<void> {
    for (const key of [GlobalSettingKeys.SignedInRider, GlobalSettingKeys.LastRider]) {
      if ((await this.read(key)) !== memberId) await this.settings.setKey(DEVICE, key, String(memberId));
    }
  }

  async forget(): Promise<void> {
    await this.settings.removeKey(DEVICE, GlobalSettingKeys.SignedInRider);
  }

  private async read(key: GlobalSettingKeys): Promise<number | null> {
    const noted = await this.settings.getKey(DEVICE, key);
    return noted ? Number(noted.value) : null;
  }
}
