import type { Resource } from '../server/Resource';
import type { Owner, Store } from '../store/Store';

/** Changes to rows of one table that devices must take over though the rows' stamps stay. */
export interface MassUpdate {
  readonly id: string;
  /** The table's name as devices know it. */
  readonly type: string;
  readonly date: string;
  /** A device applies it once for all its riders. */
  readonly isGeneral: boolean;
  /** Set when the rows are one member's own. */
  readonly memberId?: number;
  /** Ids and changed fields. */
  readonly items: readonly Readonly<Record<string, unknown>>[];
}

export const massUpdateTable = (data: Store) => data.table<MassUpdate>('MassUpdate');

export function massUpdatesFor({ data, memberId }: Owner): MassUpdate[] {
  return massUpdateTable(data)
    .all()
    .filter((update) => (update.memberId ?? memberId) === memberId);
}

export const massUpdates: Resource = {
  path: 'v1/massupdates',
  get: (request) => ({
    body: massUpdatesFor(request).map(({ id, type, date, isGeneral }) => ({ id, type, date, isGeneral })),
  }),
};
