import { durationOf, fromMilliseconds } from '@app/core/dates/DateTime';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { AsyncRepository } from '@app/data/repositories/AsyncRepository';
import type { DatabaseColumn, DatabaseTable } from '@app/data/tables/DatabaseTable';
import { type DbMember, memberTable } from '@app/data/tables/memberTables';
import { openTestDevice, type TestDevice, type TestDeviceOptions } from './testDevice';

/** A whole row of the table: the given values, and elsewhere the emptiest value that the column takes. */
export function rowWith<Row>(table: DatabaseTable<Row>, values: Partial<NoInfer<Row>>): Row {
  const blank = Object.fromEntries(table.columnsArray.map((column) => [column.propertyName, blankValue(column)]));
  return { ...blank, ...values } as Row;
}

/** Returns a function that writes rows as a synchronisation would, so that every cache hears of them. */
export function storeOn(device: TestDevice) {
  return async function store<Row extends object>(
    table: DatabaseTable<Row>,
    ...rows: Partial<NoInfer<Row>>[]
  ): Promise<void> {
    const repository = new AsyncRepository(
      table,
      device.disk.database,
      device.container.get(EntityChangeManager),
      () => device.credentials.memberId ?? 1,
    );
    await repository.saveBatch(rows.map((row) => rowWith(table, row)));
  };
}

/** A device without a web service, on which member 1 is signed in. Its tables hold only what the test stores. */
export async function openDeviceAlone(member: Partial<DbMember> = {}, options?: TestDeviceOptions) {
  const device = await openTestDevice('http://127.0.0.1:9/', undefined, options);
  device.network.setConnected(false);

  const store = storeOn(device);
  await store(memberTable, { id: 1, ...member });
  await device.credentials.init();
  await device.credentials.updateMemberId(1);
  await device.members.whenCurrent();
  return { ...device, store };
}

function blankValue({ type, converter }: DatabaseColumn): unknown {
  if (type.endsWith('null')) return null;
  if (type === 'DateTime' || type === 'StoredDay') return fromMilliseconds(0);
  if (type === 'Duration') return durationOf(0);
  if (converter) return type.endsWith('[]') ? [] : {};
  return { string: '', boolean: false }[type] ?? 0;
}
