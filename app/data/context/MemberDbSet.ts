/*
 * Ties a set to the signed-in member at three points: the condition of its statements, the values
 * used to find or create a row, and the check on a single row. The member is read from the context
 * on each call, so a change of member takes effect at once.
 */
import { quoted, type Statement } from '../query/Statement';
import type { EntityRow } from '../tables/DatabaseTable';
import { DbSet } from './DbSet';
import type { DomainEntity } from './DomainEntity';

/** A table whose rows belong to members. The set queries and caches only the rows of the signed-in member. */
export class MemberDbSet<Entity extends DomainEntity = DomainEntity> extends DbSet<Entity> {
  override forcedWhereCondition({ text, params }: Statement, alias: string): Statement {
    const { isSignedIn, memberId } = this.context;
    if (!isSignedIn) return { text, params };
    const isOwn = `${alias}.${quoted(this.table.columns.memberId!.columnName)} = ?`;
    // The brackets keep an OR in the given text from binding more loosely than the added AND. The
    // member's parameter goes last, like its question mark.
    return { text: text ? `(${text}) AND ${isOwn}` : isOwn, params: [...params, memberId ?? -1] };
  }

  protected override transformFindOrCreateArgs(constraints: object, defaults: object): [object, object] {
    const { memberId } = this.context;
    if (memberId === null) throw new Error(`${this.table.tableName} rows need a signed-in member`);
    // `memberId` comes last in the spread, so it replaces one given by the caller.
    return super.transformFindOrCreateArgs({ ...constraints, memberId }, defaults);
  }

  protected override accepts(row: EntityRow): boolean {
    return !('memberId' in row) || row.memberId === this.context.memberId;
  }
}
