import { tablesToRefreshOnEndpointChange } from '@app/api/configuration';
import { ENDPOINT_GLOBAL_SETTING_KEY } from '@app/api/environment/EndpointService';
import { presentTime } from '@app/core/dates/clock';
import { ticksFromMilliseconds } from '@app/core/dates/ticks';
import type { IDbConnection } from '@app/data/connection/IDbConnection';

const KEY = ENDPOINT_GLOBAL_SETTING_KEY;

/** Whether the plans and survey options on this device come from this environment. */
export async function isCatalogueOf(connection: IDbConnection, endpoint: string | null): Promise<boolean> {
  const rows = await connection.readStatement('SELECT value FROM GlobalSetting WHERE id = ?', [KEY]);
  return (rows.item(0)?.['value'] || null) === endpoint;
}

/**
 * Plans and survey options that another environment delivered are fetched again. The tables are emptied and the
 * environment is noted in one transaction. If that fails or is interrupted, the next launch does it.
 */
export async function refreshCatalogueOfOtherEnvironment(
  connection: IDbConnection,
  endpoint: string | null,
): Promise<void> {
  if (await isCatalogueOf(connection, endpoint)) return;
  await connection.transaction(async (transaction) => {
    await transaction.executeStatement('INSERT OR REPLACE INTO GlobalSetting (id, Updated, value) VALUES (?, ?, ?)', [
      KEY,
      ticksFromMilliseconds(presentTime()),
      endpoint,
    ]);
    for (const table of tablesToRefreshOnEndpointChange) await transaction.executeSql(`DELETE FROM "${table}"`);
  });
}
