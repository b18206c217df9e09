import { inject } from '@app/core/container/inject';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { SymptomTrackingRepository } from '@app/data/repositories/plainRepositories';

const DEVICE = -1;

/**
 * The tracked days of a cycle do not name their member. So they are removed from this device when somebody else signs
 * in, and the member's next synchronisation fetches them again. The web service has them all, so none is lost.
 */
export class CycleDataOwner {
  static readonly singleton = true;

  constructor(
    private readonly trackedDays = inject(SymptomTrackingRepository),
    private readonly settings = inject(GlobalSettingRepository),
  ) {}

  async handOverTo(memberId: number): Promise<void> {
    const owner = await this.settings.getKey(DEVICE, GlobalSettingKeys.CycleDataOwner);
    if (owner?.value === String(memberId)) return;
    const days = await this.trackedDays.all({ columns: ['id'] });
    await this.trackedDays.deleteByIdBatch(days.map(({ id }) => id));
    await this.settings.setKey(DEVICE, GlobalSettingKeys.CycleDataOwner, String(memberId));
  }
}
