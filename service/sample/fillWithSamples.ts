/*
 * Adds the sample riders and the rows of a small catalogue table to a store, and only where they
 * are missing. A rider whose id is taken is skipped along with the settings, while catalogue rows
 * are checked one by one.
 */
import type { Accounts } from '../accounts/Accounts';
import { settingsOf } from '../settings/settings';
import type { Store } from '../store/Store';
import type { Row } from '../synchronisation/synchronised';
import { sampleRiders } from './sampleRiders';

const CATALOGUES: Readonly<Record<string, readonly Row[]>> = {
  Gender: ['Female', 'Male', 'Non-binary', 'Custom', 'Prefer not to say'].map((name, position) => ({
    id: position + 1,
    updated: '2025-01-01T00:00:00.000Z',
    name,
  })),
};

/** Whatever is there stays as it is. */
export async function fillWithSamples(data: Store, accounts: Accounts): Promise<void> {
  for (const { member, password, settings = {} } of sampleRiders) {
    if (accounts.members.get(member.Id)) continue;
    await accounts.add(member, password);
    const table = settingsOf({ data, memberId: member.Id });
    // Settings bear the stamp of their member, not the time of this call.
    for (const [id, value] of Object.entries(settings)) table.set(id, { id, value, updated: member.Updated });
  }
  for (const [name, rows] of Object.entries(CATALOGUES)) {
    const table = data.table<Row>(name);
    for (const row of rows) if (!table.get(row.id)) table.set(row.id, row);
  }
}
