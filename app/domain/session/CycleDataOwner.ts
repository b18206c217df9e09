import { inject } from '@app/core/container/inject';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { SymptomTrackingRepository } from '@app/data/repositories/plainRepositories';
import { symptomTrackingTable } from '@app/data/tables/surveyTables';
import { modelsOf } from '../entities/rowModels';

const DEVICE = -1;
const { toModel, toPartialEntity } = modelsOf(symptomTrackingTable);

/**
 * The tracked days of a cycle do not name their member. So they are put aside when somebody else signs in, and come back
 * with their rider. They may be the last copies, because the web service can lose its data.
 */
export class CycleDataOwner {
  static readonly singleton = true;

  constructor(
    private readonly trackedDays = inject(SymptomTrackingRepository),
    private readonly settings = inject(GlobalSettingRepository),
  ) {}

  async handOverTo(memberId: number): Promise<void> {
    const { settings, trackedDays } = this;
    const owner = await settings.getKey(DEVICE, GlobalSettingKeys.CycleDataOwner);
    if (owner?.value === String(memberId)) return;
    const days = await trackedDays.all();
    if (owner) {
      // A day that could not be read again would keep its rider from signing in.
      const models = days.map(toModel).filter(({ date, updated }) => date && updated);
      await settings.setList(Number(owner.value), GlobalSettingKeys.TrackedDays, models);
      // If the application ends before the last step, nobody takes what is left in the table for their own.
      await settings.removeKey(DEVICE, GlobalSettingKeys.CycleDataOwner);
    }
    await trackedDays.deleteByIdBatch(days.map(({ id }) => id));
    const own = await settings.getList<ReturnType<typeof toModel>>(memberId, GlobalSettingKeys.TrackedDays);
    await trackedDays.saveBatch(own.map(toPartialEntity));
    await settings.setKey(DEVICE, GlobalSettingKeys.CycleDataOwner, String(memberId));
  }
}
