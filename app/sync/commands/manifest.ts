import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import type { RowStub } from '@app/domain/sync/ISyncService';
import type { Definition } from './Definition';
import type { StoredRow } from './LocalTable';

interface Changes {
  readonly items: readonly EntityKey[];
  readonly deletions: readonly EntityKey[];
}

/** What one table's synchronisation has to do. */
export interface Manifest {
  /** Rows to pull, and local rows that the web service no longer has. */
  readonly inbound: Changes;
  /** Rows to send, and rows whose deletion is to be sent. */
  readonly outbound: Changes;
}

export const NO_CHANGES: Changes = { items: [], deletions: [] };

type Rules = Pick<Definition, 'isEligible' | 'isDeletable' | 'isChoice' | 'isComputed' | 'outbound'>;

/** The row holds something that exists only on this device, so nothing from the web service may replace it. */
export function isHeld(row: StoredRow, { isEligible, outbound }: Rules): boolean {
  return isEligible?.(row) === false || !!outbound?.isEligible(row) || !!outbound?.isDeletion?.(row);
}

/** The rider has chosen something else on another device, and later. */
export function isOutdatedChoice(
  row: StoredRow,
  { updated }: Pick<StoredRow, 'updated'>,
  { isChoice = false }: Rules,
): boolean {
  return isChoice && Number(updated) > Number(row.updated);
}

/** Times are compared in whole multiples of `resolution` milliseconds. */
export function createManifest(
  stubs: readonly RowStub[],
  rows: readonly StoredRow[],
  rules: Rules,
  resolution = rules.isChoice ? 1 : 1000,
): Manifest {
  const { isEligible, isDeletable, isComputed = false, outbound } = rules;
  const local = new Map(rows.map((row) => [row.id, row]));
  const listed = new Map(stubs.map((stub) => [stub.id, stub]));
  const isOutdated = (row: StoredRow) => isOutdatedChoice(row, listed.get(row.id) ?? {}, rules);

  const isWanted = (stub: RowStub) => {
    const row = local.get(stub.id);
    if (!row) return true;
    if (isOutdated(row)) return true;
    // The rows of a table without a time stamp never count as outdated.
    if (isHeld(row, rules) || row.updated === undefined) return false;
    const difference = Math.floor(Number(stub.updated) / resolution) - Math.floor(Number(row.updated) / resolution);
    return difference > 0 || (isComputed && difference < 0);
  };
  const isGone = (row: StoredRow) => !listed.has(row.id) && !isHeld(row, rules) && isDeletable?.(row) !== false;
  const isDeletion = (row: StoredRow) => !!outbound?.isDeletion?.(row);
  const isUnsent = (row: StoredRow) =>
    isEligible?.(row) !== false && !!outbound?.isEligible(row) && !isDeletion(row) && !isOutdated(row);

  return {
    inbound: { items: idsOf(stubs.filter(isWanted)), deletions: idsOf(rows.filter(isGone)) },
    outbound: { items: idsOf(rows.filter(isUnsent)), deletions: idsOf(rows.filter(isDeletion)) },
  };
}

/** Sorted as text, numbers too. */
function idsOf(rows: readonly StoredRow[]): EntityKey[] {
  return [...new Set(rows.map(({ id }) => id))].sort((a, b) => (String(a) < String(b) ? -1 : 1));
}
