import { utcNow } from '@app/core/dates/DateTime';
import type { RowOf } from '../tables/DatabaseTable';
import { globalSettingTable } from '../tables/systemTables';
import type { GlobalSettingKeys } from './GlobalSettingKeys';
import { repositoryOf } from './repositoryOf';

/** The value of a setting where only the presence of its row matters. */
const PRESENT = 'X';

/** Settings by key and scope: a member's id, or -1 for the whole installation. */
export class GlobalSettingRepository extends repositoryOf(globalSettingTable) {
  generateKey(scope: number, key: GlobalSettingKeys): string {
    return `${key}-${scope}`;
  }

  getKey(scope: number, key: GlobalSettingKeys): Promise<RowOf<typeof globalSettingTable> | null> {
    return this.find(this.generateKey(scope, key));
  }

  setKey(scope: number, key: GlobalSettingKeys, value?: string | null): Promise<boolean> {
    return this.save({ id: this.generateKey(scope, key), value: value || PRESENT, updated: utcNow() });
  }

  /** Things that are still to be done, which must outlive the application. */
  async getList<Item>(scope: number, key: GlobalSettingKeys): Promise<Item[]> {
    const stored = await this.getKey(scope, key);
    return stored?.value ? JSON.parse(stored.value) : [];
  }

  setList(scope: number, key: GlobalSettingKeys, items: readonly unknown[]): Promise<boolean> {
    return items.length > 0 ? this.setKey(scope, key, JSON.stringify(items)) : this.removeKey(scope, key);
  }

  removeKey(scope: number, key: GlobalSettingKeys): Promise<boolean> {
    return this.deleteById(this.generateKey(scope, key));
  }
}
