import { inject } from '@app/core/container/inject';
import { IDbConnectionType } from '@app/data/connection/IDbConnection';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { symptomTrackingTable } from '@app/data/tables/surveyTables';

const DEVICE = -1;

/**
 * The tracked days of a cycle carry no member: they leave this device when somebody else signs in, and come back with
 * the member's own synchronisation. Whoever lets members write days here sends what is unsent before that.
 */
export class CycleDataOwner {
  constructor(
    private readonly connection = inject(IDbConnectionType),
    private readonly settings = inject(GlobalSettingRepository),
  ) {}

  async handOverTo(memberId: number): Promise<void> {
    const owner = await this.settings.getKey(DEVICE, GlobalSettingKeys.CycleDataOwner);
    if (owner?.value === String(memberId)) return;
    await this.connection.executeSql(`DELETE FROM "${symptomTrackingTable.tableName}"`);
    await this.settings.setKey(DEVICE, GlobalSettingKeys.CycleDataOwner, String(memberId));
  }
}
