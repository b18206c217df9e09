/*
 * Keeps two records for each rider: the member's row, and a JSON snapshot of what the web service
 * last held, stored among the member settings. A synchronisation reads both, may note a new
 * snapshot before it sends anything, and finally calls `update` with the merged result. `create`
 * serves the first sign-in on a device, when there is no row yet. Row and snapshot are written in
 * one transaction, and the change is published after it.
 */
import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { IDbConnectionType } from '@app/data/connection/IDbConnection';
import { MemberRepository, MemberSettingRepository } from '@app/data/repositories/plainRepositories';
import type { MemberModel } from '@app/data/tables/memberTables';
import type { DbMember } from '@app/data/tables/memberTables';
import { UnsynchronizedMemberSettingKeys } from '../settings/MemberSettingKey';
import { MemberApi } from './MemberApi';
import { describeMember, toEntity, toMemberField } from './memberModel';
import { findChanges, type KnownMember } from './mergeMember';
import { lowerCaseKeysToEntity } from './symptomOptions';

/**
 * The id is the same for each rider; the snapshots are told apart by `memberId`.
 */
const SNAPSHOT = `${UnsynchronizedMemberSettingKeys.DataSnapshotPrefix}member`;

/** The row on this device, and the member as the web service last sent it; null where there is none yet. */
interface StoredMember<Row = DbMember | null> {
  /**
   * `read` may give null here, while `update` demands a row that exists.
   */
  readonly local: Row;
  readonly known: KnownMember | null;
}

/**
 * Stores the member's row, and beside it the member as the web service last sent it. Comparing the two shows what was
 * changed on this device and not sent yet, also after a restart.
 */
export class MemberStore {
  static readonly singleton = true;

  constructor(
    private readonly members = inject(MemberRepository),
    private readonly settings = inject(MemberSettingRepository),
    private readonly connection = inject(IDbConnectionType),
    private readonly api = inject(MemberApi),
  ) {}

  async read(id: number): Promise<StoredMember> {
    const [local, [snapshot]] = await Promise.all([
      this.members.find(id),
      this.settings.all({ filter: { id: SNAPSHOT, memberId: id } }),
    ]);
    return { local, known: snapshot ? JSON.parse(snapshot.value as string) : null };
  }

  async create(model: MemberModel): Promise<DbMember> {
    const member = { ...toEntity(model), symptomOptions: this.symptoms() };
    // Both rows are written or neither, so a new member row does not end up without the snapshot
    // it is compared with.
    await this.connection.transaction(async (transaction) => {
      for (const { text, params } of [this.members.queryBuilder.buildSaveQuery(member), this.snapshotOf(model)]) {
        await transaction.executeStatement(text, params);
      }
    });
    // The statements went straight to the connection, so the saved member is published here, once
    // the transaction has succeeded.
    this.members.publishEntitiesSaved([member]);
    return member;
  }

  /** Replaces what is known of the web service. */
  async note(known: KnownMember): Promise<void> {
    const { text, params } = this.snapshotOf(known);
    await this.connection.executeStatement(text, params);
  }

  /**
   * Writes what the synchronisation found, except where the rider has changed a field since `stored` was read. `held` is
   * what the web service holds now.
   */
  async update(stored: StoredMember<DbMember>, merged: MemberModel, held: KnownMember): Promise<DbMember> {
    // This is the row as it was when the synchronisation began, the base for finding later edits
    // by the rider.
    const before = describeMember(stored.local);
    const { known } = stored;
    // The snapshot needs writing if there was none, if its fields differ, or if either side
    // carries `Unanswered`, which must be recorded or dropped.
    const isNews = !known || !!(known.Unanswered ?? held.Unanswered) || findChanges(known, held).length > 0;
    if (!isNews && Object.keys(this.valuesToWrite(stored.local, before, merged)).length === 0) return stored.local;
    const { queryBuilder, valueConverter } = this.members;
    const { id, row, changes } = await this.connection.transaction(async (transaction) => {
      // The row is read again inside the transaction, because the rider may have saved something
      // while the requests ran.
      const find = queryBuilder.buildFindQuery(merged.Id);
      const found = (await transaction.readStatement(find.text, find.params)).item(0);
      // Throwing before the first write leaves the snapshot as it was too.
      if (!found) throw new Error('The member was deleted meanwhile');
      const current = valueConverter.toEntity(found);
      const values = this.valuesToWrite(current, before, merged);
      // The snapshot takes what the web service holds, not the merged member. A change that was
      // not sent therefore still differs from it and is found next time.
      const statements = [this.snapshotOf(held)];
      if (Object.keys(values).length > 0) statements.push(queryBuilder.buildUpdateStatement(values, { id: merged.Id }));
      for (const { text, params } of statements) await transaction.executeStatement(text, params);
      return { id: merged.Id, row: current, changes: values };
    });
    if (Object.keys(changes).length > 0) this.members.publishEntitiesSaved([{ id, ...changes }], undefined, true);
    // The row read in the transaction is the base, so the result includes the rider's edits made
    // meanwhile.
    return { ...row, ...changes };
  }

  private valuesToWrite(current: DbMember, before: MemberModel, merged: MemberModel): Partial<DbMember> {
    const model = describeMember(current);
    // If FTP was 200 at the start, the merge says 250 and the rider has since entered 210, the
    // field counts as edited and 210 stays.
    const editedSince = new Set(findChanges(before, model));
    const wanted = toEntity(merged);
    const fields = findChanges(model, merged).filter((field) => !editedSince.has(field));
    // Changes are found under the web service's field names, while `wanted` and the row use the
    // names of the table.
    const values: Partial<DbMember> = Object.fromEntries(
      fields.map(toMemberField).map((field) => [field, wanted[field]]),
    );
    const symptoms = this.symptoms();
    return String(current.symptomOptions) === String(symptoms) ? values : { ...values, symptomOptions: symptoms };
  }

  private symptoms() {
    return this.api.getSymptomOptions().data.map(lowerCaseKeysToEntity);
  }

  private snapshotOf(model: KnownMember) {
    const row = {
      id: SNAPSHOT,
      memberId: model.Id,
      value: JSON.stringify(model),
      updated: utcNow(),
      isSynchronized: false,
    };
    return this.settings.queryBuilder.buildSaveQuery(row);
  }
}
