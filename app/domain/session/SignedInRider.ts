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

  async find(): Promise<number | null> {
    const noted = await this.settings.getKey(DEVICE, GlobalSettingKeys.SignedInRider);
    return noted ? Number(noted.value) : null;
  }

  async note(memberId: number): Promise<void> {
    if ((await this.find()) === memberId) return;
    await this.settings.setKey(DEVICE, GlobalSettingKeys.SignedInRider, String(memberId));
  }

  async forget(): Promise<void> {
    await this.settings.removeKey(DEVICE, GlobalSettingKeys.SignedInRider);
  }
}
