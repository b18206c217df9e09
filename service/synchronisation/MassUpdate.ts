import type { Store } from '../store/Store';

/** Changes to rows of one table that devices must take over though the rows' times stay. */
export interface MassUpdate {
  readonly id: string;
  /** The table's name as devices know it. */
  readonly type: string;
  readonly date: string;
  readonly isGeneral: boolean;
  /** Ids and changed fields. */
  readonly items: readonly Readonly<Record<string, unknown>>[];
}

export const massUpdateTable = (data: Store) => data.table<MassUpdate>('MassUpdate');
