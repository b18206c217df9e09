import { inject } from '@app/core/container/inject';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { SymptomTrackingRepository } from '@app/data/repositories/plainRepositories';

const DEVICE = -1;

/**
 * The tracked days of a cycle carry no member: they leave this device when somebody else signs in, and come back with
 * the member's own synchronisation. A day is stored only after the web service has accepted it, so none is lost.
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
